#include "Classes/Manager/Database.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Fight/FieldRewards.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/Adventure/player.h"
#include "tests/support/full_table.h"

#include <gmock/gmock.h>

namespace {

using enum FieldType;

class Rewards : public Adventurer {
protected:
    void SetUp() override {
        Adventurer::SetUp();
        screenHooks.tell = [](const ScreenHooks::Message& message) { ADD_FAILURE() << message.text; };
    }
    static Exploration way(FieldType field, int monster = 0) {
        Exploration way{.type = field, .dragon = Dragon::getVisibleDragon()};
        if (monster) way.monster = Monster::createWithMonsterNo(monster);
        return way;
    }
    // Of what came into a bag last.
    static int lastNo(const char* kind) {
        return db::value("test", "SELECT ITEM_NO FROM TB_USE_LOG2 WHERE ITEM_TYPE = ? ORDER BY rowid DESC", 0,
                         kind);
    }
    static void setDragon(int level, int exp) {
        ASSERT_TRUE(db::exec("test", "UPDATE TB_MYDRAGONS SET D_LEVEL = ?, D_EXP = ?", level, exp));
    }
};

TEST_F(Rewards, EggsAndCardsAreOfTheFieldsElement) {
    const std::pair<FieldType, std::string_view> fields[] = {
        {Forest, "E"}, {Beach, "W"}, {FireMountain, "F"}, {SnowMountain, "w"}, {Rainbow, "L"}, {Altar, "D"}};
    for (auto& [field, element] : fields)
        for (int i = 0; i < 10; ++i) {
            ASSERT_TRUE(FieldRewards::findEgg(way(field))) << element;
            EXPECT_EQ(Dragon::getDragon(lastNo("EGG"))->getTypeStr(), element);
            ASSERT_TRUE(FieldRewards::findCard(way(field))) << element;
            EXPECT_EQ(Dragon::getDragon(Card::getCard(lastNo("CARD"))->dragon)->getTypeStr(), element);
        }
    EXPECT_FALSE(FieldRewards::findEgg(way(UnderDungeon)));
}

TEST_F(Rewards, WhatIsFoundIsInTheBag) {
    for (FieldType field : {Forest, Beach, FireMountain, SnowMountain, CloudCastle, Rainbow, Altar, Tomb,
                            Tree, StarReef, SeaVolcano, StoneReef})
        for (int monster : {0, 3}) {
            int before = db::value("test", "SELECT count(*) FROM TB_USE_LOG2", 0);
            for (int i = 0; i < 20; ++i) EXPECT_TRUE(FieldRewards::findItem(way(field, monster)));
            EXPECT_GE(db::value("test", "SELECT count(*) FROM TB_USE_LOG2", 0), before + 14)
                << "but for pieces";
        }
}

TEST_F(Rewards, ATreasureIsFoundOnceAndAMonsterExchangesWhatTheStoryNeeds) {
    constexpr int treasure = 92, part = 149, betterPart = 150;
    ASSERT_TRUE(Item::updateUserItemByNo(treasure, 1, "test") && Item::updateUserItemByNo(part, 1, "test"));
    for (int i = 0; i < 150; ++i) EXPECT_TRUE(FieldRewards::findItem(way(Tree, 58)));
    EXPECT_EQ(Item::getMyEtcItem(treasure)->getCount(), 1);
    EXPECT_TRUE(FieldRewards::findItem(way(Forest, 42)));
    EXPECT_FALSE(Item::getMyEtcItem(part));
    EXPECT_EQ(Item::getMyEtcItem(betterPart)->getCount(), 1);
}

// What the bag doesn't take has not been found, and nothing is given for it.
TEST_F(Rewards, WhatCannotBeStoredIsNotFound) {
    constexpr int part = 149, betterPart = 150;
    ASSERT_TRUE(Item::updateUserItemByNo(part, 1, "test"));
    {
        FullTable log("TB_USE_LOG2 WHEN NEW.ITEM_NO = 149");
        EXPECT_FALSE(FieldRewards::findItem(way(Forest, 42))) << "an exchange";
        EXPECT_TRUE(Item::getMyEtcItem(part));
        EXPECT_FALSE(Item::getMyEtcItem(betterPart));
    }
    FullTable log("TB_USE_LOG2");
    EXPECT_FALSE(FieldRewards::findNewYearItem());
}

// Fights are where no window of the guild is open.
TEST_F(Rewards, AGuildsBlessingWorks) {
    ASSERT_TRUE(Guild::setBufData(Reply::parse(R"([{"bNo":1,"bLv":100}])")));
    Guild::deleteInstance();
    Exploration fight = way(Forest, 1);
    int gold = UserStatus::getMoney();
    (void)FieldRewards::updateDragonExp(fight, 0, 0);
    EXPECT_GT(UserStatus::getMoney() - gold, fight.monster->getDropGold());
}

TEST_F(Rewards, ExperienceLeadsToTheNextLevelUntilTheLast) {
    using namespace FieldRewards;
    Exploration fight = way(Forest, 1);
    fight.monster->setLevel(5);
    int exp = 5 * fight.monster->getMonsterExp(), needed = Exp::getLevelExp(3),
        drop = fight.monster->getDropGold();

    setDragon(3, needed - exp - 1);
    int gold = UserStatus::getMoney();
    fight.dragon = Dragon::getVisibleDragon();
    Gain gain = updateDragonExp(fight, 0, 0);
    EXPECT_FALSE(gain.isLevelUp());
    EXPECT_EQ(Dragon::getVisibleDragon()->getDragonExp(), needed - 1);
    int won = UserStatus::getMoney() - gold;
    EXPECT_TRUE(won >= drop / 2 && won < drop) << won;
    EXPECT_EQ(Dragon::getVisibleDragon()->getFood(), 88);

    gain = updateDragonExp(fight, 2, 1);
    EXPECT_EQ(gain.level, 4);
    EXPECT_EQ(gain.exp, 3 * exp - 1) << "with what its missions add";
    EXPECT_GE(UserStatus::getMoney() - gold - won, drop / 2 * 2);

    // The app has ended before the window of the new level came.
    fight.dragon = Dragon::getVisibleDragon();
    EXPECT_EQ(fight.dragon->getLevel(), 3);
    gain = updateDragonExp(fight, 0, 0);
    EXPECT_EQ(gain.level, 5);
    EXPECT_EQ(gain.exp, 4 * exp - 1 - Exp::getLevelExp(4));

    setDragon(40, 500);
    fight.dragon = Dragon::getVisibleDragon();
    gain = updateDragonExp(fight, 0, 0);
    EXPECT_FALSE(gain.isLevelUp());
    EXPECT_EQ(Dragon::getVisibleDragon()->getDragonExp(), 0);
}

}  // namespace
