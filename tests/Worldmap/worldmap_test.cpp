#include "Classes/Manager/Market.h"
#include "Classes/Worldmap/Worldmap.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Fields.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/LoginManager.h"
#include "engine/draw/sprite.h"
#include "engine/files/settings.h"
#include "engine/ui/menu.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

// A player with an account, who has the sample world's catalogue.
class WorldmapTest : public GameTest {
protected:
    void SetUp() override {
        start({.versionCode = 512, .drawing = false});
        signIn();
        settings::set("accountLinked", 1);
    }

    void ownDragon(int level, int bosses = 0) {
        UserStatus::setUserGotFirstEgg();
        TutorialManager::updateBasicTutorialNum(TutorialManager::finished);
        ASSERT_TRUE(Dragon::rewardedDragon(3, {100, 30, 20}, 0));
        ASSERT_TRUE(db::exec("test", "UPDATE TB_MYDRAGONS SET D_LEVEL = ?, D_VISIBLE = 1", level));
        for (int i = 0; i < bosses; ++i) Dragon::getVisibleDragon()->updateBossCleared();
    }

    Worldmap* enter(int half = 0, int arrival = 0) {
        Scene* scene = Worldmap::createScene(half, arrival);
        Director::get().replace(scene);
        settle();
        return static_cast<Worldmap*>(scene->firstChild());
    }
    Node* mapOf(Worldmap* hub) { return hub->child(Worldmap::MapTag); }
    MenuItem* spot(Worldmap* hub, int tag) {
        return mapOf(hub)->child(Worldmap::SpotsTag)->child<MenuItem>(tag);
    }
};

TEST_F(WorldmapTest, WelcomesNewPlayersOnceWithAnEgg) {
    enter();
    see("Welcome, Mina!");
    tap("OK");
    auto eggs = Item::getUserItem(ItemType::Egg);
    ASSERT_EQ(eggs.size(), 1u);
    EXPECT_THAT(eggs[0]->getNo(), testing::AnyOf(3, 5, 11, 15));
    see(Dragon::getDragon(eggs[0]->getNo())->getName());
    tap("OK");
    gone("OK");
    enter();
    EXPECT_FALSE(isSeen("Welcome"));
    EXPECT_EQ(Item::getUserItem(ItemType::Egg).size(), 1u);
}

TEST_F(WorldmapTest, NewsWaitsForItsWindow) {
    ownDragon(1);
    for (int days : {2, 5}) {
        settings::set("sleep", days);
        GameManager::getInstance()->villageGreeted = false;
        enter();
        bool isThere = Screens::createWindow({"SleepUserEventPopup", days});
        EXPECT_EQ(settings::get("sleep", 0), isThere || days > 4 ? -1 : days);
    }
}

TEST_F(WorldmapTest, FieldsOpenToStrongDragonsThatBeatTheBossesBefore) {
    struct Case {
        int level, bosses;
        FieldType field;
        const char* expected;
    };
    for (auto [level, bosses, field, expected] : {Case{1, 0, FieldType::Forest, "Forest Lv. 1"},
                                                  {4, 1, FieldType::Beach, "It opens at level 5"},
                                                  {5, 0, FieldType::Beach, "bosses of the earlier"},
                                                  {5, 1, FieldType::Beach, "Beach Lv. 5"},
                                                  {30, 4, FieldType::Rainbow, "bosses of the earlier"},
                                                  {25, 5, FieldType::Rainbow, "Rainbow field Lv. 25"}}) {
        SCOPED_TRACE(testing::Message() << level << " " << bosses << " " << static_cast<int>(field));
        ASSERT_TRUE(db::exec("test", "DELETE FROM TB_MYDRAGONS"));
        ownDragon(level, bosses);
        Worldmap* hub = enter(1);
        spot(hub, static_cast<int>(field))->fire();
        settle();
        see(expected);
    }
}

TEST_F(WorldmapTest, WhatStandsAtAFieldsSignLeadsThere) {
    ownDragon(6);
    constexpr Point mark{517, 89}, boss{628, 128}, knives{582, 40}, roofs{43, 365};
    Worldmap* hub = enter(1);
    for (Point at : {mark, boss, knives}) {
        tap(at);
        see("Forest Lv. 1");
        tap("Cancel");
        settle();
    }
    tap(roofs);
    settle();
    EXPECT_EQ(mapOf(hub)->getPosition().x, 0);
}

TEST_F(WorldmapTest, ClosedGatesSayWhatOpensThem) {
    ownDragon(1);
    enter();
    for (auto [gate, words] : {std::pair{Point{55, 160}, "boss of the rainbow field"},
                               {Point{598, 60}, "as the story goes on"},
                               {Point{340, 420}, "an invitation"}}) {
        tap(gate);
        see(words);
        tap("OK");
        settle();
    }
}

