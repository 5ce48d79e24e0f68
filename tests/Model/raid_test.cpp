#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Raid.h"

#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/support/game.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

class Raids : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(1, "Mina"));
    }
};

TEST_F(Raids, ListDecidesWhatIsRemembered) {
    for (int raid : {1, 3, 4, 5}) UserStatus::updateRaid(raid, 10, 20);
    Raid::setRaidList(Reply::parse(R"([{"raidNo":3,"monster_no":79,"time":60},{"raidNo":5}])"));
    EXPECT_EQ(Raid::getRaidList().at(0)->getMonsterNo(), 79);
    for (int raid : {1, 4}) EXPECT_EQ(UserStatus::getRaidPoint(raid), 0);
    for (int raid : {3, 5}) EXPECT_EQ(UserStatus::getRaidPoint(raid), 10);

    GameManager::getInstance()->raidChance = 10;
    EXPECT_FALSE(Raid::getRaidStart(10));
    EXPECT_TRUE(Raid::getRaidStart(9));
    Raid::setRaidList(Reply::parse(R"([{"raidNo":3},{"raidNo":5},{"raidNo":6}])"));
    EXPECT_FALSE(Raid::getRaidStart(0)) << "three are enough";
    Raid::setRaidList(Reply());
    EXPECT_EQ(UserStatus::getRaidPoint(3), 0);
}

TEST_F(Raids, BonusesAreGrantedAtOnce) {
    ASSERT_TRUE(Item::updateItemDataSet(Reply::parse(
        R"([{"ITEM_NO":91,"TYPE":"ETC"},{"ITEM_NO":40,"TYPE":"ETC"},{"ITEM_NO":16,"TYPE":"ETC"}])")));
    constexpr int count = 300;
    bool raisedHonor = false;
    auto bonuses = Raid::getRaidBonusItem(79, count, false, raisedHonor);
    EXPECT_EQ(bonuses.size(), size_t{count});
    int gold = 0, items = 0;
    for (auto& bonus : bonuses) (bonus.kind == Reward::Gold ? gold : items) += bonus.amount;
    EXPECT_EQ(UserStatus::getMoney(), gold);
    EXPECT_EQ(Item::getItemInfo(91) + Item::getItemInfo(40) + Item::getItemInfo(16), items);
    EXPECT_GT(items, 5);
}

TEST_F(Raids, StrangeMonsterLeavesNoEgg) {
    bool raisedHonor = false;
    for (auto& bonus : Raid::getRaidBonusItem(1, 100, false, raisedHonor)) {
        EXPECT_NE(bonus.kind, Reward::Egg);
        EXPECT_NE(bonus.kind, Reward::Item) << "the catalogue is empty: it could not be granted";
    }
}

TEST_F(Raids, EggCountsTwiceForTheHonor) {
    ASSERT_TRUE(Dragon::updateDragonDataSet(Reply::parse(R"([{"D_NO":312},{"D_NO":313}])")));
    ASSERT_TRUE(Honor::updateHonorDataSet());
    ASSERT_TRUE(db::exec("test", "UPDATE TB_HONOR SET HONOR_CNT = HONOR_GOAL1 - 2 WHERE HONOR_NO = 21"));
    bool raisedHonor = false;
    auto bonuses = Raid::getRaidBonusItem(164, 1, true, raisedHonor);
    ASSERT_EQ(bonuses.size(), 1u);
    EXPECT_EQ(bonuses[0].kind, Reward::Egg);
    EXPECT_TRUE(raisedHonor);
    EXPECT_EQ(Item::getMyItemEggCnt(bonuses[0].no), 1);
}

TEST(RaidTimes, AreShort) {
    struct {
        int seconds;
        const char *shown, *whole;
    } cases[] = {{3599, "59'59''", "0'59'59''"},
                 {3600, "60'00''", "1'00'00''"},
                 {3660, "1'1'00''", "1'01'00''"},
                 {-5, "0'00''", "0'00'00''"}};
    for (auto& [seconds, shown, whole] : cases) {
        EXPECT_EQ(Raid::getTimeFormatStr(seconds), shown);
        EXPECT_EQ(Util::hoursLeft(seconds), whole);
    }
}

TEST_F(Raids, AreRewardedOnce) {
    constexpr int raid = 7, anything = 79, most = 10;
    bool raisedHonor = false;
    ASSERT_TRUE(Item::updateItemDataSet(Reply::parse(
        R"([{"ITEM_NO":91,"TYPE":"ETC"},{"ITEM_NO":40,"TYPE":"ETC"},{"ITEM_NO":16,"TYPE":"ETC"}])")));
    auto rewards = Raid::reward(raid, anything, 1000000, false, raisedHonor);
    ASSERT_TRUE(rewards);
    EXPECT_EQ(rewards->size(), size_t{most});
    int gold = UserStatus::getMoney();
    EXPECT_FALSE(Raid::reward(raid, anything, 1, false, raisedHonor));
    EXPECT_EQ(UserStatus::getMoney(), gold);
    EXPECT_TRUE(Raid::reward(raid + 1, anything, 1, false, raisedHonor));
}

}  // namespace
