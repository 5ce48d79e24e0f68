#include "server/events.h"
#include "tests/Server/sample_server.h"

#include <ctime>

namespace {

using server::Json;
using Events = SampleServer;

double at(int month, int day, int hour) {  // of 2014
    std::tm time{.tm_hour = hour, .tm_mday = day, .tm_mon = month - 1, .tm_year = 114, .tm_isdst = -1};
    return static_cast<double>(std::mktime(&time));
}

TEST_F(Events, GoOnAtTheirTimes) {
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

TEST_F(Events, AreSetByTests) {
    server::setEvent("exp2Event", "3");
    server::setEvent("war_data", R"({"war_no":7})");
    const Json now = server::events();
    EXPECT_EQ(now["exp2Event"].integer(), 3);
    EXPECT_EQ(now["war_data"]["war_no"].integer(), 7);
    EXPECT_FALSE(now["raid"].isNull());
}

TEST_F(Events, SpeakThePlayersLanguage) {
    server::setTime(at(5, 18, 12));
    EXPECT_EQ(server::events()["rewards"].elements().at(0)["comment"].string(), "Sunday treat");
    EXPECT_EQ(server::events("ko")["rewards"].elements().at(0)["comment"].string(), "일요일 간식");
    EXPECT_EQ(server::events("cn")["rewards"].elements().at(0)["comment"].string(), "星期日點心");
    Json refused = ask("social/add_friend.php", {{"code", "nobody"}, {"lang", "pol"}});
    EXPECT_EQ(refused["msg"].string(), "Nie ma takiego gracza.");
}

TEST_F(Events, TheAnniversarysFreeSpinIsHadOnce) {
    server::setEvent("threeYearEvent", "true");
    EXPECT_FALSE(ask("data_set_v2.php")["threeYearEvent"].isNull());
    for (int result : {1, 0})
        EXPECT_EQ(ask("event/threeYearEvent.php", {{"dia", "0"}})["result"].integer(), result);
    EXPECT_TRUE(ask("data_set_v2.php")["threeYearEvent"].isNull());
}

TEST_F(Events, TheAnniversarysMachineSeldomGivesMoreDiamondsThanItTakes) {
    constexpr int spins = 5000, price = 10;
    int64_t won = 0;
    for (int i = 0; i < spins; ++i) {
        const Json reply = ask("event/threeYearEvent.php", {{"dia", "1"}, {"check", "1|1|1"}});
        int64_t prize = reply["item"]["itemNo"].integer();
        won += prize == 5 ? 3 : prize == 6 ? 33 : prize == 7 ? 333 : 0;
    }
    EXPECT_GT(won, 0);
    EXPECT_LT(won, spins * price / 2);
}

// What comes unasked is offered until the game has it for good.
TEST_F(Events, GiftsAreOfferedUntilAStateNamesTheirReceipts) {
    server::setTime(at(5, 13, 12));
    server::setEvent("speReds", R"([{"itemNo":1,"title":"Hello"}])");
    for (const char* key : {"a", "a", "b"})  // the first answer was lost
        ask("social/givecash.php", {{"key", key}, {"friendNo", "1002"}, {"cashCode", "70"}, {"nick", "Ann"}},
            "1001");
    auto start = [](size_t rewards, size_t gifts) {
        const Json data = ask("data_set_v2.php", {}, "1002");
        EXPECT_EQ(data["rewards"].elements().size(), rewards);
        EXPECT_EQ(data["speReds"].elements().size(), gifts);
    };
    for (int again = 0; again < 2; ++again) start(2, 1);
    ask("upload_data_v4.php",
        {{"saveCnt", "1"}, {"DATA", R"({"RECEIPTS":[["reward-2"],["speReds-4ccdf248"]]})"}}, "1002");
    start(1, 0);
    ask("upload_data_v4.php", {{"saveCnt", "2"}, {"DATA", R"({"RECEIPTS":[]})"}}, "1002");
    start(1, 0);
    ask("update_reward_v2.php", {{"r_no", "2"}}, "1002");
    start(0, 0);
    EXPECT_FALSE(ask("data_set_v2.php", {}, "1001")["speReds"].isNull());
}

}  // namespace
