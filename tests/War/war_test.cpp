// What a player has in the war of the realms, and what is paid for it.
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"
#include "Classes/Model/World/WarRecord.h"
#include "Classes/War/WarItems.h"
#include "desktop/player.h"
#include "tests/support/sample_world.h"

#include <algorithm>

namespace {

class WarTest : public SampleWorld {
protected:
    WarManager* war = WarManager::getInstance();
    static WarMission mission(int index) {
        auto all = WarMissionManager::getAllMission();
        return all.at(static_cast<size_t>(index));
    }
};

TEST_F(WarTest, JoiningCostsWhatTheServerAsks) {
    war->initVars(Reply::parse(R"({"war_no":7,"created":1})"));
    war->warCost = 40;
    ASSERT_TRUE(player::setDiamonds(39));
    EXPECT_FALSE(war->join(WarManager::Dark));
    EXPECT_FALSE(war->warStatus || WarManager::getMyWarStatus(7));
    ASSERT_TRUE(player::setDiamonds(41));
    EXPECT_TRUE(war->join(WarManager::Dark));
    EXPECT_EQ(UserStatus::getCash(), 1);
    EXPECT_TRUE(war->warStatus && WarManager::getMyWarStatus(7));
}

TEST_F(WarTest, OnlyWithAnEndTimeItEnds) {
    war->initVars(Reply::parse(R"({"war_no":7,"start_time":1000,"server_time":2000})"));
    EXPECT_FALSE(war->isOver());
    war->initVars(Reply::parse(R"({"end_time":2060})"));
    EXPECT_FALSE(war->isOver());
    war->setServerTime(2060);
    EXPECT_TRUE(war->isOver());
}

TEST_F(WarTest, TooManyPointsAtOnceCountAsNone) {
    for (auto [change, left] : {std::pair{300, 300}, {301, 300}, {-50, 250}}) {
        WarManager::updateWarPoint(change);
        EXPECT_EQ(WarManager::getWarPoint(), left) << change;
    }
}

TEST_F(WarTest, AFlagBlessesItsField) {
    const struct {
        int flag, field;
        bool source, money;
    } cases[] = {{0, 3, false, false}, {3, 3, true, false}, {9, 3, false, true}, {9, 4, false, false}};
    war->warSide = WarManager::Dark;
    for (auto [flag, field, source, money] : cases) {
        war->dark.bufFlag = flag;
        WarManager::Buf buf = war->determineBuf(field);
        EXPECT_EQ(buf.source, source) << flag;
        EXPECT_EQ(buf.money, money) << flag;
    }
}

TEST_F(WarTest, ASignInBringsBackWhatTheStateLacksAndNothingElse) {
    ASSERT_TRUE(player::own(3, 30) && player::have(256, 2) && player::have(91, 5) && player::setDiamonds(10));
    ASSERT_TRUE(WarManager::updateMyWarStatus(7, true) && WarManager::updateWarMoney(120));
    int dragon = Dragon::getVisibleDragon()->getTag();
    war->setServerTime(1000);
    WarManager::hurtDragon(dragon, true, 600);
    WarMissionManager::updateMissionCountAtIdx(WarMissionManager::Traps, 4);
    std::string record = WarRecord::write(), escaped;
    for (char c : record) escaped += c == '"' ? "\\\"" : std::string(1, c);
    Reply reply = Reply::parse(R"({"war_data":{"war_no":7,"war_point":50,"war_data":")" + escaped + "\"}}");

    // Since then the player has bought and used things.
    ASSERT_TRUE(player::setDiamonds(3) && player::have(91, 1) && player::have(256, -1));
    Dragon::updateDTrapped(dragon, 0, 0);
    ASSERT_TRUE(WarManager::restore(reply));
    EXPECT_EQ(UserStatus::getCash(), 3);
    EXPECT_EQ(Item::getItemInfo(91), 6);
    EXPECT_EQ(WarManager::getWarMoney(), 120);
    EXPECT_EQ(Item::getUserItem(ItemType::War).front()->getCount(), 2);
    EXPECT_EQ(mission(WarMissionManager::Traps).current, 4);
    EXPECT_TRUE(Dragon::getVisibleDragon()->getTrapped());

