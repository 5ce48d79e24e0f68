#include "Classes/Event/GiftDraw.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/UserStatus.h"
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

}  // namespace
