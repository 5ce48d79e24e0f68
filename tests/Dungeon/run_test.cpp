#include "Classes/Dungeon/DungeonMiniGameLayer.h"
#include "Classes/Dungeon/DungeonUnderCastleManager.h"
#include "Classes/Dungeon/RoomDraw.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/support/sample_world.h"

#include <algorithm>

namespace {

using Manager = DungeonUnderCastleManager;
using Room = Manager::Room;

class CastleRunTest : public SampleWorld {
protected:
    void SetUp() override {
        SampleWorld::SetUp();
        for (int no : {3, 5}) ASSERT_TRUE(Dragon::rewardedDragon(no, {100, 30, 20}, 0));
        main = Dragon::getMyDragons().front()->getTag();
        ASSERT_TRUE(Dragon::setVisibleDragon(main));
        run->load();
        ASSERT_TRUE(run->begin());
    }
    int mainTag() { return Dragon::getVisibleDragon()->getTag(); }
    void fight(bool won) {
        Ref<Dragon> dragon = selectDungeonDragonStat();
        dragon->setHpRemain(won ? 40 : 0);
        run->leaveRoom(*dragon, won);
        run->load();  // as after the app's end
    }
    int life() { return selectDungeonDragonStat()->getHpRemain(); }

    Manager* run = Manager::getInstance();
    int main = 0;
};

TEST_F(CastleRunTest, GoesOnWhereItWas) {
    EXPECT_NE(mainTag(), main);
    for (int stage = 0; stage < 4; ++stage) {
        run->rooms = {{{Room::Plain, 1}, {Room::Plain, 278}, {Room::Boss, 34}, {Room::Plain, 1101}}};
        EXPECT_EQ(run->getRoom(), static_cast<size_t>(stage));
        fight(true);
        EXPECT_EQ(run->stage, stage + 1);
        EXPECT_EQ(life(), 40);
    }
    EXPECT_EQ(run->rooms[3].kind, Room::NotDrawn) << "nobody clears a floor twice";
}

TEST_F(CastleRunTest, ContinuesOnceForADiamondAndEndsWithARecord) {
    for (int i = 0; i < 5; ++i) fight(true);
    fight(false);
    EXPECT_TRUE(run->isLost);
    EXPECT_EQ(run->stage, 5);
    EXPECT_FALSE(run->goOn()) << "without a diamond";
    EXPECT_TRUE(run->isLost);

    ASSERT_TRUE(UserStatus::updateCash(2));
    ASSERT_TRUE(run->goOn());
    run->load();
    EXPECT_TRUE(run->isContinued && !run->isLost);
    EXPECT_EQ(UserStatus::getCash(), 1);
    EXPECT_GE(life(), 100);
    EXPECT_NE(mainTag(), main);

    int points = UserStatus::getPoint();
    Item::updateMyDungeonList(2, roomdraw::ticket);
    auto result = run->finish();
    ASSERT_TRUE(result);
    EXPECT_TRUE(result->isRecord);
    EXPECT_EQ(result->level, 6);
    EXPECT_EQ(result->points, 559);
    EXPECT_EQ(UserStatus::getPoint(), points + 559);
    EXPECT_EQ(mainTag(), main);
    EXPECT_EQ(getDungeonDragonTag(), 0);
    EXPECT_EQ(Item::getMyDungeonItemCnt(roomdraw::ticket), 0);
    run->load();
    EXPECT_EQ(run->stage, 0);
    EXPECT_EQ(run->bestLevel, 5);
    EXPECT_FALSE(run->isContinued);
}

TEST_F(CastleRunTest, PotionsHealUpToTheWhole) {
    Item::updateMyDungeonList(2, roomdraw::potion);
    run->drinkPotion();
    EXPECT_EQ(Item::getMyDungeonItemCnt(roomdraw::potion), 2) << "not needed";
    fight(true);
    run->drinkPotion();
    EXPECT_EQ(life(), 50);
    Manager::heal(90);
    EXPECT_EQ(life(), 100);
}

TEST(RoomDraw, EggsAreRarerTheFinerTheyAre) {
    struct Case {
        int level;
        std::array<int, 5> weights;
    };
    for (auto [level, weights] :
         {Case{8, {32, 12, 5, 2, 0}}, {24, {26, 12, 7, 5, 3}}, {96, {1, 12, 16, 18, 19}}})
        for (int kind = 1; kind <= 5; ++kind)
            EXPECT_EQ(roomdraw::eggWeight(kind, level), weights[static_cast<size_t>(kind - 1)])
                << level << " " << kind;
}

TEST(RoomDraw, FloorsKeepTheirRules) {
    for (int i = 0; i < 500; ++i) {
        int stage = i % 25 * 4, held = i % 7;
        auto floor = roomdraw::draw(stage, held);
        EXPECT_TRUE(stage || std::ranges::none_of(floor, [](Room room) { return room.kind == Room::Boss; }));
        EXPECT_TRUE(std::ranges::none_of(floor, [](Room room) { return room.reward < 1; }));
        for (size_t room = 0; room < 3; ++room) EXPECT_LT(floor[room].reward, 1000);
        EXPECT_LE(std::ranges::count(floor, roomdraw::potion, &Room::reward), std::max(0, 5 - held));
        if (stage == 92) EXPECT_GT(floor[3].reward, 1000);
    }
}

TEST(TimingGame, QuartersOfAZoneAreGreat) {
    using Game = DungeonMiniGameLayer;
    for (auto [arrow, result] : {std::pair{99.0f, Game::Miss},
                                 {100.0f, Game::Great},
                                 {120.0f, Game::Great},
                                 {121.0f, Game::Perfect},
                                 {160.0f, Game::Great},
                                 {180.0f, Game::Great},
                                 {181.0f, Game::Miss}})
        EXPECT_EQ(Game::judge(arrow, 100, 80), result) << arrow;
}

}  // namespace
