#include "Classes/Common/Hub/HubMap.h"
#include "Classes/Common/Screens.h"
#include "Classes/Dungeon/DungeonUnderCastleManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/FieldType.h"
#include "server/server.h"
#include "tests/support/game.h"

namespace {

class DungeonTest : public GameTest {
protected:
    void SetUp() override {
        start({.versionCode = 512, .drawing = false});
        becomeExperienced();
        ASSERT_TRUE(player::setDiamonds(0));
    }

    void ownDragon(int level, int bosses) {
        ASSERT_TRUE(db::exec("test", "DELETE FROM TB_MYDRAGONS"));
        ASSERT_TRUE(Dragon::rewardedDragon(3, {100, 30, 20}, 0));
        ASSERT_TRUE(db::exec("test", "UPDATE TB_MYDRAGONS SET D_LEVEL = ?, D_VISIBLE = 1", level));
        for (int i = 0; i < bosses; ++i) Dragon::getVisibleDragon()->updateBossCleared();
    }

    Layer* hub() { return static_cast<Layer*>(Director::get().running()->firstChild()); }
    void enter(const char* map) {
        Director::get().replace(Screens::create(map));
        settle();
    }
    void tapSpot(int tag) {
        hub()->child(HubMap::MapTag)->child(HubMap::SpotsTag)->child<MenuItem>(tag)->fire();
        settle();
    }
    bool isFighting() { return hub()->getTag() == Hub::Fight; }
};

TEST_F(DungeonTest, PlacesOpenToStrongDragons) {
    struct Case {
        const char* map;
        int level, bosses, spot;
        const char* expected;
    };
    constexpr auto dungeons = "Dungeonmap", sea = "UnderDungeonmapScene";
    for (auto [map, level, bosses, spot, expected] : {Case{dungeons, 33, 0, 1, "It opens at level 34"},
                                                      {dungeons, 34, 5, 1, "bosses of the earlier"},
                                                      {dungeons, 34, 6, 1, "asked for silence"},
                                                      {dungeons, 28, 6, 2, "on down the stairs"},
                                                      {sea, 31, 0, 2, "It opens at level 32"},
                                                      {sea, 33, 0, 3, "It opens at level 34"}}) {
        SCOPED_TRACE(testing::Message() << map << " " << level << " " << spot);
        ownDragon(level, bosses);
        enter(map);
        tapSpot(spot);
        see(expected);
    }
}

TEST_F(DungeonTest, FightsTakeEnergyAndThePortalAStoneOrADiamond) {
    constexpr int stone = 159;
    ownDragon(40, 6);
    ASSERT_TRUE(player::have(stone, -Item::getItemInfo(stone)));
    auto tryPortal = [this] {
        enter("Dungeonmap");
        tapSpot(4);
        tap("Explore");
        settle();
    };
    int energy = UserStatus::getHealth();
    tryPortal();
    see("The portal is closed");
    tap("OK");
    settle();
    see("enough diamonds");
    EXPECT_EQ(UserStatus::getHealth(), energy);

    ASSERT_TRUE(UserStatus::updateCash(3));
    tryPortal();
    tap("OK");
    settle();
    EXPECT_TRUE(isFighting());
    EXPECT_EQ(UserStatus::getCash(), 2);
    EXPECT_EQ(UserStatus::getHealth(), energy - 1);

    UserStatus::updatePortalOpen(0);
    ASSERT_TRUE(player::have(stone));
    tryPortal();
    EXPECT_TRUE(isFighting());
    EXPECT_EQ(Item::getItemInfo(stone), 0);
    EXPECT_EQ(UserStatus::getCash(), 2);
}

TEST_F(DungeonTest, StoriesGoOnInTheirDungeons) {
    for (auto [chapter, spot] : {std::pair{16, 2}, {18, 4}}) {
        ownDragon(40, 6);
        ASSERT_TRUE(player::tell("zureziz", chapter));
        enter("Dungeonmap");
        tapSpot(spot);
        advance(2);
        EXPECT_TRUE(isFighting()) << chapter;
    }
}

// What comes of a fight below the castle is shown on the way on.
class CellarTest : public DungeonTest {
protected:
    void SetUp() override {
        DungeonTest::SetUp();
        ownDragon(40, 6);
        ASSERT_TRUE(Dragon::rewardedDragon(5, {100, 30, 20}, 0));
        enter(cellar);
    }
    void fight(bool won, DungeonUnderCastleManager::Room::Kind room) {
        run->rooms[run->getRoom()].kind = room;
        Ref<Dragon> dragon = selectDungeonDragonStat();
        dragon->setHpRemain(won ? 50 : 0);
        run->leaveRoom(*dragon, won);
        enter(cellar);
    }

