#include "Classes/Model/World/Monster.h"

#include "Classes/Manager/DBManager.h"
#include "tests/support/game.h"

#include <gtest/gtest.h>

#include <set>

namespace {

class Monsters : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(DBManager::getInstance());
        std::string json = "[";
        for (const char* row : {R"("7","MONSTER_FIELD":"F")", R"("8","MONSTER_FIELD":"F")",
                                R"("9","MONSTER_FIELD":"FB")", R"("145","MONSTER_FIELD":"SC")"})
            json +=
                (json.size() > 1 ? "," : "") + std::string(R"({"MONSTER_NO":)") + row +
                R"(,"MONSTER_HP":"800","MONSTER_COMMENT":"big","MONSTER_TALK_ATT1":"a","MONSTER_TALK_ATT2":"b",
                       "MONSTER_TALK_DEF1":"c","MONSTER_TALK_DEF2":"d","MONSTER_TALK_RUN":"e"})";
        ASSERT_TRUE(Monster::updateMonsterDataSet(Reply::parse(json + "]")));
        ASSERT_TRUE(Monster::updateWarMonsterDataSet(
            Reply::parse(R"([{"MONSTER_NO":"8","rand_min":"1","hp_ratio":"3","gem_add":"6"}])")));
    }

    template<class F> std::set<int> drawn(F draw) {
        std::set<int> numbers;
        for (int i = 0; i < 60; ++i) numbers.insert(draw()->getNo());
        return numbers;
    }
};

TEST_F(Monsters, LiveInTheirFields) {
    using Numbers = std::set<int>;
    EXPECT_EQ(drawn([] { return Monster::createRandomMonster("F"); }), (Numbers{7, 8}));
    EXPECT_EQ(drawn([] { return Monster::createRandomMonster("F%"); }), (Numbers{7, 8, 9}));
    EXPECT_EQ(drawn([] { return Monster::createRandomMonster("F", 7); }), Numbers{8});
    EXPECT_EQ(drawn([] { return Monster::createRandomMonster("F%", 7, 8); }), Numbers{9});
    EXPECT_EQ(drawn([] { return Monster::createRandomMonster("F", 0, 7); }), (Numbers{7, 8}));
    EXPECT_EQ(drawn([] { return Monster::createRandomMonster("X"); }), Numbers{0});
    EXPECT_EQ(drawn([] { return Monster::createWarMonster("F"); }), Numbers{8});
    EXPECT_EQ(Monster::createWarMonster("F")->getWar().gemBonus, 6);
    EXPECT_EQ(Monster::createRandomMonsters("F%", 9).size(), 3u);
    EXPECT_EQ(Monster::createRandomMonsters("F%", 2).size(), 2u);
}

TEST_F(Monsters, AreFilledFromTheCatalogue) {
    Monster* monster = Monster::createWithMonsterNo(145);
    monster->setHp(500);
    EXPECT_EQ(monster->getInitialHp(), 800);
    EXPECT_EQ(monster->getTalkRun(), "e");
    std::set<std::string> said;
    for (int i = 0; i < 100; ++i) said.insert(monster->getTalkAtt()), said.insert(monster->getTalkDef());
    EXPECT_EQ(said, (std::set<std::string>{"", "a", "b", "c", "d"}));
    EXPECT_EQ(db::value("test", "SELECT max(MONSTER_COMMENT) FROM TB_MONSTERS_NEW", "none"), "");

    monster->setMonsterSound();
    EXPECT_EQ(monster->getMonsterSound(), "fx_boss.mp3");
    monster = Monster::createWithMonsterNo(7);
    monster->setMonsterSound();
    EXPECT_EQ(monster->getMonsterSound(), "mon7.mp3");
    monster = Monster::createWithMonsterNo(160);
    monster->setMonsterSound();
    EXPECT_EQ(monster->getMonsterSound(), "");
}

}  // namespace
