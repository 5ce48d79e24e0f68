#include "Classes/Model/Item/Item.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/War/WarEgg.h"
#include "tests/support/sample_world.h"

#include <gmock/gmock.h>

namespace {

struct WonWar : SampleWorld {
    void TearDown() override { WarManager::removeInstance(); }
};

TEST_F(WonWar, BringsOneEggOfItsSide) {
    WarManager* war = WarManager::getInstance();
    war->warNo = 4, war->warSide = WarManager::Light;
    bool honor = false;
    int first = warEgg::give(honor);
    EXPECT_THAT(first, testing::AnyOf(284, 288, 289));
    EXPECT_EQ(warEgg::give(honor), first) << "its end is seen again";
    EXPECT_EQ(Item::getMyItemEggCnt(first), 1);

    war->warNo = 5, war->warSide = WarManager::Dark;
    int second = warEgg::give(honor);
    EXPECT_THAT(second, testing::AnyOf(286, 287, 290));
    EXPECT_EQ(Item::getMyItemEggCnt(second), 1);
}

}  // namespace
