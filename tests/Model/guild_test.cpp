#include "Classes/Model/Player/Guild.h"

#include "Classes/Model/Player/FriendlyRate.h"
#include "tests/Model/collector.h"

namespace {

class Guilds : public Collector {};

TEST_F(Guilds, MissionsAreAdvancedByTargetAndKind) {
    ASSERT_TRUE(Guild::updateMissionData(Reply::parse(
        R"([{"r_no":5,"type":"A","typeNo":3,"curCnt":1,"maxCnt":4,"level":2,"reward":7,"ruby":9},
            {"r_no":6,"type":"A","typeNo":7,"curCnt":0,"maxCnt":4},
            {"r_no":8,"type":"K","typeNo":5,"curCnt":0,"maxCnt":6},
            {"r_no":9,"type":"a","typeNo":3,"curCnt":0,"maxCnt":6,"abandon":1}])")));
    struct {
        const char* type;
        int target, count, row, current;
    } cases[] = {
        {"A", 13, 0, 5, 2}, {"A", 3, 0, 5, 3}, {"A", 31, 0, 6, 1}, {"K", 5, 7, 8, 7}, {"K", 13, 0, 8, 7},
    };
    for (auto& [type, target, number, row, current] : cases) {
        EXPECT_TRUE(Guild::updateMission(type, target, number));
        EXPECT_EQ(Guild::getMissionData(row)->current, current) << type << target;
    }
    EXPECT_FALSE(Guild::getMissionData(9)) << "it was given up";
    EXPECT_EQ(Guild::getMissionData().size(), 4u);
    EXPECT_EQ(Guild::getCurrentMission("A").size(), 2u);
    EXPECT_TRUE(Guild::initializeMission("A") && Guild::updateClear("A"));
    EXPECT_EQ(Guild::getMissionData(5)->current, 0);
    EXPECT_EQ(Guild::getMissionData(5)->ruby, 9);
    EXPECT_TRUE(Guild::getCurrentMission("A").empty());
    EXPECT_TRUE(Guild::updateAbandon("K") && Guild::deleteMission("a"));
    EXPECT_EQ(Guild::getMissionData().size(), 3u);
    EXPECT_FALSE(Guild::getMissionData(8));

    EXPECT_EQ(Guild::getMissionSuccessCount(), 0);
    for (int done : {4, 5}) Guild::updateMissionCountData(done);
    EXPECT_EQ(Guild::getMissionSuccessCount(), 5);
    EXPECT_EQ(count("SELECT count(*) FROM TB_GUILD_MISSION_COUNT"), 1);
}

TEST_F(Guilds, BufsAreBoughtByLevel) {
    ASSERT_TRUE(Guild::updateGuildBufDataSet(Reply::parse(
        R"([{"ID":"1","BUF_NO":"4","BUF_NAME":"calm","BUF_LEVEL":"1","BUF_AMOUNT":"10","GUILD_LEVEL":"2"},
            {"ID":"2","BUF_NO":"4","BUF_NAME":"calm","BUF_LEVEL":"2","BUF_AMOUNT":"15","GUILD_LEVEL":"5"}])")));
    ASSERT_TRUE(Guild::updateGuildExpDataSet(Reply::parse(R"([{"LEVEL":"2","EXP":"900"}])")));
    EXPECT_EQ(Guild::getBufInfo(2, 4).at(0).amount, 15);
    EXPECT_EQ(Guild::getBufData(2).at(0).name, "calm");
    EXPECT_EQ(Guild::getNextLevelExp(2) + Guild::getNextLevelExp(3), 900);

    EXPECT_TRUE(Guild::updateBufLevel(4, 3));
    EXPECT_EQ(Guild::loadBufLevel(4), 0) << "it was never bought";
    ASSERT_TRUE(Guild::setBufData(Reply::parse(R"([{"bNo":4,"bLv":1},{"bNo":5,"bLv":2}])")));
    EXPECT_TRUE(Guild::updateBufLevel(4, 2));
    EXPECT_EQ(Guild::loadBufLevel(4), 2);
    EXPECT_EQ(Guild::getBufData().size(), 2u);
    EXPECT_TRUE(Guild::deleteGuildData());
    EXPECT_TRUE(Guild::getBufData().empty());
}

TEST_F(Guilds, PlayersGuildBeginsAnew) {
    std::string costs;
    for (int i = 1; i <= 25; ++i) costs += format(",{\"value\":%d}", i * 100);
    Guild* guild = Guild::getInstance();
    guild->no = 7;
    guild->setMatrix(Reply::parse("[" + costs.substr(1) + "]"));
    struct {
        int level, grade, cost;
    } cases[] = {{1, 1, 100}, {2, 1, 200}, {1, 2, 600}, {5, 5, 2500}, {0, 1, 0}, {1, 6, 0}};
    for (auto& [level, grade, cost] : cases) EXPECT_EQ(guild->getMatrix(level, grade), cost);
    EXPECT_EQ(Guild::getInstance()->no, 7);
    Guild::deleteInstance();
    EXPECT_EQ(Guild::getInstance()->no, 0);
}

TEST_F(Guilds, FriendshipAimsAtTheNextLevel) {
    EXPECT_EQ(FriendlyRate::getMyRate()->getTargetRate(), 0);
    ASSERT_TRUE(FriendlyRate::updateFriendlyRateDataSet(Reply::parse(
        R"([{"LEVEL":"1","FRIENDLY_RATE":"20"},{"LEVEL":"2","FRIENDLY_RATE":"50"},
            {"LEVEL":"3","FRIENDLY_RATE":"90"}])")));
    struct {
        int newLevel, points, rate, target;
    } cases[] = {{0, 0, 0, 20}, {1, 30, 30, 50}, {2, 70, 100, 90}, {3, 25, 125, 90}};
    for (auto& [newLevel, points, rate, target] : cases) {
        EXPECT_TRUE(FriendlyRate::updateMyRate(newLevel, points));
        FriendlyRate* mine = FriendlyRate::getMyRate();
        EXPECT_EQ(mine->getLevel(), newLevel);
        EXPECT_EQ(mine->getRate(), rate);
        EXPECT_EQ(mine->getTargetRate(), target);
    }
    EXPECT_EQ(FriendlyRate::getMaxLevelData()->getLevel(), 3);
    EXPECT_EQ(count("SELECT count(*) FROM TB_MY_FRIENDLY_RATE"), 1);
}

}  // namespace
