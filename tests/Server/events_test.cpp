#include "server/events.h"

#include "server/route.h"
#include "server/store.h"
#include "tests/support/folder.h"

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

Json ask(const char* user, const char* path, server::Request::Pairs fields = {}) {
    fields.emplace_back("user_no", user);
    fields.emplace_back("update", "9999999999");  // who knows the catalogue
    return Json::parse((*server::findRoute(path))({.fields = std::move(fields)}).body);
}

// A friend's diamonds until the game has reported them, and what is for all once for each.
TEST(Events, GiftsReachTheirPlayerOnce) {
    TestFolder folder;
    server::store::open(folder.path);
    server::setTime(at(5, 13, 12));
    server::setEvent("speReds", R"([{"itemNo":1}])");
    for (int tries = 0; tries < 2; ++tries)
        ask("1001", "social/givecash.php",
            {{"key", "1001-1"}, {"friendNo", "1002"}, {"cashCode", "70"}, {"nick", "Ann"}});
    for (int start = 0; start < 2; ++start) {
        const Json data = ask("1002", "data_set_v2.php");
        ASSERT_EQ(data["rewards"].elements().size(), 1u);
        EXPECT_EQ(data["rewards"].elements()[0]["itemCnt"].integer(), 70);
        EXPECT_EQ(data["speReds"].isNull(), start == 1);
    }
    ask("1002", "update_reward_v2.php", {{"r_no", "2"}});
    EXPECT_TRUE(ask("1002", "data_set_v2.php")["rewards"].isNull());
    EXPECT_FALSE(ask("1001", "data_set_v2.php")["speReds"].isNull());
}

}  // namespace
