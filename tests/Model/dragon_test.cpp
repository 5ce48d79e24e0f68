#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Dragon/DragonRun.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/World/WarManager.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"
#include "tests/support/game.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <set>

static void PrintTo(const Dragon::Stats& stats, std::ostream* out) {
    *out << stats.hp << " " << stats.att << " " << stats.def;
}

namespace {

using Stats = Dragon::Stats;

// Counts what the database runs, from its opening on.
int statements = 0;
int count(unsigned, void*, void*, void*) { return ++statements, 0; }
int onOpen(sqlite3* connection, const char**, const void*) {
    return sqlite3_trace_v2(connection, SQLITE_TRACE_STMT, count, nullptr);
}

class Dragons : public RulesTest {
protected:
    void SetUp() override {
        sqlite3_auto_extension(reinterpret_cast<void (*)()>(onOpen));
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(1, "Mina"));
    }

    // Adds a species to the catalogue.
    struct Kind {
        int no;
        const char* element = "F";
        Stats base{80, 25, 18};
        Stats weights{12, 3, 3};
        int capsuleType = 1, special = 0;
        const char* name = "Ember";
    };
    void learn(const std::vector<Kind>& kinds) {
        std::string json;
        for (const Kind& k : kinds)
            json += format(
                R"(%s{"D_NO":"%d","D_NAME":"%s","D_COMMENT":"It's warm","D_TYPE":"%s","D_HP":"%d","D_ATT":"%d",)"
                R"("D_DEF":"%d","D_HP_WEIGHT":"%d","D_ATT_WEIGHT":"%d","D_DEF_WEIGHT":"%d","D_CAPSULE_TYPE":"%d",)"
                R"("D_CAPSULE_STEP":"2","D_SPECIAL":"%d","D_ADULT_PADDING_X":"-7","D_CAPSULE2_EFFECT_Y2":"9"})",
                json.empty() ? "" : ",", k.no, k.name, k.element, k.base.hp, k.base.att, k.base.def,
                k.weights.hp, k.weights.att, k.weights.def, k.capsuleType, k.special);
        ASSERT_TRUE(Dragon::updateDragonDataSet(Reply::parse("[" + json + "]")));
    }
    Dragon* own(int no, const Stats& stats = {100, 30, 20}, int capsule = 0) {
        EXPECT_TRUE(Dragon::rewardedDragon(no, stats, capsule));
        return Dragon::getMyDragons().front();
    }
};

class SpiritedDragons : public Dragons {
protected:
    void SetUp() override {
        startJava({.versionCode = 401});  // the first one with spirits
        Dragons::SetUp();
    }
};

// --- catalogue ----------------------------------------------------------------------------------------

TEST_F(Dragons, CatalogueTakesWhatItCanRead) {
    learn({{5}, {6, "w"}, {7, "W"}, {8, "?"}});
    for (const char* bad : {"", "[]", "{}", "[1, null, {}, {\"D_NO\":\"x\"}]", "{\"D_NO\":[]}"})
        EXPECT_TRUE(Dragon::updateDragonDataSet(Reply::parse(bad))) << bad;
    ASSERT_TRUE(Dragon::updateDragonDataSet(Reply::parse(R"([{"D_NO":5,"D_NAME":"Ash","D_HP":[]}])")));
    EXPECT_EQ(Dragon::getDragonCount(), 4);
    EXPECT_EQ(Dragon::getDragon(5)->getName(), "Ash") << "the newer row";
    EXPECT_EQ(Dragon::getDragon(5)->getHp(), 0);
    EXPECT_EQ(Dragon::getDragon(6)->getComment(), "It's warm");
    EXPECT_EQ(Dragon::getDragon(6)->getSpecies().padding.adult.x, -7);
    EXPECT_EQ(Dragon::getDragon(6)->getSpecies().capsule2Effects[1].y, 9);
    EXPECT_EQ(Dragon::getDragon(6)->getType(), DragonType::Wind);
    EXPECT_EQ(Dragon::getDragon(7)->getType(), DragonType::Water);
    EXPECT_EQ(Dragon::getDragon(8)->getType(), DragonType::Earth);
    EXPECT_EQ(Dragon::getDragon(9), nullptr);
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_DRAGON_BOOK", 0), 4);
}