    static constexpr auto cellar = "DungeonProgressScene", fightButton = "dungeon/under_dungeon/bt_fight";
    DungeonUnderCastleManager* run = DungeonUnderCastleManager::getInstance();
};

TEST_F(CellarTest, ALostFightIsContinuedOnceThenTheRunIsOver) {
    using Room = DungeonUnderCastleManager::Room;
    ASSERT_TRUE(UserStatus::updateCash(5));
    see(fightButton);
    fight(false, Room::Plain);
    see("For one diamond it gets up again");
    back();
    settle();
    see("For one diamond it gets up again");
    tap("OK");
    settle();
    EXPECT_EQ(UserStatus::getCash(), 4);
    see(fightButton);
    fight(true, Room::Plain);
    server::reply("dungeon_rank.php", {.cut = true, .once = true});
    fight(false, Room::Plain);
    see("You get 50 ranking points");
    EXPECT_EQ(server::requests("dungeon_rank.php").back()["stage"], "2");
    tap("OK");
    settle();
    EXPECT_FALSE(isSeen(fightButton));
    see("The run is over");
    tap("common/exit_1");
    settle();
    see("language/name_dungeon3");
    EXPECT_EQ(server::requests("dungeon_rank.php").size(), 2u) << "the ranking hears of it later";
}

TEST_F(CellarTest, AHurtDragonIsSparedTheStorysFight) {
    ASSERT_TRUE(player::tell("zureziz", 16));
    enter("Dungeonmap");
    Dragon::getVisibleDragon()->updateDStun(1);
    tapSpot(2);
    advance(2);
    EXPECT_FALSE(isFighting());
    tap("Explore");
    advance(2);
    see(fightButton);
}

// Who ends the app before the taps that show it has it all the same.
TEST_F(CellarTest, WhatWaitsInARoomIsThePlayersWithTheVictory) {
    constexpr int key = 93;
    run->rooms[0].reward = key;
    ASSERT_TRUE(db::exec("test", "UPDATE TB_DUNGEON_DRAGON SET D_ATT = 2000"));
    tap(fightButton);
    settle();
    auto held = [] { return Item::getItemInfo(key); };
    ASSERT_EQ(held(), 0);
    for (int i = 0; i < 300 && run->stage == 0; ++i) {
        if (isFighting()) tap({400, 240});
        advance(0.2);
    }
    ASSERT_EQ(run->stage, 1);
    EXPECT_EQ(held(), 1);
    listen(fightButton);
    EXPECT_EQ(held(), 1);
}

TEST_F(CellarTest, ShowsAnEggPieceThatIsFoundOnTheWayIn) {
    constexpr int everySixth = 6;
    run->stage = everySixth;
    ASSERT_TRUE(run->save());
    for (int i = 0; i < 300 && !isSeen("a piece of a temple egg"); ++i) enter(cellar);
    see("a piece of a temple egg");
}

TEST_F(CellarTest, ABeatenBossLeavesTheTimingGame) {
    fight(true, DungeonUnderCastleManager::Room::Boss);
    advance(2);
    EXPECT_FALSE(isSeen(fightButton));
    back();  // as good as the button
    advance(2);
    for (int i = 0; i < 6 && !isSeen(fightButton); ++i) {
        back();
        advance(3);
    }
    see(fightButton);
}

}  // namespace
