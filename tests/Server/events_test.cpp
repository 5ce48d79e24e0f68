#include "server/events.h"

#include "server/server.h"

#include <gtest/gtest.h>

#include <ctime>

namespace {

using server::Json;

double at(int month, int day, int hour) {  // of 2014
    std::tm time{.tm_hour = hour, .tm_mday = day, .tm_mon = month - 1, .tm_year = 114, .tm_isdst = -1};
    return static_cast<double>(std::mktime(&time));
}

TEST(Events, GoOnAtTheirTimes) {
    struct {
        int day, hour, event, gold, experience;
        bool gift;
    } times[] = {
        // the 13th of May is a Tuesday
        {13, 20, 0, 1, 1, false}, {17, 17, 1, 1, 1, false}, {17, 18, 1, 2, 1, false},
        {17, 22, 1, 1, 1, false}, {18, 18, 1, 1, 2, true},  {19, 0, 0, 1, 1, false},
    };
    for (auto [day, hour, event, gold, experience, gift] : times) {
        server::setTime(at(5, day, hour));
        const Json now = server::events();
        EXPECT_EQ(now["event"].integer(), event) << day << " " << hour;
        EXPECT_EQ(now["event_buf"].integer(), gold) << day << " " << hour;
        EXPECT_EQ(now["exp2Event"].integer(), experience) << day << " " << hour;
        EXPECT_EQ(now["rewards"].elements().size(), gift) << day << " " << hour;
        if (gift) EXPECT_EQ(static_cast<double>(now["rewardtime"].integer()), at(5, day, 0));
    }
}

TEST(Events, AreSetByTests) {
    server::setEvent("exp2Event", "3");
    server::setEvent("war_data", R"({"war_no":7})");
    const Json now = server::events();
    EXPECT_EQ(now["exp2Event"].integer(), 3);
    EXPECT_EQ(now["war_data"]["war_no"].integer(), 7);
    EXPECT_FALSE(now["raid"].isNull());
}

}  // namespace
