#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Slayer/SlayerBlow.h"
#include "tests/support/game.h"

namespace {

TEST(SlayerBlows, TellWhoStrikes) {
    struct {
        const char *type, *strikes;
    } const cases[] = {{"A", "1111111111"}, {"L", "1111100000"}, {"R", "0000011111"},  {"E", "1010101010"},
                       {"O", "0101010101"}, {"I", "0010000000"}, {"IB", "0010000000"}, {"?", "0000000000"}};
    for (auto [type, strikes] : cases) {
        std::string step = std::string(R"([{"att":"P","idx":3,"mHp":70,"hp10":5,"type":")") + type + R"("}])";
        auto blows = readSlayerBlows(Reply::parse(step), 100);
        ASSERT_EQ(blows.size(), 1u);
        std::string seen;
        for (bool one : blows[0].strikes) seen += one ? '1' : '0';
        EXPECT_EQ(seen, strikes) << type;
        EXPECT_EQ(blows[0].beastHp, 70);
        EXPECT_EQ(blows[0].hp.back(), 5);
    }
}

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
