#include "Classes/Event/MapleRewards.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/support/sample_world.h"

namespace {

class Maples : public SampleWorld {};

TEST_F(Maples, LeavesBringEachPresentOnce) {
    GiftPoint::updateMapleCount(2040);
    int diamonds = UserStatus::getCash();
    for (int slot = 0; slot < GiftPoint::rewards; ++slot) EXPECT_TRUE(tradeLeaves(slot)) << slot;
    EXPECT_EQ(GiftPoint::getMapleCount(), 0);
    EXPECT_EQ(UserStatus::getCash() - diamonds, 20);
    EXPECT_EQ(Item::getItemInfo(301), 10);
    GiftPoint::updateMapleCount(2000);
    EXPECT_FALSE(tradeLeaves(0));
    EXPECT_EQ(GiftPoint::getMapleCount(), 2000);
}

}  // namespace