TEST_F(Dragons, RandomSpeciesAreThoseThatWereAskedFor) {
    learn({{1}, {2}, {41}, {167}, {155}, {3, "W"}, {4, "w", {}, {}, 1, 9}});
    auto draw = [](auto one) {
        std::set<int> seen;
        for (int i = 0; i < 100; ++i)
            if (Dragon* dragon = one()) seen.insert(dragon->getNo());
        return seen;
    };
    using Numbers = std::set<int>;
    EXPECT_EQ(draw([] { return Dragon::getRandomDragon("F"); }), (Numbers{1, 2}));
    EXPECT_EQ(draw([] { return Dragon::getRandomDragon("F", 2); }), (Numbers{1}));
    EXPECT_EQ(draw([] { return Dragon::getRandomDragon("w"); }), (Numbers{4})) << "not water";
    EXPECT_EQ(draw([] { return Dragon::getRandomDragon(9); }), (Numbers{4}));
    EXPECT_EQ(draw([] { return Dragon::getRandomRaidDragon(41); }), (Numbers{167}));
    EXPECT_EQ(draw([] { return Dragon::getRandomDragon("F", 1, 2); }), Numbers{});
}

TEST_F(Dragons, OtherPlayersDragonsComeFromTheReply) {
    learn({{5}});
    auto reply = Reply::parse(R"({"dragons":[{"no":99},{"no":5,"hp":300,"at":40,"df":30,"lv":22,"g2":61,)"
                              R"("ac":3,"capsule":1,"skin":1},7]})");
    auto dragons = Dragon::getDragons(reply);
    ASSERT_EQ(dragons.size(), 1u);
    EXPECT_EQ(dragons[0]->getHp(), 300);
    EXPECT_EQ(dragons[0]->getGem(1), 61);
    EXPECT_EQ(dragons[0]->getSkin(), 1);
    ASSERT_TRUE(db::script("INSERT INTO TB_ACCESSORIES (ITEM_TAG, ITEM_NO, ITEM_CNT, ITEM_RATE) "
                           "VALUES (3, 57, 1, 0); INSERT INTO TB_ENCHANT_ITEM VALUES (3, 1, 10, 5)"));
    EXPECT_EQ(dragons[0]->getBonusAtt(), 0) << "the player's own piece with that tag";
    EXPECT_TRUE(Dragon::getDragons(Reply::parse("?")).empty());
}

// --- fights -------------------------------------------------------------------------------------------

TEST_F(SpiritedDragons, FightTotalsAddUp) {
    learn({{5}});
    ASSERT_TRUE(Item::updateItemDataSet(
        Reply::parse(R"([{"ITEM_NO":"60","TYPE":"G","D_STATUS":"D_HP","D_RATE":"10"},)"
                     R"({"ITEM_NO":"61","TYPE":"G","D_STATUS":"D_ATT","D_RATE":"5"},)"
                     R"({"ITEM_NO":"62","TYPE":"G","D_STATUS":"D_DEF","D_RATE":"4"},)"
                     R"({"ITEM_NO":"70","TYPE":"A","D_STATUS":"D_CRITICAL","D_RATE":"12"}])")));
    ASSERT_TRUE(db::script("INSERT INTO TB_ACCESSORIES VALUES (1, 70, 1, 1);"
                           "INSERT INTO TB_ENCHANT_ITEM VALUES (1, 3, 10.0, 2)"));
    Dragon* dragon = own(5, {200, 50, 40});
    for (int slot : {0, 1, 2}) dragon->setGem(slot, 60 + slot);
    dragon->setAcc(0, 1);
    dragon->setAcc(1, 8);    // grade
    dragon->setAcc(2, 203);  // for hit points, with 3 uses

    // Gem 10, eye piece 60; 10% of them and its own 200.
    EXPECT_EQ(dragon->getBonusHp(), 97);
    EXPECT_TRUE(dragon->getChangeHp());
    EXPECT_EQ(dragon->getBonusAtt(), 5 + 6);
    EXPECT_EQ(dragon->getBonusDef(), 4 + 6);
    EXPECT_EQ(dragon->getBonusCritical(), 12);
    EXPECT_FALSE(dragon->getChangeCritical());

    // Spirit 7 gives 2 + 4 + 2 * 2 percent and twice 6 + 4 hit points; 8 is off, and 9 is another dragon's.
    ASSERT_TRUE(
        db::script(format("INSERT INTO TB_MYSPIRITS (spirit_keyno, enchance, dragon_tag, is_dragon_tag) "
                          "VALUES (7, 2, %d, 1), (8, 9, %d, 0), (9, 9, %d, 1);"
                          "INSERT INTO TB_SPIRITS_PASSIVE VALUES (7, 3, 6), (7, 6, 5), (7, 6, 1), "
                          "(8, 6, 1), (9, 6, 1)",
                          dragon->getTag(), dragon->getTag(), dragon->getTag() + 1)));
    ASSERT_TRUE(db::exec("test", "UPDATE TB_ENCHANT_ITEM SET CUR_VALUE = 11"));
    EXPECT_EQ(dragon->getBonusHp(), 99) << "as it is stored now";
    // 99 + 20, and 10% of 319.
    EXPECT_EQ(dragon->getBonusHp(true), 150);
    dragon->setHpBuf(10);
    EXPECT_EQ(dragon->getTotalHp(), 350 + 35);
    ASSERT_TRUE(db::exec("test", "UPDATE TB_ENCHANT_ITEM SET CUR_VALUE = 11.5"));
    EXPECT_EQ(dragon->getBonusHp(), 70) << "more than there is";

    // Crazed: half of 61 more attack; a quarter of 50 less defence, which counts twice.
    dragon->updateCrazy(1);
    Dragon* crazed = Dragon::getMyDragonByTag(dragon->getTag());
    for (int slot : {0, 1, 2}) crazed->setGem(slot, 60 + slot);
    crazed->setAcc(1, 8), crazed->setAcc(2, 203);
    EXPECT_EQ(crazed->getTotalAtt(), 50 + 41);
    EXPECT_EQ(crazed->getBonusDef(true), -2);
    EXPECT_EQ(crazed->getTotalDef(), 40 - 2 - 2);
}

