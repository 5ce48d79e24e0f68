#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Fight/FightHooks.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Spirit/Growing.h"
#include "engine/base/text.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

static std::vector<int> keys(const Spirit::List& spirits) {
    std::vector<int> all;
    for (const Spirit& spirit : spirits) all.push_back(spirit.keyNo);
    return all;
}

class Spirits : public RulesTest {
protected:
    void SetUp() override {
        startJava({.versionCode = 401});
        ASSERT_TRUE(DBManager::getInstance());
        std::string species, levels;
        for (int no : {1, 2, 3})
            species += format(R"(%s{"S_NO":"%d","S_NAME":"Spark","S_DEGREE":"%d","S_DAMAGE":"25",)"
                              R"("S_ADD_ENCHAN_DMG":"5","S_ADD_LEVEL_DMG":"2","S_ELENO":"%d"})",
                              no > 1 ? "," : "", no, no, no % 2);
        for (int level = 1; level <= 10; ++level)
            levels += format(R"(%s{"idx":%d,"degree":2,"lv":%d,"exp":%d})", level > 1 ? "," : "", level,
                             level, level > 1 ? 100 : 0);
        ASSERT_TRUE(Spirit::updateSpiritDataSet(Reply::parse("[" + species + "]")));
        ASSERT_TRUE(Spirit::updateExpDataSet(Reply::parse("[" + levels + "]")));
        ASSERT_TRUE(Item::updateItemDataSet(Reply::parse(R"([{"ITEM_NO":"401","TYPE":"ETC"}])")));
    }
    static Spirit own(int no, int level = 1, int exp = 0) {
        Spirit spirit = Spirit::getSpiritForBookAtNo(no).value();
        spirit.level = level, spirit.exp = exp;
        EXPECT_TRUE(Spirit::addSpirit(spirit));
        return spirit;
    }
};

TEST_F(Spirits, KeysAreNeverUsedAgainBelowTheHighest) {
    for (int key : {0, 1, 2, 3}) EXPECT_EQ(own(1).keyNo, key);
    ASSERT_TRUE(Spirit::deleteSpiritAtNo(1));
    EXPECT_EQ(own(2).keyNo, 4);
    EXPECT_THAT(keys(Spirit::getSpiritArr()), ElementsAre(0, 2, 3, 4));
    EXPECT_THAT(keys(Spirit::getSpiritArr(true)), ElementsAre(4, 0, 2, 3));
    EXPECT_THAT(keys(Spirit::getSpiritArrAtElementNo(1)), ElementsAre(0, 2, 3));
    EXPECT_THAT(keys(Spirit::getSpiritArrOrderBy(Spirit::Order::Element, false)), ElementsAre(0, 2, 3, 4));
}

TEST_F(Spirits, GrowUpToTheLastLevelOfTheirDegree) {
    struct {
        int level, exp, gain, levelAfter, expAfter;
        float percent;
    } const cases[] = {{1, 0, 99, 1, 99, 99},      {1, 0, 100, 2, 100, 0},       {1, 50, 275, 4, 325, 25},
                       {9, 895, 20, 10, 900, 100}, {10, 900, 500, 10, 900, 100}, {3, 200, 0, 3, 200, 0}};
    for (auto [level, exp, gain, levelAfter, expAfter, percent] : cases) {
        Spirit spirit = own(2, level, exp);
        EXPECT_EQ(Spirit::updateSpiritLevelAtExp(spirit, gain), levelAfter) << level << " " << exp;
        Spirit stored = Spirit::getSpiritAtKeyNo(spirit.keyNo).value();
        EXPECT_EQ(stored.level, levelAfter);
        EXPECT_EQ(stored.exp, expAfter);
        EXPECT_EQ(stored.damage, 25 + 2 * (levelAfter - 1) + 5);
        EXPECT_FLOAT_EQ(stored.getProgress().percent, percent);
        EXPECT_EQ(stored.getProgress().needed, 100);
    }
}

