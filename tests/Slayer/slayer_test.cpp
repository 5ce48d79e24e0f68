#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "tests/support/game.h"

namespace {

class Slayers : public GameTest {
protected:
    void SetUp() override {
        start({.versionCode = 512, .drawing = false});
        becomeExperienced();
        ASSERT_TRUE(player::setDiamonds(5));
    }
    void join() {
        Screens::open("SkySlayerBattleScene", {});
        tap(text("sky_palace_under_battle_text"));
        tap("Cloverwool");
        tap("language/bt_tag_start");
        see(text("explore_slayer_battle"));
        tap(text("ok"));
        settle();
    }
};

TEST_F(Slayers, OnlyAPartyCosts) {
    server::reply("slayer/slayer_quick.php", R"({"r":0})");
    join();
    tap(text("ok"));
    EXPECT_EQ(UserStatus::getCash(), 5);
    back();

    server::replyAsUsual("slayer/slayer_quick.php");
    join();
    EXPECT_EQ(UserStatus::getCash(), 4);
    see(text("wait_msg_slayer_battle", "."));

    // Who comes back finds the party still waiting, and a fight that can't be had leads away.
    server::reply("slayer/slayer_fight_v2.php", R"({"process":[]})");
    Screens::open("SkySlayerBattleScene", {});
    for (int i = 0; i < 10 && !isSeen(text("ok")); ++i) advance(5);
    tap(text("ok"));
    see("language/name_sky7");
}

TEST_F(Slayers, AFightWhoseAnswerIsLostIsToldAgain) {
    constexpr auto fight = "slayer/slayer_fight_v2.php";
    server::reply(fight, {.lost = true, .once = true});
    join();
    for (int i = 0; i < 10 && !isSeen(text("networkError")); ++i) advance(5);
    tap(text("ok"));
    settle();
    EXPECT_FALSE(isSeen(text("ok")));
    auto asked = server::requests(fight);
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(asked[0]["key"], asked[1]["key"]);
    for (int i = 0; i < 60 && server::requests("slayer/slayer_after_fight.php").empty(); ++i) {
        tap(Point{400, 200});
        advance(5);
    }
    EXPECT_EQ(server::requests("slayer/slayer_after_fight.php").size(), 1u);
}

// So many that rubies, which only the server can give, are among what lies in them.
TEST_F(Slayers, ChestsThatComeLateAreNeverEmpty) {
    constexpr int victories = 80;
    for (int i = 0; i < victories; ++i)
        ASSERT_TRUE(db::exec("test",
                             "INSERT INTO TB_EXCHANGES (KEY, NAME, FORM, PRICE, REASON) "
                             "VALUES (?, 'beast''s defeat', '{\"isWin\":\"1\"}', '|', '')",
                             std::to_string(i)));
    int full = 0;
    Exchange::onLate = [&](const std::string&, const std::vector<Reward>& gain) { full += !gain.empty(); };
    server::reply("slayer/slayer_after_fight.php", R"({"gauge_pull":"N"})");
    Exchange::settle();
    EXPECT_TRUE(waitFor([&] { return full == victories; })) << full;
}

}  // namespace
