/*
 * Covers the sky castle from two sides. The first tests play its windows and scenes with prepared
 * server replies, and the SkyChapters tests ask the story's rules directly, without screens. The
 * story's state is a chapter, a parameter within it and some counters in the settings; begin()
 * brings the first two to where a case needs them.
 */
#include "Classes/Common/Screens.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "engine/files/settings.h"
#include "server/server.h"
#include "tests/support/game.h"

namespace {

class SkyCastle : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }
};

TEST_F(SkyCastle, TicketsAreGivenToOthers) {
    // The reply's r selects the message. An r without words of its own, such as 9, must still give
    // a window that can be closed with OK.
    struct {
        const char *reply, *words;
    } const cases[] = {{R"({"r":1,"cnt":1})", "is on its way"}, {R"({"r":-1})", "your own code"},
                       {R"({"r":-2})", "Nobody has this code"}, {R"({"r":-3})", "already got"},
                       {R"({"r":-4})", "all the tickets"},      {R"({"r":9})", "OK"}};
    for (auto [reply, words] : cases) {
        server::reply("sky/give_ticket.php", reply);
        Screens::openWindow("GiveTicketPopup");
        tap("Give");
        see(words);
        tap("OK");
        gone("OK");
        gone("Give away a sky ticket");
    }
}

TEST_F(SkyCastle, HectorTakesATicketIfThereIsOne) {
    // The second round starts with no ticket. The talk is the same, and the count must stay at 0
    // instead of going below it.
    for (int tickets : {1, 0}) {
        // Sets the story back within its chapter, so that Hector asks again in the second round.
        ASSERT_TRUE(ScenarioManager::updateScenarioParameter(0));
        ASSERT_TRUE(player::have(415, tickets));
        Screens::open("Worldmap");
        advance(2);
        Screens::openWindow("EnterSkyCastlePopup");
        see("Hector wants");
        tap("OK");
        see("Thank you");
        EXPECT_EQ(Item::getItemInfo(415), 0);
        Screens::open("SkyCastleScene");
        tap("language/name_sky6");
        // The tower can be tapped on the map, but this early in the story it only answers with a
        // message.
        see("led you here yet");
        tap("OK");
    }
}

// It is told once, and maybe to somebody who stands before the tower already.
TEST_F(SkyCastle, TheTowersNewBeginningCountsAlsoOnTheWayThere) {
    constexpr int ghostWater = 408;
    ASSERT_TRUE(player::have(ghostWater, 3) && Item::getMyTowerItem(ghostWater));
    server::reply("tower/checkMonsterStat.php", R"({"flag":1})");
    Screens::open("SkyCastleScene", {});
    // Opened without waiting in between, so the reply may arrive when the first scene is gone; the
    // tower's items must be cleared all the same.
    Screens::open("SkySpiritPalaceScene", {});
    EXPECT_TRUE(waitFor([] { return !Item::getMyTowerItem(ghostWater); }));
}

class SkyChapters : public RulesTest {
protected:
    void SetUp() override {
        startJava({.versionCode = 401});
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(1, "Mina"));
    }
    // Steps forward one chapter at a time and never back: a chapter lower than the present one
    // leaves the status as it is. Cases in a loop must therefore be in rising order. The parameter
    // is set in either case.
    static void begin(int chapter, int parameter = 0) {
        while (ScenarioManager::getSkyCastleScenarioStatus() < chapter)
            ASSERT_TRUE(ScenarioManager::updateSkyCastleScenarioStatus());
        ASSERT_TRUE(ScenarioManager::updateScenarioParameter(parameter));
    }
};

TEST_F(SkyChapters, OpenOnePlaceAfterTheOther) {
    using namespace skyStory;
    struct {
        int chapter;
        skyStory::Place opens;
    } const cases[] = {{2, Mine}, {7, Ruins}, {12, Plain}, {20, Spirits}, {22, Tower}, {24, Beast}};
    for (auto [chapter, place] : cases) {
        // The chapter just before shows that the place opens exactly at its chapter and not
        // earlier.
        begin(chapter - 1);
        EXPECT_FALSE(isOpen(place)) << chapter;
        begin(chapter);
        EXPECT_TRUE(isOpen(place)) << chapter;
    }
}

TEST_F(SkyChapters, GoOnWhereTheyWereLeft) {
    using namespace skyStory;
    for (int parameter : {0, 1, 2}) {
        begin(1, parameter);
        EXPECT_TRUE(goesOnInHall()) << "the first chapter, left at " << parameter;
    }
    begin(8);
    // The chapter goes on only from 15 upwards, so 14 is the last value that still has to wait.
    settings::set("adventure_old", 14);
    EXPECT_FALSE(goesOnAt(Ruins));
    settings::set("adventure_old", 15);
    EXPECT_TRUE(goesOnAt(Ruins));
    // Left in the middle, this part is not resumed there: the parameter falls from 2 back to 0.
    begin(16, 2);
    EXPECT_TRUE(goesOnAtOnce()) << "from the begin of that part";
    EXPECT_EQ(ScenarioManager::getScenarioParameter(), 0);
    begin(20);
    EXPECT_EQ(mark().value().place, Spirits);
    // This changes the goal within chapter 20: the mark moves from Spirits to Palace, and Spirits
    // closes again.
    summoned();
    EXPECT_EQ(mark().value().place, Palace);
    EXPECT_FALSE(isOpen(Spirits));
    EXPECT_TRUE(goesOnAt(Palace));
}

TEST_F(SkyChapters, CountWhatTheyWaitFor) {
    struct {
        int chapter, monster;
        const char* key;
        int most;
    } const cases[] = {{5, 124, "field1B", 1}, {9, 126, "queen_bee", 3}, {13, 133, "ninja", 3}};
    for (auto [chapter, monster, key, most] : cases) {
        begin(chapter - 1);
        // A victory before the chapter has come must not count in advance.
        skyStory::beat(monster);
        EXPECT_EQ(settings::get(key, 0), 0);
        begin(chapter, 1);
        // Four victories are one more than the highest limit, so each counter has to stop at its
        // own.
        for (int i = 0; i < 4; ++i) skyStory::beat(monster);
        EXPECT_EQ(settings::get(key, 0), most);
    }
}

TEST_F(SkyChapters, AVictoryOverTheBeastServesTheStoryFirst) {
    using skyStory::AfterBeast;
    // Up to chapter 26 the story decides what follows, and there a full gauge leads to the castle.
    // From 27 on the chest comes, whether the gauge is full or not.
    struct {
        int chapter;
        bool isFull;
        AfterBeast then;
    } const cases[] = {{25, false, AfterBeast::Again},
                       {26, true, AfterBeast::Castle},
                       {26, false, AfterBeast::Again},
                       {27, true, AfterBeast::Chest},
                       {28, false, AfterBeast::Chest}};
    for (auto [chapter, isFull, then] : cases) {
        begin(chapter);
        EXPECT_EQ(skyStory::beatBeast(isFull), then) << chapter;
    }
    EXPECT_EQ(settings::get("gauge_full", 0), 1);
}

}  // namespace
