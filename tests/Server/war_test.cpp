#include "server/events.h"
#include "tests/Server/sample_server.h"

#include <set>

namespace {

using server::Json;

class WarServer : public SampleServer {
protected:
    static constexpr double noon = 1400068800;  // of the 14th of May

    WarServer() {
        server::setEvent("war", R"({"announced":60,"lasts":600})");
        server::setTime(noon);
    }
    static Json start() { return ask("data_set_v2.php")["war_data"]; }
    static Json join() {
        return ask("war/update_user_war_data.php",
                   {{"side", "2"}, {"inWar", "0"}, {"nick", "Mina"}, {"user_data", "{}"}});
    }
};

TEST_F(WarServer, WagesOneAfterTheOther) {
    const struct {
        double at;
        int no, created, started;
    } times[] = {{0, 1, 1, 0},   {59, 1, 1, 0},   {60, 1, 0, 1},  {659, 1, 0, 1},
                 {660, 1, 0, 0}, {7859, 1, 0, 0}, {7860, 2, 1, 0}};
    for (auto [at, no, created, started] : times) {
        server::setTime(noon + at);
        Json war = start();
        EXPECT_EQ(war["war_no"].integer(), no) << at;
        EXPECT_EQ(war["created"].integer(), created) << at;
        EXPECT_EQ(war["war_started"].integer(), started) << at;
        EXPECT_EQ(war["light_users"].integer() > 0 && war["dark_users"].integer() > 0, created || started)
            << at;
    }
}

// Somebody who plays alone decides it.
TEST_F(WarServer, SidesAreNearlyEven) {
    std::set<int> ahead;
    for (int war = 0; war < 8; ++war) {
        server::setTime(noon + war * 86400);
        start();
        server::setTime(noon + war * 86400 + 659);
        Json figures = start();
        auto lead = figures["light_source"].integer() - figures["dark_source"].integer();
        EXPECT_LT(std::abs(lead), 15);
        ahead.insert(lead > 2 ? 1 : lead < -2 ? -1 : 0);
    }
    EXPECT_EQ(ahead, (std::set{-1, 0, 1}));
}

TEST_F(WarServer, TakesNobodyLateAndWaitsForWhoHasNotSeenTheEnd) {
    start();
    EXPECT_TRUE(join()["msg"].isNull());
    server::setTime(noon + 60);
    EXPECT_FALSE(join()["msg"].isNull());
    server::setTime(noon + 2 * 86400);
    Json war = start();
    EXPECT_TRUE(war["war_status"].integer() && war["war_started"].integer() && !war["war_ended"].integer());
    ask("war/update_war_result.php");
    EXPECT_EQ(start()["war_no"].integer(), 2);
}

TEST_F(WarServer, SomebodyRunsIntoATrapAndIsToldOfOnce) {
    start();
    join();
    ask("war/update_user_war_progress.php",
        {{"bombOrTrap", "2"}, {"setupLocation", "3"}, {"bombTrapNo", "258"}, {"user_data", "{}"}});
    EXPECT_TRUE(ask("war/send_war_data.php")["killed"].isNull());
    server::setTime(noon + 300);
    for (int times : {1, 2}) {
        Json news = ask("war/send_war_data.php")["killed"];
        ASSERT_EQ(news.elements().size(), 1u) << times;
        EXPECT_EQ(news.elements()[0]["fieldNo"].integer(), 4);
        EXPECT_EQ(news.elements()[0]["itemNo"].integer(), 258);
    }
    ask("war/killed_result_saw.php");
    EXPECT_TRUE(ask("war/send_war_data.php")["killed"].isNull());
}

}  // namespace
