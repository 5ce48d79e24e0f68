#include "Classes/Manager/Random.h"

#include "Classes/Manager/DBManager.h"
#include "tests/support/game.h"

#include <gtest/gtest.h>

namespace {

TEST(ShuffleBag, DrawsAllButOneBeforeItBeginsAnew) {
    seedRandom(3);
    ShuffleBag bag;
    EXPECT_EQ(bag.draw(), "");
    bag.add("common", 3);
    bag.add("rare", 1);
    bag.add("never", 0);
    int cyclesWithout = 0;
    for (int cycle = 0; cycle < 400; ++cycle) {
        int rare = 0;
        for (int i = 0; i < 3; ++i) {
            std::string drawn = bag.draw();
            EXPECT_NE(drawn, "never");
            rare += drawn == "rare";
        }
        EXPECT_LE(rare, 1);
        cyclesWithout += rare == 0;
    }
    EXPECT_NEAR(cyclesWithout, 100, 45);
}

class RandomTables : public RulesTest {};

TEST_F(RandomTables, LeadToNumbers) {
    ASSERT_TRUE(DBManager::getInstance());
    ASSERT_TRUE(Random::updateRandomDataSet(Reply::parse(
        R"([{"RAND_KEY":"F","VAL":"5","WEIGHT":"2"},{"RAND_KEY":"F","VAL":"more","WEIGHT":"2"},
            {"RAND_KEY":"more","VAL":"7","WEIGHT":"1"},{"RAND_KEY":"more","VAL":"5","WEIGHT":"1"},
            {"RAND_KEY":"here","VAL":"there","WEIGHT":"1"},{"RAND_KEY":"there","VAL":"here","WEIGHT":"1"},
            {"RAND_KEY":"huge","VAL":"9","WEIGHT":"2000000000"},{"RAND_KEY":"huge","VAL":"8","WEIGHT":"2000000000"},
            {"RAND_KEY":"zero","VAL":"0","WEIGHT":"1"},7,{"VAL":"1"}])")));
    Random* random = Random::getInstance();
    std::map<int, int> drawn;
    for (int i = 0; i < 200; ++i) ++drawn[random->getRandomNumber("F")];
    EXPECT_EQ(drawn.size(), 2u);
    EXPECT_GT(drawn[7], 20);
    EXPECT_EQ(Random::getAllValues("F"), (std::vector<int>{5, 7}));
    for (const char* nowhere : {"here", "zero", "missing"}) {
        EXPECT_EQ(random->getRandomNumber(nowhere), 0) << nowhere;
        EXPECT_TRUE(Random::getAllValues(nowhere).empty()) << nowhere;
    }
    EXPECT_GE(random->getRandomNumber("huge"), 8);
}

}  // namespace
