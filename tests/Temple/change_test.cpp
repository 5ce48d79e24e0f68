#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Deals.h"
#include "tests/support/sample_world.h"

namespace {

class DragonChanges : public SampleWorld {};

TEST_F(DragonChanges, TakeWhatTheyNeedAndBeginAnew) {
    struct Case {
        bool isSecond;
        int item, level, capsule;
    };
    constexpr int species = 2;
    for (auto [isSecond, item, level, capsule] :
         {Case{false, Item::getCapsuleItemNo(species), 1, 1}, {true, deals::templeStone, 20, 2}}) {
        SCOPED_TRACE(isSecond);
        ASSERT_TRUE(Dragon::rewardedDragon(species, {460, 214, 136}, capsule - 1, 40));
        int tag = Dragon::getMyDragons().front()->getTag();
        EXPECT_FALSE(deals::changeDragon(*Dragon::getMyDragonByTag(tag), isSecond)) << "nothing to pay with";
        ASSERT_TRUE(Item::updateUserItemByNo(item, 1));
        ASSERT_TRUE(deals::changeDragon(*Dragon::getMyDragonByTag(tag), isSecond));
        const Dragon* changed = Dragon::getMyDragonByTag(tag);
        EXPECT_EQ(changed->getLevel(), level);
        EXPECT_EQ(changed->getCapsule(), capsule);
        EXPECT_LT(changed->getHp(), 460);
        EXPECT_EQ(Item::getItemInfo(item), 0);
    }
}

}  // namespace
