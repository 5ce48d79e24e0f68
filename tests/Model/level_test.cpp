#include "Classes/Model/Dragon/LevelChange.h"

#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/Model/collector.h"

static void PrintTo(const Dragon::Stats& stats, std::ostream* out) {
    *out << stats.hp << " " << stats.att << " " << stats.def;
}

namespace {

using enum LevelType;

class Levels : public Collector {
protected:
    void SetUp() override {
        Collector::SetUp();
        ASSERT_TRUE(Dragon::updateDragonDataSet(Reply::parse(
            R"([{"D_NO":1,"D_NAME":"Ember","D_TYPE":"F","D_HP":80,"D_ATT":25,"D_DEF":18,"D_HP_WEIGHT":12,)"
            R"("D_ATT_WEIGHT":3,"D_DEF_WEIGHT":3,"D_CAPSULE_TYPE":1,"D_CAPSULE_STEP":2}])")));
        ASSERT_TRUE(Item::updateItemDataSet(Reply::parse(
            R"([{"ITEM_NO":17,"TYPE":"ETC"},{"ITEM_NO":40,"TYPE":"ETC"},{"ITEM_NO":426,"TYPE":"ETC"}])")));
        ASSERT_TRUE(Exp::updateExpDataSet(Reply::parse(R"([{"LEVEL":14,"EXP":1001}])")));
        for (int potion : {17, 40, 426}) ASSERT_TRUE(Item::updateUserItemByNo(potion, 2, "test"));
    }

    // The only dragon, well grown for its level. It had fewer hit points before.
    static void own(int level, int hpBefore = 90) {
        ASSERT_TRUE(db::exec("test", "DELETE FROM TB_MYDRAGONS WHERE 1"));
        ASSERT_TRUE(Dragon::rewardedDragon(
            1, {79 + 11 * (level - 1), 24 + 3 * (level - 1), 17 + 3 * (level - 1)}, 0));
        ASSERT_TRUE(db::exec("test",
                             "UPDATE TB_MYDRAGONS SET D_VISIBLE = 1, D_LEVEL = ?, D_EXP = 5, D_HP_PREV = ?, "
                             "D_ATT_PREV = 21, D_DEF_PREV = 11",
                             level, hpBefore));
        ASSERT_TRUE(UserStatus::updateTotalRankPoint(0));
        UserStatus::getInstance()->setHealth(3 - UserStatus::getHealth());
    }
    static Dragon::Stats now() {
        Dragon* dragon = Dragon::getVisibleDragon();
        return {dragon->getHp(), dragon->getAtt(), dragon->getDef()};
    }
};

TEST_F(Levels, EachKindStoresItsLevelAndPaysForIt) {
    struct {
        LevelType type;
        int level, from, to;
        int reached, exp, health, rankPoints, potion;
    } cases[] = {
        {SureGrowth, 5, 0, 0, 6, 0, 10, 0, 17},
        {SureGrowth, 9, 0, 0, 10, 0, 10, 500, 17},
        {SureGrowth, 34, 0, 0, 35, 0, 10, 20000, 17},
        {MixedGrowth, 19, 0, 0, 20, 0, 10, 5000, 426},
        {Fight, 5, 5, 8, 8, 77, 10, 1500, 0},
        {Fight, 9, 9, 12, 12, 77, 10, 2000, 0},
        {Fight, 19, 19, 20, 20, 77, 10, 5500, 0},
        {Fight, 33, 33, 36, 36, 77, 10, 21500, 0},
        {Down, 15, 0, 0, 14, 700, 3, 0, 40},
        {Down, 10, 0, 0, 9, 0, 3, 0, 40},
        {Down, 36, 0, 0, 35, 0, 3, 0, 40},
    };
    for (auto& [type, level, from, to, reached, exp, health, rankPoints, potion] : cases) {
        SCOPED_TRACE(format("level %d to %d", level, reached));
        own(level);
        int held = potion ? Item::getItemInfo(potion) : 0;
        if (potion) ASSERT_TRUE(Item::updateUserItemByNo(potion, 1, "test"));
        auto change = LevelChange::apply(type, from, to, 77);
        ASSERT_TRUE(change);
        Dragon* dragon = Dragon::getVisibleDragon();
        EXPECT_EQ(dragon->getLevel(), reached);
        EXPECT_EQ(dragon->getExp(), exp);
        EXPECT_EQ(UserStatus::getHealth(), health);
        EXPECT_EQ(UserStatus::getPoint(), rankPoints);
        if (potion) EXPECT_EQ(Item::getItemInfo(potion), held);
        EXPECT_EQ(now(), change->after);
        if (type == Down) continue;
        int levels = reached - level;
        EXPECT_EQ(change->best.att, 3 * levels);
        EXPECT_GT(change->after.hp, change->before.hp);
        EXPECT_LE(change->after.hp, change->before.hp + change->best.hp);
    }
}

TEST_F(Levels, WhoFallsAndRisesAgainIsRewardedOnce) {
    own(34);
    ASSERT_TRUE(LevelChange::apply(SureGrowth));
    Dragon::Stats before{79 + 11 * 33, 24 + 3 * 33, 17 + 3 * 33};
    ASSERT_TRUE(LevelChange::apply(Down));
    EXPECT_EQ(now(), before);
    ASSERT_TRUE(LevelChange::apply(SureGrowth));
    EXPECT_EQ(UserStatus::getPoint(), 20000);
}

TEST_F(Levels, NobodyFallsBelowTheFirstLevelOrLosesWhatItNeverGained) {
    own(1);
    EXPECT_FALSE(LevelChange::apply(Down));
    EXPECT_EQ(Item::getItemInfo(40), 2);
    own(15, 0);  // a gift: its former values are unknown
    Dragon::Stats before = now();
    ASSERT_TRUE(LevelChange::apply(Down));
    EXPECT_EQ(now(), before);
}

TEST_F(Levels, TutorialKnowsWhatItsLevelsBring) {
    TutorialManager* tutorial = TutorialManager::getInstance();
    own(1);
    Dragon::Stats before = now();
    tutorial->setIsAdventure(true);
    ASSERT_TRUE(LevelChange::apply(Fight, 1, 2, 0));
    EXPECT_EQ(now(), (Dragon::Stats{before.hp + 7, before.att + 1, before.def + 1}));
    tutorial->setTripleMax(true);
    ASSERT_TRUE(LevelChange::apply(SureGrowth));
    EXPECT_EQ(now().hp, before.hp + 7 + 9);
    EXPECT_FALSE(tutorial->getTripleMax());
}

}  // namespace