TEST_F(Dragons, EyePieces) {
    learn({{5}});
    struct {
        int grade, kindAndUses, capsule;
        bool war;
        int hp, att, dodge, item;
    } cases[] = {
        {6, 10, 0, false, 24, 6, 0, 189},  {9, 110, 0, false, 24, 18, 0, 304},
        {7, 210, 1, false, 48, 6, 0, 196}, {8, 510, 0, false, 24, 6, 6, 204},
        {8, 510, 1, false, 0, 0, 0, 204},  {8, 510, 1, true, 24, 6, 6, 204},
        {6, 210, 2, true, 0, 0, 0, 191},   {5, 210, 0, false, 0, 6, 0, 0},
        {6, 600, 0, false, 0, 0, 0, 0},    {6, 601, 0, false, 0, 0, 0, 0},
    };
    for (auto& [grade, kindAndUses, capsule, war, hp, att, dodge, item] : cases) {
        SCOPED_TRACE(format("grade %d, %d, capsule %d", grade, kindAndUses, capsule));
        WarManager::getInstance()->warStatus = WarManager::getInstance()->warStarted = war;
        Dragon* dragon = Dragon::getDragon(5);
        dragon->setAcc(1, grade), dragon->setAcc(2, kindAndUses), dragon->setCapsule(capsule);
        EXPECT_EQ(dragon->getBonusHp(), hp);
        EXPECT_EQ(dragon->getBonusAtt(), att);
        EXPECT_EQ(dragon->getBonusDodge(), dodge);
        EXPECT_EQ(dragon->getChangeDodge(), dodge > 0);
        EXPECT_EQ(dragon->getChangeHp(), att > 0) << "marked even when it adds nothing";
        EXPECT_EQ(dragon->getMyBufDrinkNum(), item);
    }
    Dragon* dragon = own(5);
    dragon->setAcc(1, 7), dragon->setAcc(2, 203);
    dragon->updateMyEyePieceUsage(0);
    dragon->updateMyEyePieceUsage(4);
    EXPECT_EQ(Dragon::getMyDragonByTag(dragon->getTag())->getAcc(2), 203) << "more than is left";
    dragon->updateMyEyePieceUsage(2);
    EXPECT_EQ(Dragon::getMyDragonByTag(dragon->getTag())->getAcc(2), 201);
}

TEST_F(SpiritedDragons, ListWithTotalsAndBadgesNeedsThreeStatements) {
    learn({{5}, {6, "w"}});
    for (int i = 0; i < 50; ++i) own(5 + i % 2, {100 + i, 30, 20}, i % 3);
    ASSERT_TRUE(db::script("INSERT INTO TB_ACCESSORIES VALUES (1, 70, 1, 1);"
                           "UPDATE TB_MYDRAGONS SET D_ACC1 = 1, D_GEM1 = 60, D_LEVEL = 20 + D_TAG % 10"));
    ASSERT_TRUE(db::script("INSERT INTO TB_MYSPIRITS (spirit_keyno, dragon_tag, is_dragon_tag) "
                           "SELECT D_TAG, D_TAG, 1 FROM TB_MYDRAGONS;"
                           "INSERT INTO TB_SPIRITS_PASSIVE SELECT D_TAG, 4, 1 FROM TB_MYDRAGONS"));
    Dragon::getDragon(5);
    Item::getItemByNo(1);
    statements = 0;
    auto dragons = Dragon::getMyDragons();
    ASSERT_EQ(dragons.size(), 50u);
    for (Dragon* dragon : dragons) {
        EXPECT_EQ(dragon->getTotalAtt(), 36);
        EXPECT_GT(dragon->getTotalHp() + dragon->getTotalDef() + dragon->getTotalCri(), 100);
        EXPECT_TRUE(getClassBadge(*dragon));
    }
    EXPECT_GT(statements, 0);
    EXPECT_LE(statements, 3);
}