TEST_F(Spirits, StayWithTheirFirstDragon) {
    for (int i = 0; i < 3; ++i) own(1);
    ASSERT_TRUE(Spirit::equip(0, 7));
    ASSERT_TRUE(Spirit::equip(1, 7));
    EXPECT_EQ(Spirit::getSpiritAtTaggedDragon(7).value().keyNo, 1);
    EXPECT_THAT(keys(Spirit::getSpiritArrFor(7)), ElementsAre(0, 1, 2));
    EXPECT_THAT(keys(Spirit::getSpiritArrFor(8)), ElementsAre(2));
    ASSERT_TRUE(Spirit::equip(0, 7));
    EXPECT_EQ(Spirit::getSpiritAtTaggedDragon(7).value().keyNo, 0) << "the first key is one like others";
}

TEST_F(Spirits, LearnWhatTheirDragonFights) {
    own(2, 1, 0);
    ASSERT_TRUE(Spirit::equip(0, 7));
    EXPECT_EQ(fightHooks.spiritLearns(8, 50).name, "");
    auto learned = fightHooks.spiritLearns(7, 50);
    EXPECT_EQ(learned.name, "Spark");
    EXPECT_FALSE(learned.showUp);
    EXPECT_TRUE(fightHooks.spiritLearns(7, 50).showUp) << "a new level";
}

TEST_F(Spirits, GrowByOthersThatAreUsedUp) {
    struct {
        int degree, level, points, materials;  // of degree 1, each not enhanced yet
        int levelAfter, pointsAfter, needed;
    } const cases[] = {{1, 1, 0, 1, 1, 10, 11}, {1, 1, 0, 2, 2, 8, 12},  {1, 1, 2, 1, 2, 0, 12},
                       {1, 3, 0, 4, 5, 14, 14}, {2, 1, 3, 3, 1, 33, 33}, {2, 4, 2, 4, 5, 42, 42},
                       {1, 4, 3, 1, 4, 13, 14}};
    for (auto [degree, level, points, count, levelAfter, pointsAfter, needed] : cases) {
        Spirit target = own(degree);
        target.enhance = level, target.enhanceVal = points;
        ASSERT_TRUE(Spirit::updateSpirit(target));
        Spirit::List materials;
        for (int i = 0; i < count; ++i) materials.push_back(own(1));
        growing::Enhancement result = growing::preview(target, materials);
        EXPECT_EQ(result.level, levelAfter) << degree << " " << level << " " << points;
        EXPECT_EQ(result.points, pointsAfter);
        EXPECT_EQ(result.needed, needed);

        EXPECT_FALSE(growing::enhance(target.keyNo, materials)) << "nothing is used up without coins";
        EXPECT_EQ(Spirit::getSpiritArr().size(), materials.size() + 1);
        ASSERT_TRUE(Item::updateUserItemByNo(skyStory::coin, 50 * count, "test"));
        ASSERT_TRUE(growing::enhance(target.keyNo, materials));
        EXPECT_EQ(Item::getItemInfo(skyStory::coin), 0);
        ASSERT_THAT(keys(Spirit::getSpiritArr()), ElementsAre(target.keyNo));
        EXPECT_EQ(Spirit::getSpiritArr().front().enhance, levelAfter);
        ASSERT_TRUE(Spirit::deleteSpiritAtNo(target.keyNo));
    }
}

// On another device its settings are gone, and only the spirits tell how far the player has come.
TEST_F(Spirits, TheStoryTeachesWhatCanBeDone) {
    while (ScenarioManager::getSkyCastleScenarioStatus() < skyStory::summons)
        ASSERT_TRUE(ScenarioManager::updateSkyCastleScenarioStatus());
    EXPECT_TRUE(skyStory::awaitsSummon());
    Spirit first = own(1);
    EXPECT_TRUE(skyStory::goesOnInHall());

    ASSERT_TRUE(ScenarioManager::updateSkyCastleScenarioStatus());
    EXPECT_TRUE(skyStory::goesOnInHall()) << "there is nothing to use up";
    Spirit second = own(1);
    EXPECT_TRUE(skyStory::awaitsEnhancement());
    EXPECT_TRUE(skyStory::isOpen(skyStory::Spirits));
    ASSERT_TRUE(growing::enhance(first.keyNo, {second})) << "the first time costs nothing";
    EXPECT_TRUE(skyStory::goesOnInHall());
}