TEST_F(WorldmapTest, SwipesShowTheOtherHalf) {
    ownDragon(1);
    Worldmap* hub = enter();
    auto left = [&] { return mapOf(hub)->getPosition().x; };
    drag({500, 170}, {400, 170});
    settle();
    EXPECT_EQ(left(), 0) << "as far as a tap may stray";
    drag({450, 110}, {300, 110});  // from a hot spot
    advance(0.1);
    drag({300, 230}, {500, 230}, 0.05);  // while it moves
    settle();
    EXPECT_EQ(left(), -800);
    EXPECT_TRUE(hub->getLabels()->isVisible());
    drag({300, 230}, {500, 230});
    settle();
    EXPECT_EQ(left(), 0);
}

TEST_F(WorldmapTest, JourneysLeadToTheOtherMapBehindACover) {
    ownDragon(1);
    Ref<Worldmap> hub = enter();
    travel(hub, Journey::FromSea);
    advance(0.5);
    tap(Point{195, 200});  // the shops
    EXPECT_FALSE(mapOf(hub)->child(Worldmap::ShopsTag));
    noticeText("Thank you!");
    settle();
    tap("OK");
    settle();
    Scene* scene = Director::get().running();
    EXPECT_NE(scene->firstChild(), hub.get());
    EXPECT_TRUE(dynamic_cast<Worldmap*>(scene->firstChild()));
    EXPECT_EQ(scene->children().size(), 1u) << "the cover is gone";
}

// The map that is left runs on for a second, and the save that went before is answered then.
TEST_F(WorldmapTest, WhoCannotGoOnReadsItAlsoOnAJourney) {
    const struct {
        const char *reply, *says, *closes;
    } cases[] = {{R"({"r":-1,"saveDate":"5 May"})", "saved on 5 May", "logout"},
                 {R"({"r":-2,"msg":"See you on Friday."})", "See you on Friday.", "ok"}};
    for (auto& [reply, says, closes] : cases) {
        SCOPED_TRACE(reply);
        signIn();
        Worldmap* map = enter();
        server::reply("upload_data_v4.php", reply);
        LoginManager::save({}, inBackground);
        travel(map, Journey::ToSea);
        advance(4);
        see(says);
        tap(text(closes));
        advance(2);
        EXPECT_EQ(GameManager::getInstance()->getUserNo(), 0);
        see("intro/intro_text");
    }
}

TEST_F(WorldmapTest, SmallEditionsHaveNoCardMarketYet) {
    ownDragon(1);
    Market::set("TAIWAN");
    spot(enter(), 1)->fire();
    tap("worldmap/bt_card");
    see(text("toBeUpdated"));
}

TEST_F(WorldmapTest, IsAlive) {
    ownDragon(1);
    enter();
    for (const char* moving : {"worldmap/w_wh1_village_fountain02", "worldmap/w_wh1_village_flag05",
                               "worldmap/w_wh1_village_fortune03", "worldmap/w_wh1_village_shark04"})
        see(moving);
}

void setStory(int zureziz, int zezad = -1) {
    ASSERT_TRUE(player::tell("zureziz", zureziz) && player::tell("zezad", zezad));
}

TEST_F(WorldmapTest, AStorysMarkLeadsToThePlaceBesideIt) {
    ownDragon(1);
    setStory(2);
    enter();
    tap(Point{540, 255});
    settle();
    EXPECT_EQ(Director::get().running()->firstChild()->getTag(), Hub::Fortune);
}

TEST_F(WorldmapTest, MarksWhereTheStoryGoesOn) {
    ownDragon(1);
    struct Case {
        int zureziz, zezad;
        std::vector<Point> marks;
    };
    const Case cases[] = {
        {1, -1, {}},
        {2, -1, {{540, 255}}},
        {10, -1, {{540, 255}}},
        {6, -1, {{1253, 382}}},
        {17, -1, {{140, 190}}},
        {19, -1, {{540, 255}}},
        {0, -1, {{1333, 89}, {1075, 135}, {1427, 294}, {884, 231}, {1253, 382}, {1016, 403}}},
        {20, -1, {{1253, 382}}},
        {22, 3, {{1333, 89}}},
        {22, 4, {}},
        {22, 6, {{525, 83}}},
        {22, 12, {{190, 220}}},
    };
    auto marksAt = [this](int zureziz, int zezad) {
        setStory(zureziz, zezad);
        Worldmap* hub = enter();
        std::vector<Point> marks;
        for (auto& child : hub->getLabels()->children())
            if (auto sprite = dynamic_cast<Sprite*>(child.get());
                sprite && sprite->getFrame().rect == sheets::find("worldmap/mission")->rect)
                marks.push_back(child->getPosition());
        return marks;
    };
    for (const Case& one : cases)
        EXPECT_EQ(marksAt(one.zureziz, one.zezad), one.marks) << one.zureziz << " " << one.zezad;

    // The last task: the first dragon of the book evolves, grows and goes to the dungeons.
    ASSERT_TRUE(player::own(1, 34, 1));
    EXPECT_EQ(marksAt(20, -1), std::vector<Point>{});
    ASSERT_TRUE(player::own(1, 35, 1));
    EXPECT_EQ(marksAt(20, -1), (std::vector<Point>{{140, 190}}));
}

