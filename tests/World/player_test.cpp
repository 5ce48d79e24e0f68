#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/support/sample_world.h"

#include <gmock/gmock.h>

namespace {

using ReadyPlayer = SampleWorld;

TEST_F(ReadyPlayer, HasWhatATestAsksFor) {
    ASSERT_TRUE(player::own(3) && player::own(25, 40, 2) && player::own(5, 24));
    EXPECT_EQ(Dragon::getVisibleDragon()->getNo(), 3);
    auto dragons = Dragon::getMyDragons();
    ASSERT_EQ(dragons.size(), 3u);
    EXPECT_EQ(dragons[1]->getCapsule(), 2);
    EXPECT_EQ(dragons[0]->getLevel(), 24);
    EXPECT_GT(getChangeCompensation(*dragons[0], 24), 5) << "grown well";

    ASSERT_TRUE(player::have(17, 3) && player::have(17, 2) && player::setGold(5000) &&
                player::setDiamonds(50) && player::tell("sky", 12) && player::tell("zezad", 8) &&
                player::tell("zureziz", 20));
    EXPECT_EQ(Item::getMyEtcItem(17)->getCount(), 5);
    EXPECT_EQ(UserStatus::getMoney(), 5000);
    EXPECT_EQ(UserStatus::getCash(), 50);
    EXPECT_EQ(ScenarioManager::getSkyCastleScenarioStatus(), 12);
    EXPECT_EQ(ScenarioManager::getZezadScenarioStatus(), 8);
    EXPECT_EQ(ScenarioManager::getMyScenarioStatus(), 20);

    for (bool done : {player::own(9999), player::own(3, 0), player::own(3, 40, 3), player::have(9999),
                      player::tell("moon", 1)})
        EXPECT_FALSE(done);
}

TEST_F(ReadyPlayer, IsExperienced) {
    ASSERT_TRUE(player::becomeExperienced());
    Dragon* main = Dragon::getVisibleDragon();
    EXPECT_EQ(main->getLevel(), 40);
    EXPECT_GT(main->getBonusAtt(), 0);
    EXPECT_EQ(Dragon::getMyDragons(Dragon::Mine::GrownOthers).size(), 12u);
    for (const Ref<Dragon>& dragon : Dragon::getMyDragons()) EXPECT_GE(dragon->getLevel(), 30);
}

}  // namespace