    // Another player's war goods are not for who has joined none.
    ASSERT_TRUE(WarManager::deleteWarTable() && WarManager::restore(reply));
    EXPECT_EQ(WarManager::getWarMoney(), 0);
    EXPECT_TRUE(Item::getUserItem(ItemType::War).empty());
}

TEST_F(WarTest, AMissionPaysOnceButDrinksAgainAndAgain) {
    for (int index : {WarMissionManager::Bombs, WarMissionManager::Drinks}) {
        WarMission before = mission(index);
        WarMissionManager::updateMissionCountAtIdx(index, before.total - 1);
        EXPECT_FALSE(WarMissionManager::receiveReward(index));
        WarMissionManager::updateMissionCountAtIdx(index, 6);
        EXPECT_EQ(mission(index).current, before.total);
        int money = WarManager::getWarMoney();
        EXPECT_TRUE(WarMissionManager::receiveReward(index));
        EXPECT_FALSE(WarMissionManager::receiveReward(index));
        EXPECT_EQ(WarManager::getWarMoney(), money + before.itemCnt);
        EXPECT_EQ(mission(index).clear, index != WarMissionManager::Drinks);
    }
    EXPECT_EQ(mission(WarMissionManager::Drinks).current, 0);
}

TEST_F(WarTest, ACureCostsMoreTheLongerItWouldTake) {
    ASSERT_TRUE(player::own(3, 30) && player::setDiamonds(8));
    int tag = Dragon::getVisibleDragon()->getTag();
    war->setServerTime(1000);
    for (auto [minutes, price] : {std::pair{9, 1}, {10, 2}, {59, 6}, {65, 7}}) {
        WarManager::hurtDragon(tag, false, minutes * 60);
        EXPECT_EQ(war->priceOfCure(*Dragon::getVisibleDragon()), price) << minutes;
    }
    EXPECT_FALSE(WarManager::cureDragon(tag, 9));
    EXPECT_TRUE(WarManager::cureDragon(tag, 7));
    EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), 0);
    war->setServerTime(-1e20);  // garbled
    WarManager::healDragons();
    war->setServerTime(1000);
    WarManager::hurtDragon(tag, true, 60);
    WarManager::healDragons();
    EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), 1);
    war->setServerTime(1060);
    WarManager::healDragons();
    EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), 0);
    Dragon::getVisibleDragon()->updateDStun(1);  // in a fight before the war
    WarManager::healDragons();
    EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), 0);
}

TEST_F(WarTest, GoodsKnowWhereTheyBelong) {
    enum Map { Own, Enemy };
    const struct {
        int item;
        Map map;
        int ranking;
        std::string refusal;
    } cases[] = {{250, Enemy, 0, ""},
                 {250, Own, 1, "rankOneUseOnly"},
                 {251, Enemy, 9, ""},
                 {251, Enemy, 10, "rankOneTenUseOnly"},
                 {251, Own, 0, "cantUseMySide"},
                 {252, Enemy, 0, "cantUseEnemySide"},
                 {253, Enemy, 50, ""},
                 {256, Enemy, 0, "cantUseEnemySide"},
                 {256, Own, 0, ""},
                 {91, Own, 50, ""}};
    war->warSide = WarManager::Dark;
    for (auto& [item, map, ranking, refusal] : cases) {
        war->ranking = ranking;
        const char* said = WarItems::refusal(*Item::getItemByNo(item), map == Own);
        EXPECT_EQ(said ? said : "", refusal) << item << " " << map;
    }
    std::ranges::fill(war->bombs, 256);
    EXPECT_STREQ(WarItems::refusal(*Item::getItemByNo(258), true), "itemCannotSetup");
}

TEST_F(WarTest, WhatIsSetUpLeavesTheBagAndCounts) {
    ASSERT_TRUE(player::have(256, 1));
    Ref<Item> bomb = Item::getItemByNo(256);
    EXPECT_TRUE(WarItems::spend(*bomb));
    EXPECT_FALSE(WarItems::spend(*bomb));
    EXPECT_TRUE(Item::getUserItem(ItemType::War).empty());
    EXPECT_EQ(WarManager::getWarPoint(), 10);
}

}  // namespace