TEST_F(Spirits, OnlyGrownOnesOfAKindEvolve) {
    struct {
        int degree, level, enhance;
        const char* reason;
    } const cases[] = {{1, 5, 5, nullptr},
                       {1, 5, 4, "spirit_evol_error_enhan"},
                       {1, 4, 4, "spirit_evol_error_both"},
                       {2, 9, 5, "spirit_evol_error_level"},
                       {4, 20, 5, "spirit_evol_error_full_degree"}};
    for (auto [degree, level, enhance, reason] : cases) {
        Spirit spirit;
        spirit.degree = degree, spirit.level = level, spirit.enhance = enhance;
        EXPECT_STREQ(growing::whyNot(spirit), reason);
    }
    Spirit first = own(1), second = own(1), result = Spirit::getSpiritForBookAtNo(2).value();
    ASSERT_TRUE(growing::evolve(first.keyNo, second.keyNo, result));
    EXPECT_THAT(keys(Spirit::getSpiritArr()), ElementsAre(2));
}

class Palace : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }
};

TEST_F(Palace, CalledSpiritIsPaidAndComesAlong) {
    ASSERT_TRUE(player::have(401, 500));
    Screens::open("SkySpiritPalaceScene");
    tap("Summon");
    for (const char* nobody : {R"({"result":0})", R"({"result":1})"}) {
        server::reply("spirit/spirit_pull.php", nobody);
        tap("skypalace/pull_normal");
        see("OK");
        tap("OK");
        EXPECT_EQ(Item::getItemInfo(401), 500);
    }
    server::reply("spirit/spirit_pull.php",
                  R"({"result":1,"spirit":{"s_no":5,"degree":1,"element":1,"lv":1,"en_count":1,)"
                  R"("dragon_tag":-1,"pasive_info":[[4,1]]}})");
    tap("skypalace/pull_normal");
    see("Welcome!");
    tap("Welcome!");
    EXPECT_EQ(Item::getItemInfo(401), 0);
    ASSERT_EQ(Spirit::getSpiritArr().size(), 1u);

    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    int attack = dragon->getBonusAtt(true);
    Screens::openWindow({"SpiritListLayer", dragon->getTag()});
    tap("Spark");
    tap("Take along");
    see("for good");
    tap("OK");
    gone("Which spirit comes along?");
    EXPECT_EQ(dragon->getBonusAtt(true), attack + 8);

    tap("Summon");
    tap("skypalace/pull_normal");
    see("enough spirit coins");
}

TEST_F(Palace, WhoseAnswerWasLostComesAtTheCastle) {
    ASSERT_TRUE(player::have(401, 500));
    Screens::open("SkySpiritPalaceScene");
    tap("Summon");
    server::reply("spirit/spirit_pull.php", {.lost = true, .once = true});
    tap("skypalace/pull_normal");
    see(text("paidLater"));
    EXPECT_TRUE(Spirit::getSpiritArr().empty());
    Screens::open("SkyCastleScene");
    see(text("arrivedLate"));
    ASSERT_EQ(Spirit::getSpiritArr().size(), 1u);
    see(Spirit::getSpiritArr().front().name);
}

TEST_F(Palace, TheStorysFirstOneHasATwin) {
    ASSERT_TRUE(player::tell("sky", 20));
    ASSERT_TRUE(player::have(401, 500));
    Screens::open("SkySpiritPalaceScene");
    advance(1);
    tap("Summon");
    tap("skypalace/pull_normal");
    see("Welcome!");
    EXPECT_THAT(keys(Spirit::getSpiritArr()), ElementsAre(0, 1));
    tap("Welcome!");
    gone("Summon");  // the story goes on in the hall
    gone("Welcome!");
}

}  // namespace
