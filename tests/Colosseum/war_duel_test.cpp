#include "Classes/Colosseum/WarDuelEnd.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"
#include "tests/support/sample_world.h"

namespace {

struct WarDuels : SampleWorld {
    void SetUp() override {
        SampleWorld::SetUp();
        war = WarManager::getInstance();
        war->warSide = WarManager::Light;
    }
    void TearDown() override { WarManager::removeInstance(); }

    static int count(WarMissionManager::Index mission) {
        return WarMissionManager::getAllMission().at(static_cast<size_t>(mission)).current;
    }

    WarManager* war = nullptr;
    static constexpr WarDuel duel{.field = 1, .source = 10, .hunter = 3, .gold = 50};
};

TEST_F(WarDuels, TheBlessingOfAFieldAddsCrystalsOrCoins) {
    Ref<Dragon> mine = Dragon::getDragon(1), theirs = Dragon::getDragon(2);
    struct {
        int flag, field;
        bool won;
        int shown, source, gold;
    } const cases[] = {{0, 3, true, 10, 13, 50},  {3, 3, true, 16, 19, 50}, {3, 4, true, 10, 13, 50},
                       {9, 3, false, 60, 13, 60}, {9, 3, true, 10, 13, 60}, {12, 6, false, 60, 13, 60}};
    for (auto& [flag, field, won, shown, source, gold] : cases) {
        war->light.bufFlag = flag;
        WarDuel there = duel;
        there.field = field;
        WarDuelEnd end(there, won, mine, theirs);
        EXPECT_EQ(end.shown(), shown) << flag << " on " << field;
        EXPECT_EQ(end.totalSource(), source);
        EXPECT_EQ(end.gold + end.moreGold, gold);
    }
}

TEST_F(WarDuels, OnlyWinsCountForPointsAndMissions) {
    Ref<Dragon> mine = Dragon::getDragon(1), theirs = Dragon::getDragon(2);
    int money = WarManager::getWarMoney();
    (void)WarDuelEnd(duel, false, mine, theirs).settle();
    EXPECT_EQ(WarManager::getWarMoney(), money + 50);
    EXPECT_EQ(WarManager::getWarPoint(), 0);
    EXPECT_EQ(count(WarMissionManager::Wins), 0);
    (void)WarDuelEnd(duel, true, mine, theirs).settle();
    EXPECT_EQ(WarManager::getWarMoney(), money + 100);
    EXPECT_EQ(WarManager::getWarPoint(), 13 * 20);
    EXPECT_EQ(count(WarMissionManager::Wins), 1);
    EXPECT_EQ(count(WarMissionManager::Sources), 13);
}

}  // namespace
