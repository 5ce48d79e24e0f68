#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"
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

}  // namespace