// A restored state can hold any, as can what the server tells.
TEST_F(Dragons, SenselessNumbersAreBorne) {
    learn(
        {{.no = 5, .base = {INT32_MAX, INT32_MAX, INT32_MIN}, .weights = {INT32_MAX, INT32_MAX, INT32_MAX}}});
    ASSERT_TRUE(Item::updateItemDataSet(
        Reply::parse(R"([{"ITEM_NO":"60","TYPE":"G","D_STATUS":"D_ATT","D_RATE":"2147483647"}])")));
    own(5);
    for (int value : {INT32_MAX, INT32_MIN}) {
        ASSERT_TRUE(db::exec("test",
                             "UPDATE TB_MYDRAGONS SET D_HP = ?1, D_ATT = ?1, D_DEF = ?1, D_LEVEL = ?1, "
                             "D_ACC1 = 1, D_ACC2 = ?1, D_ACC3 = ?1, D_GEM1 = 60, D_GEM2 = 60, D_CRAZY = 1",
                             value));
        ASSERT_TRUE(db::exec("test", "INSERT OR REPLACE INTO TB_ENCHANT_ITEM VALUES (1, ?, ?, ?)", value,
                             1e300, value));
        ASSERT_TRUE(db::exec("test", "INSERT OR REPLACE INTO TB_ACCESSORIES VALUES (1, 60, 1, ?)", value));
        Dragon* dragon = Dragon::getMyDragons().front();
        dragon->setAttBuf(value);
        dragon->getTotalHp(), dragon->getTotalAtt(), dragon->getTotalDef(), dragon->getTotalCri();
        getClassBadge(*dragon), dragon->getMyBufDrinkNum(),
            getChangeCompensation(*dragon, dragon->getLevel());
        dragonNewHp(*dragon), dragonNewAtt(*dragon), dragonNewDef(*dragon);
        changeLevelAndExp(*dragon, value, 1, true);
        updateDragonWrongDef();
        EXPECT_EQ(Item::getEnchantedType(1), Item::NoAbility);
        EXPECT_EQ(Item::getEnchantment(1), text("accPlus", "", 1e300));
    }
}

// --- growth -------------------------------------------------------------------------------------------

TEST_F(Dragons, LevelsAddWhatTheSpeciesAllows) {
    struct {
        Kind kind;
        int capsule;
        Stats least, most;
    } cases[] = {
        {{10}, 0, {6, 2, 1}, {11, 3, 3}},
        {{.no = 10, .weights = {30, 6, 1}}, 0, {15, 1, 1}, {29, 6, 1}},
        {{92}, 0, {6, 1, 2}, {11, 3, 3}},
        {{97}, 0, {6, 2, 2}, {11, 3, 3}},
        {{.no = 101, .weights = {30, 3, 3}}, 0, {6, 2, 1}, {29, 3, 3}},
        {{.no = 108, .weights = {30, 3, 3}}, 0, {8, 1, 1}, {29, 3, 3}},
        {{.no = 108, .weights = {30, 3, 3}}, 1, {8, 2, 1}, {29, 3, 2}},
        {{10}, 1, {10, 2, 1}, {20, 3, 2}},
        {{.no = 10, .capsuleType = 6}, 2, {6, 1, 3}, {13, 2, 5}},
        {{.no = 10, .weights = {0, 0, 0}, .capsuleType = 0}, 2, {}, {}},
    };
    for (auto& [kind, capsule, least, most] : cases) {
        learn({kind});
        Dragon* dragon = Dragon::getDragon(kind.no);
        dragon->setLevel(1), dragon->setCapsule(capsule);
        Stats low{999, 999, 999}, high;
        for (int i = 0; i < 600; ++i) {
            Stats gain{dragonNewHp(*dragon) - dragon->getHp(), dragonNewAtt(*dragon) - dragon->getAtt(),
                       dragonNewDef(*dragon) - dragon->getDef()};
            low = {std::min(low.hp, gain.hp), std::min(low.att, gain.att), std::min(low.def, gain.def)};
            high = {std::max(high.hp, gain.hp), std::max(high.att, gain.att), std::max(high.def, gain.def)};
        }
        SCOPED_TRACE(format("species %d, capsule %d", kind.no, capsule));
        EXPECT_EQ(low, least);
        EXPECT_EQ(high, most);
    }
}

