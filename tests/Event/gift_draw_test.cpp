#include "Classes/Common/Screens.h"
#include "Classes/Event/GiftDraw.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/support/game.h"
#include "tests/support/sample_world.h"

namespace {

class GiftDraws : public SampleWorld {};

TEST_F(GiftDraws, FullGaugePaysForOnePrize) {
    GiftDraw draw;
    EXPECT_FALSE(GiftDraw::open(2, 100, 0, draw)) << "with an empty gauge";
    struct {
        int diamondChance, goldChance;
        Reward::Kind kind;
    } cases[] = {{100, 0, Reward::Diamonds}, {0, 100, Reward::Gold}, {0, 0, Reward::Item}};
    for (auto [diamondChance, goldChance, kind] : cases) {
        GiftPoint::updateGiftPoint(100);
        int diamonds = UserStatus::getCash(), gold = UserStatus::getMoney();
        ASSERT_TRUE(GiftDraw::open(4, diamondChance, goldChance, draw));
        EXPECT_EQ(draw.eggs[4].kind, kind);
        EXPECT_EQ(UserStatus::getCash() - diamonds, kind == Reward::Diamonds ? draw.eggs[4].amount : 0);
        EXPECT_EQ(UserStatus::getMoney() - gold, kind == Reward::Gold ? draw.eggs[4].amount : 0);
        EXPECT_EQ(draw.eggs[2].kind, kind == Reward::Gold ? Reward::Diamonds : Reward::Gold);
        EXPECT_EQ(GiftPoint::getGiftPoint(), 0);
    }
}

// The chances get lost, then the upload of what was drawn: one prize, for one full gauge.
TEST_F(GameTest, AGiftIsDrawnOnceWhateverGetsLost) {
    start();
    becomeExperienced();
    GiftPoint::updateGiftPoint(100);
    server::reply("eventRate.php", server::Reply{.cut = true});
    Screens::open("Worldmap");
    tap("present/world_egg_icon");
    settle();
    tap("Open one");
    settle();
    tap({400, 240});
    tap("OK");
    EXPECT_EQ(GiftPoint::getGiftPoint(), 100);

    server::reply("eventRate.php", R"({"dr":100,"gr":0})");
    server::reply("upload_data_v4.php", server::Reply{.cut = true});
    int diamonds = UserStatus::getCash();
    tap({400, 240});
    advance(1.5);
    see("present/gift_egg_text2");
    settle();
    int prize = UserStatus::getCash() - diamonds;
    EXPECT_TRUE(prize >= 1 && prize <= 3) << prize;
    EXPECT_EQ(GiftPoint::getGiftPoint(), 0);
    tap("OK");
    tap("present/world_egg_icon");
    tap("Open one");
    settle();
    see("0 / 100");
}

}  // namespace
