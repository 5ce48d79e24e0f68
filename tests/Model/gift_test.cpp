#include "Classes/Manager/DBManager.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "tests/support/game.h"

namespace {

class Gifts : public RulesTest {
protected:
    Gifts() { DBManager::getInstance(); }
};

TEST_F(Gifts, GaugeFillsUpAndPaysOnce) {
    EXPECT_FALSE(GiftPoint::spend()) << "of nothing";
    GiftPoint::updateGiftPoint(99);
    EXPECT_FALSE(GiftPoint::spend());
    GiftPoint::updateGiftPoint(2);
    GiftPoint::updateGiftPoint(5);
    EXPECT_EQ(GiftPoint::getGiftPoint(), 101) << "a full one takes no more";
    EXPECT_TRUE(GiftPoint::spend());
    EXPECT_EQ(GiftPoint::getGiftPoint(), 1);
}

TEST_F(Gifts, LeavesPayEachRewardOnce) {
    EXPECT_FALSE(GiftPoint::payReward(1, 1));
    GiftPoint::updateMapleCount(13);
    for (int slot = 1; slot <= GiftPoint::rewards; ++slot) EXPECT_TRUE(GiftPoint::payReward(slot, 1));
    EXPECT_FALSE(GiftPoint::payReward(5, 1)) << "the player has it";
    EXPECT_EQ(GiftPoint::getMapleCount(), 1);
    EXPECT_TRUE(GiftPoint::isAllClear());
}

}  // namespace