TEST_F(Dragons, WhoFellBehindCatchesUp) {
    learn({{10}});
    Dragon* dragon = Dragon::getDragon(10);
    dragon->setLevel(20);
    dragon->setHp(100), dragon->setAtt(20), dragon->setDef(20);
    for (int i = 0; i < 50; ++i) {
        EXPECT_EQ(dragonNewHp(*dragon), 111);
        EXPECT_EQ(dragonNewAtt(*dragon), 23);
        EXPECT_EQ(dragonNewDef(*dragon), 23);
    }
}

// From the egg to the second capsule, growing as well as one can.
TEST_F(Dragons, PerfectLife) {
    learn({{10}});
    ASSERT_TRUE(Exp::updateExpDataSet(
        Reply::parse(R"([{"LEVEL":1,"EXP":10},{"LEVEL":2,"EXP":20},{"LEVEL":3,"EXP":40}])")));
    Dragon* dragon = own(10, {79, 24, 17});
    for (auto [gained, level, exp] : {std::array{9, 1, 9}, {10, 2, 0}, {35, 3, 5}, {1000, 4, 930}}) {
        auto progress = changeLevelAndExp(*dragon, gained, 1, false);
        EXPECT_EQ(progress.level, level) << gained;
        EXPECT_EQ(progress.exp, exp) << gained;
    }
    GameManager::getInstance()->goldAndExpMultiplier = 2;
    EXPECT_EQ(changeLevelAndExp(*dragon, 15, 1, true).level, 3);

    Stats grown{79 + 19 * 11, 24 + 19 * 3, 17 + 19 * 3};
    ASSERT_TRUE(dragon->setMyDragonList(grown, 20, 7, 0));
    dragon = Dragon::getMyDragonByTag(dragon->getTag());
    EXPECT_EQ(dragon->getLevel(), 20);
    EXPECT_EQ(getChangeCompensationDouble(*dragon), 7.0);
    dragon->setHp(grown.hp - 20);
    EXPECT_EQ(getChangeCompensationDouble(*dragon), 6.5);
    EXPECT_EQ(getChangeHP(*dragon, 1, 20), 99);
    dragon->setHp(grown.hp - 60);  // 5.5, rounded up
    EXPECT_EQ(getChangeHP(*dragon, 1, 20), 50 + 7 * 6);
    EXPECT_EQ(getChangeATT(*dragon, 1, 20), 5 + 2 * 6);

    Stats first{99 + 39 * 20, 19 + 39 * 3, 19 + 39 * 2};
    ASSERT_TRUE(Dragon::setVisibleDragon(dragon->getTag()) && Dragon::setPrevStats(grown));
    EXPECT_EQ(Dragon::getVisibleDragon()->getAttPrev(), grown.att);
    ASSERT_TRUE(dragon->setMyDragonList(first, 40, 0, 1));
    auto ready = Dragon::getMyDragons(Dragon::Mine::ForSecondCapsule);
    ASSERT_EQ(ready.size(), 1u);
    dragon = ready.front();
    EXPECT_EQ(dragon->getAttPrev(), 0) << "of another life";
    EXPECT_EQ(getChangeCompensationDouble_upgrade(*dragon, 40), 7.0);
    EXPECT_EQ(getChangeHP(*dragon, 2, 40), 432);
    dragon->setHp(first.hp - 40);
    EXPECT_EQ(getChangeHP(*dragon, 2, 40), 432 - 8);
    EXPECT_EQ(getChangeDEF(*dragon, 2, 40), 67 - 4);
}

TEST_F(Dragons, ThirdLevelCountsAnew) {
    learn({{10}});
    Dragon* dragon = Dragon::getDragon(10);
    Item::updateLvDownItemCount(5);
    for (auto [levels, waited] : {std::pair{1, 5}, {2, 5}, {0, 0}, {1, 0}}) {
        (void)dragonNewAtt(*dragon);
        EXPECT_EQ(Item::loadLvUpCnt(), levels);
        EXPECT_EQ(Item::loadLvDownCnt(), waited);
    }
}

TEST_F(Dragons, StartRepairsDefenceThatCannotBe) {
    learn({{10}});
    const int most = 17 + 9 * 3;
    for (auto [stored, repaired] :
         {std::array{most, most}, {most + 1, most}, {most + 9, most}, {most + 10, most + 10}}) {
        Dragon* dragon = own(10);
        ASSERT_TRUE(dragon->setMyDragonList({100, 30, stored}, 10, 0, 0));
        updateDragonWrongDef();
        EXPECT_EQ(Dragon::getMyDragonByTag(dragon->getTag())->getDef(), repaired) << stored;
    }
}

// --- their lives --------------------------------------------------------------------------------------

