#include "Classes/Manager/Database.h"
#include "Classes/Model/Fight/FieldMonsters.h"
#include "Classes/Model/Item/Item.h"
#include "tests/Adventure/player.h"

namespace {

using enum FieldType;

class FieldMonsters : public Adventurer {};

TEST_F(FieldMonsters, ADragonOfTheFieldsLevelWinsMostOfItsFights) {
    constexpr int fights = 40;
    for (int no = 0; no < 6; ++no) {
        auto field = static_cast<FieldType>(11 + no);
        int wins = 0;
        for (int i = 0; i < fights; ++i) {
            Dragon* dragon = grown(no * 5 + 3);
            Monster* monster = Monster::createRandomMonster(FightField::of(field).monsters);
            setMonsterStat(*monster, {field}, *dragon);
            EXPECT_GT(monster->getLevel(), no * 5);
            EXPECT_LE(monster->getLevel(), no * 5 + 5);
            FightRules rules(Fighter::of(*dragon), Fighter::of(*monster, *dragon));
            Blow blow = rules.next();
            while (blow.dragonHp > 0 && blow.monsterHp > 0) blow = rules.next();
            wins += blow.monsterHp == 0;
            endFrameObjects();
        }
        EXPECT_GT(wins, fights * 0.7) << no;
    }
}

TEST_F(FieldMonsters, BossesWaitForDragonsThatCanBeatThem) {
    enum Often { Never, Rarely, Always };
    const struct {
        FieldType field;
        int level, beaten, story;
        Often often;
    } cases[] = {
        {Forest, 4, 0, -2, Never},      {Forest, 5, 0, -2, Always},     {Forest, 9, 1, -2, Rarely},
        {Forest, 9, 1, 4, Never},       {Beach, 9, 1, -2, Never},       {Beach, 10, 1, -2, Always},
        {CloudCastle, 30, 5, 6, Never}, {Rainbow, 30, 5, -2, Always},   {Rainbow, 30, 6, 6, Rarely},
        {WarForest, 20, 0, -2, Rarely}, {RaidBeach, 10, 1, -2, Always}, {Tomb, 1, 0, -2, Rarely},
        {Tutorial, 30, 0, -2, Never},
    };
    for (auto& [field, level, beaten, story, often] : cases) {
        ASSERT_TRUE(
            db::exec("test",
                     "UPDATE TB_MYDRAGONS SET D_LEVEL = ?1, D_CLEAR_BOSS1 = ?2 > 0, D_CLEAR_BOSS2 = ?2 > 1, "
                     "D_CLEAR_BOSS3 = ?2 > 2, D_CLEAR_BOSS4 = ?2 > 3, D_CLEAR_BOSS5 = ?2 > 4, "
                     "D_CLEAR_BOSS6 = ?2 > 5",
                     level, beaten));
        ASSERT_TRUE(db::exec("test", "INSERT OR REPLACE INTO TB_SCENARIOS VALUES (1, ?)", story));
        Ref<Dragon> dragon = Dragon::getVisibleDragon();
        int met = 0;
        for (int i = 0; i < 200; ++i) met += meetsBoss(field, *dragon);
        EXPECT_EQ(met == 0     ? Never
                  : met == 200 ? Always
                               : Rarely,
                  often)
            << static_cast<int>(field) << " " << level << " " << beaten << " " << story;
    }
}

TEST_F(FieldMonsters, AreStrongerAgainstADragonThatCarriesMuch) {
    auto strength = [&](FieldType field, bool isBoss) {
        int64_t sum = 0;
        for (int i = 0; i < 200; ++i) {
            Monster* monster =
                isWarField(field) ? Monster::createWarMonster("F") : Monster::createWithMonsterNo(41);
            setMonsterStat(*monster, {field, isBoss}, *Dragon::getVisibleDragon());
            EXPECT_EQ(monster->getHp(), monster->getInitialHp());
            sum += monster->getAtt();
        }
        return sum / 200;
    };
    int64_t boss = strength(Forest, true), war = strength(WarForest, false), usual = strength(Forest, false);
    for (int slot = 0; slot < 5; ++slot)
        ASSERT_TRUE(Item::updateGem(Dragon::getVisibleDragon()->getTag(), 7, slot));
    EXPECT_GT(strength(Forest, true), boss);
    EXPECT_GT(strength(WarForest, false), war);
    EXPECT_NEAR(static_cast<double>(strength(Forest, false)), static_cast<double>(usual), 3);
}

}  // namespace