TEST_F(WorldmapTest, MeetsOneThingAtATime) {
    ownDragon(1);
    ASSERT_TRUE(Quest::updateBossMission());
    settings::set("EXPLORE_AMOUNT", 51);
    setStory(22);

    enter(1, FromFight | BossBeaten | DungeonsOpened);
    see("is beaten!");
    tap("OK");
    see("bridge");
    tap("OK");
    settle();
    EXPECT_FALSE(isSeen("OK"));

    enter();
    see("merchant");
    EXPECT_EQ(settings::get("EXPLORE_AMOUNT", -1), 0);
    enter();
    EXPECT_FALSE(isSeen("merchant"));

    settings::set("versionCode", 512);
    settings::set("loginCount", 5);
    enter();
    see("Do you like");
    tap("Cancel");
    enter();
    EXPECT_FALSE(isSeen("Do you like"));
}

TEST_F(WorldmapTest, AStoryWaitsUntilTheWelcomeBackIsRead) {
    ownDragon(1);
    setStory(1);
    settings::set("sleep", 2);
    GameManager::getInstance()->villageGreeted = false;
    enter();
    see("worldmap/backuser_text");
    EXPECT_FALSE(isSeen("Everything hums"));
    tap("OK");
    see("Everything hums");
}

// Their tutorial has never begun, and is over all the same.
TEST_F(WorldmapTest, AHurtDragonOfAnOldAccountIsCaredForAfterTheFight) {
    ownDragon(1);
    setStory(22, 12);
    ASSERT_TRUE(TutorialManager::getBasicTutorialBegin());
    enter();  // each new day cures all dragons
    Dragon::getVisibleDragon()->updateDStun(1);
    enter(1, FromFight);
    see("is hurt");
}

TEST_F(WorldmapTest, AsksWhoHasNoAccountToLinkOne) {
    ownDragon(1);
    settings::set("accountLinked", 0);
    server::reply("account/check_linked.php", R"({"result":0})");
    enter();
    see("link your game to an account");
    server::reply("account/check_linked.php", R"({"result":1})");
    enter();
    EXPECT_TRUE(waitFor([] { return settings::get("accountLinked", 0) == 1; }));
    EXPECT_FALSE(isSeen("OK"));
}

// The answer comes while the next screen fades in.
TEST_F(WorldmapTest, WhoHasGoneOnMeanwhileCanLinkAnAccountAllTheSame) {
    ownDragon(1);
    settings::set("accountLinked", 0);
    server::reply("account/check_linked.php", {.body = R"({"result":0})", .delay = 0.5});
    Director::get().replace(Worldmap::createScene(0, 0));
    advance(0.3);
    Screens::open("Shop", fade(0.5));
    settle();
    see("link your game to an account");
    tap("OK");
    see("intro/bt_exit");
    tap("intro/bt_exit");
    gone("intro/bt_exit");
}

TEST_F(WorldmapTest, CountsDownToTheWar) {
    ownDragon(20);
    WarManager* war = WarManager::getInstance();
    war->warCreated = true;
    enter();
    see("war/icon_war_start");
    war->initVars(Reply::parse(R"({"start_time":1400000005})"));
    war->setServerTime(1400000000);
    advance(7);
    EXPECT_FALSE(isSeen("war/icon_war_start")) << "too late to join";
    ASSERT_TRUE(db::exec("test", "INSERT INTO TB_WAR_STATUS (WAR_NO, IN_WAR) VALUES (7, 1)"));
    war->initVars(Reply::parse(R"({"war_no":7, "war_status":1, "start_time":1400000070})"));
    server::reply("war/send_serverTime.php", R"({"serverTime":1400000000})");
    enter();
    EXPECT_FALSE(isSeen("war/icon_war_start"));
    see("language/time_war_wait");
    for (int seconds = 0; seconds < 80 && !war->warStarted; ++seconds) advance(1);
    EXPECT_TRUE(war->warStarted);
    see("00:00:00");
}

}  // namespace