TEST_F(Dragons, HatchlingsAreHalfAsGoodAtLeast) {
    learn({{10}, {34}, {97}, {.no = 11, .base = {}}});
    struct {
        int no;
        Stats least, most;
    } cases[] = {{10, {59, 19, 12}, {79, 24, 17}},
                 {34, {195, 27, 12}, {209, 29, 14}},
                 {97, {59, 19, 12}, {79, 24, 17}}};
    for (auto& [no, least, most] : cases)
        for (int i = 0; i < 40; ++i) {
            (void)Dragon::setVisibleDragon(0);
            ASSERT_TRUE(Dragon::hatchDragon(no));
            Dragon* dragon = Dragon::getVisibleDragon();
            ASSERT_TRUE(dragon && dragon->getNo() == no);
            EXPECT_TRUE(dragon->getHp() >= least.hp && dragon->getHp() <= most.hp) << dragon->getHp();
            EXPECT_TRUE(dragon->getAtt() >= least.att && dragon->getAtt() <= most.att) << dragon->getAtt();
            EXPECT_TRUE(dragon->getDef() >= least.def && dragon->getDef() <= most.def) << dragon->getDef();
        }
    EXPECT_TRUE(Dragon::hatchDragon(11)) << "a species without values";
    EXPECT_FALSE(Dragon::hatchDragon(999));
    EXPECT_EQ(Dragon::getMyDragons().size(), 121u);
    EXPECT_GT(getDragonBook(2, 34), 0);
}

TEST_F(Dragons, PerfectHatchlingIsAnHonor) {
    learn({{10}});
    ASSERT_TRUE(Honor::updateHonorDataSet());
    std::vector<int> told;
    screenHooks.honorReached = [&](int honor) { told.push_back(honor); };
    Dragon* dragon = own(10);
    ASSERT_TRUE(Dragon::setVisibleDragon(dragon->getTag()));
    ASSERT_TRUE(dragon->setMyDragonList({79, 24, 16}, 1, 0, 0));
    ASSERT_TRUE(dragon->setMyDragonList({79, 24, 17}, 2, 0, 0));
    EXPECT_TRUE(told.empty());
    ASSERT_TRUE(dragon->setMyDragonList({79, 24, 17}, 1, 0, 0));
    EXPECT_EQ(told, std::vector<int>{22});
}

TEST_F(Dragons, SomebodyIsTheMainDragon) {
    learn({{10}});
    EXPECT_EQ(Dragon::getVisibleDragon(), nullptr);
    std::vector<int> tags;
    for (int level : {5, 30, 20, 10}) {
        Dragon* dragon = own(10);
        ASSERT_TRUE(dragon->setMyDragonList({100, 30, 20}, level, 0, 0));
        tags.push_back(dragon->getTag());
    }
    auto main = [] {
        auto all = Dragon::getMyDragons(Dragon::Mine::Main);
        return all.size() == 1 ? all[0]->getTag() : 0;
    };
    Dragon::updateVisible();
    EXPECT_EQ(main(), tags[0]);
    ASSERT_TRUE(updateDragonBreed(tags[1], tags[3], 1000, 1));
    Dragon::changeVisible();
    EXPECT_EQ(main(), tags[2]) << "the best one that isn't breeding";
    EXPECT_EQ(Dragon::getMyDragons(Dragon::Mine::GrownOthers).size(), 1u);
    EXPECT_EQ(Dragon::getMyDragons(Dragon::Mine::Grown).size(), 2u);
    EXPECT_EQ(getDragonBreed()->secondTag, tags[3]);
    EXPECT_TRUE(deleteDragonBreed());
    EXPECT_EQ(getDragonBreed(), nullptr);
    ASSERT_TRUE(Dragon::setVisibleDragon(0));
    EXPECT_EQ(Dragon::getVisibleDragon(), nullptr);
}

TEST_F(Dragons, SpiritOfOneThatWentIsFree) {
    learn({{10}});
    if (db::columns("TB_MYSPIRITS").empty())
        ASSERT_TRUE(db::script("CREATE TABLE TB_MYSPIRITS (dragon_tag integer, is_dragon_tag integer)"));
    int stays = own(10)->getTag(), goes = own(10)->getTag();
    for (int tag : {stays, goes})
        ASSERT_TRUE(
            db::exec("test", "INSERT INTO TB_MYSPIRITS (dragon_tag, is_dragon_tag) VALUES (?, 1)", tag));
    ASSERT_TRUE(Dragon::deleteMyDragon(goes, stays));
    EXPECT_EQ(Dragon::getVisibleDragon()->getTag(), stays);
    EXPECT_EQ(own(10)->getTag(), goes) << "the tag is used again";
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_MYSPIRITS WHERE dragon_tag = ?", 0, goes), 0);
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_MYSPIRITS WHERE is_dragon_tag = 1", 0), 1);
}

TEST_F(Dragons, AccessoryIsWornByOne) {
    learn({{10}});
    ASSERT_TRUE(db::script("INSERT INTO TB_ACCESSORIES VALUES (7, 70, 1, 0), (8, 70, 1, 0)"));
    int tags[4];
    for (int& tag : tags) tag = own(10)->getTag();
    for (int tag : {tags[0], tags[1], tags[3]}) ASSERT_TRUE(Dragon::updateAcc1(tag, 7, 1));
    ASSERT_TRUE(Dragon::updateAcc1(tags[2], 8, 1));
    Dragon::removeMultipleAcc();
    const int worn[] = {0, 0, 8, 7};
    for (int i = 0; i < 4; ++i) EXPECT_EQ(Dragon::getMyDragonByTag(tags[i])->getAcc(0), worn[i]);
    EXPECT_EQ(Dragon::getUsingAccDragon(7)->getTag(), tags[3]);
    EXPECT_EQ(Dragon::getUsingAccDragon(9), nullptr);
}

TEST_F(Dragons, CareIsStored) {
    learn({{10}});
    Dragon* dragon = own(10);
    auto stored = [&] { return Dragon::getMyDragonByTag(dragon->getTag()); };
    for (auto [change, food] : {std::pair{-70, 30}, {-50, -20}, {40, 20}, {90, 100}, {-60, 40}, {100, 100}}) {
        dragon->updateDFood(change);
        EXPECT_EQ(dragon->getFood(), food);
        EXPECT_EQ(stored()->getFood(), food);
    }
    constexpr int64_t in2040 = 2209000000;
    EXPECT_TRUE(Dragon::updateDTrapped(dragon->getTag(), 1, in2040));
    Ref<Dragon> trapped = stored();
    EXPECT_EQ(trapped->getStun() + trapped->getTrapped() + trapped->getCureTime(), in2040 + 2);
    trapped->updateDStun(0);
    EXPECT_EQ(trapped->getStun(), 0);
    EXPECT_EQ(stored()->getStun() + stored()->getCureTime(), 0);
    for (int bosses : {1, 2, 3, 4, 5, 6, 6}) {
        stored()->updateBossCleared();
        EXPECT_EQ(stored()->getBossCleared(), bosses);
    }
    dragon->updateBlackMagic(2, "A1");
    EXPECT_EQ(stored()->getMagic(1) + stored()->getMagic(2), "NA1");
    Dragon::resetBlackMagic();
    EXPECT_EQ(stored()->getMagic(2), "N");
    ASSERT_TRUE(db::script("UPDATE TB_MYDRAGONS SET D_MAGIC1 = ''"));  // as an older app's state leaves it
    EXPECT_EQ(stored()->getMagic(1), "N");
    EXPECT_TRUE(Dragon::saveLevelUpLog("Ember", 3, 4, 5, {1, 2, 3}, {4, 5, 6}, "fight"));
    EXPECT_NE(DBManager::getLevelUpLog()->find(R"("4 - 5","1|2|3","4|5|6")"), std::string::npos)
        << *DBManager::getLevelUpLog();
}

// --- the run under the castle -------------------------------------------------------------------------

TEST_F(Dragons, RunWearsOutACopy) {
    learn({{10}});
    Dragon* dragon = own(10, {100, 30, 20});
    dragon->setAcc(1, 6), dragon->setAcc(2, 10);
    EXPECT_EQ(selectDungeonDragonStat(), nullptr);
    EXPECT_TRUE(checkDungeonDragon(dragon->getTag()));
    EXPECT_TRUE(insertDungeonDragonStat(*dragon));
    EXPECT_FALSE(insertDungeonDragonStat(*own(10))) << "one is there";
    EXPECT_FALSE(checkDungeonDragon(dragon->getTag()));
    Dragon* copy = selectDungeonDragonStat();
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->getHpRemain(), 124);
    copy->setHpRemain(60);
    updateDungeonDragonStat(*copy);
    EXPECT_EQ(selectDungeonDragonStat()->getHpRemain(), 60);
    EXPECT_EQ(Dragon::getMyDragonByTag(dragon->getTag())->getHp(), 100);
}

TEST_F(Dragons, RunBuffsLastSomeFights) {
    using Buf = RunBuf;
    learn({{10}});
    dragonHooks.isUnderCastle = [] { return true; };
    Dragon* dragon = own(10);
    dragon->setAcc(1, 9), dragon->setAcc(2, 110);  // 18 more attack
    for (int i = 0; i < 3; ++i) updateBuf(Buf::Attack);
    EXPECT_EQ(getBufAmount(Buf::Attack), 20);
    EXPECT_EQ(dragon->getBonusAtt(), 21);
    for (int left : {2, 1, 0, 0}) {
        updateUsedBuf();
        EXPECT_EQ(getBufTurn(), left);
        EXPECT_EQ(getBufAmount(Buf::Attack), left ? 20 : 0);
    }
    updateBuf(Buf::Gold);
    EXPECT_EQ(getBufAmount(Buf::Gold), 10);
    EXPECT_EQ(getBufTurn(), 0);
    resetBuf();
    updateBuf(Buf::Gold);
    updateUsedBuf();
    EXPECT_EQ(getBufAmount(Buf::Gold), 10) << "to the run's end";
}

// --- pictures -----------------------------------------------------------------------------------------

TEST_F(Dragons, PicturesFollowSpeciesAndStage) {
    struct {
        int no, level, capsule, look, step;
        const char* effects;
    } cases[] = {
        {110, 15, 0, 129, 3, "dragon/129/effect"},  {5, 9, 0, 5, 2, "dragon/5/effect"},
        {160, 20, 0, 172, 4, "dragon/172/effect"},  {149, 40, 1, 125, 5, "dragon/125/effect"},
        {282, 40, 2, 230, 6, "dragon/230/effect"},  {1205, 1, 0, 1205, 2, "dragon/205/effect"},
        {2205, 1, 0, 2205, 2, "dragon/205/effect"}, {0, 0, 0, 0, 2, ""},
    };
    for (auto& [no, level, capsule, look, step, effects] : cases) {
        SCOPED_TRACE(no);
        Dragon* dragon = Dragon::create();
        dragon->setNo(no), dragon->setLevel(level), dragon->setCapsule(capsule);
        EXPECT_EQ(getSpriteNo(*dragon), look);
        EXPECT_EQ(getSpriteStep(*dragon), step);
        EXPECT_EQ(getEffectUrl(*dragon), effects);
        if (look < 1000) EXPECT_EQ(getThumbnailSprite(*dragon) != nullptr, no != 0);
    }
    learn({{5}});
    Dragon* dragon = Dragon::getDragon(5);
    EXPECT_EQ(getSpritePadding(*dragon), Point()) << "an egg";
    dragon->setLevel(20);
    EXPECT_EQ(getSpritePadding(*dragon), (Point{-7, 0}));
    EffectObject* effect = spriteAttAction('a', 2005, nullptr, 2);
    EXPECT_EQ(effect->y2, 9);
    EXPECT_EQ(effect->distances[2], 130);
    EXPECT_EQ(spriteAttAction('a', 999, nullptr, 1)->x1, 0) << "an unknown species";
}

TEST_F(Dragons, BadgesTellHowWellItHasGrown) {
    learn({{5}});
    struct {
        int hp;
        const char *text, *frame;
    } cases[] = {{99, "7.0", "common/class_s1"}, {79, "7.0", "common/class_s1"},
                 {75, "6.9", "common/class_s2"}, {59, "6.5", "common/class_s2"},
                 {55, "6.4", "common/class_s3"}, {-21, "4.5", "common/class_s3"},
                 {-25, "4.4", "common/class_s4"}};
    for (auto& [hp, text, frame] : cases) {
        Dragon* dragon = Dragon::getDragon(5);
        dragon->setLevel(1);
        dragon->setHp(hp), dragon->setAtt(24), dragon->setDef(17);
        Sprite* badge = getClassBadge(*dragon);
        ASSERT_TRUE(badge);
        EXPECT_EQ(dynamic_cast<PictureLabel&>(*badge->children().at(0)).getText(), text);
        EXPECT_EQ(badge->getFrame().rect, Sprite::frame(frame)->getFrame().rect) << text;
    }
    Dragon* dragon = Dragon::getDragon(5);
    EXPECT_EQ(getMybufDrinkSpr(*dragon), nullptr);
    dragon->setAcc(1, 8), dragon->setAcc(2, 203);
    EXPECT_TRUE(getMybufDrinkSpr(*dragon));
    dragon->setCapsule(1);
    EXPECT_EQ(getMybufDrinkSpr(*dragon), nullptr) << "too strong for it";
}

TEST_F(Dragons, FigureAttacksAndWaitsAgain) {
    learn({{5}});
    Scene* scene = Scene::create();
    Director::get().replace(scene);
    for (bool skin : {false, true}) {
        Dragon* dragon = Dragon::getDragon(5);
        dragon->setLevel(20), dragon->setSkin(skin);
        DragonSpine* figure = scene->add(getDragonSpine(*dragon));
        ASSERT_TRUE(figure);
        EXPECT_EQ(figure->playing(0), skin ? "acc" : "wait");
        figure->animateAttack();
        advance(0.6);
        figure->animateAttack();
        advance(0.6);
        EXPECT_EQ(figure->playing(0), skin ? "acc_att" : "att") << "the second one";
        advance(0.6);
        EXPECT_EQ(figure->playing(0), skin ? "acc" : "wait");
    }
}

}  // namespace
