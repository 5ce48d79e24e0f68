#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Deals.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/FirstGifts.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/events.h"
#include "tests/support/sample_world.h"

namespace {

class Deals : public SampleWorld {
protected:
    void SetUp() override {
        SampleWorld::SetUp();
        ASSERT_TRUE(Dragon::rewardedDragon(3, {100, 30, 20}, 0));
        ASSERT_TRUE(db::exec("test", "UPDATE TB_MYDRAGONS SET D_VISIBLE = 1"));
    }
    static void hold(int item, int count) { ASSERT_TRUE(Item::updateUserItemByNo(item, count, "test")); }
    static void setDiamonds(int count) {
        ASSERT_TRUE(db::exec("test", "UPDATE TB_USER SET CASH_CHAR = ?", count));
    }
};

TEST_F(Deals, GemIsRemovedForADiamond) {
    constexpr int ruby = 5, slot = 2;
    int tag = Dragon::getVisibleDragon()->getTag();
    ASSERT_TRUE(Item::updateGem(tag, ruby, slot));
    EXPECT_FALSE(deals::removeGem(tag, slot));
    EXPECT_EQ(Dragon::getVisibleDragon()->getGem(slot), ruby);
    setDiamonds(3);
    EXPECT_TRUE(deals::removeGem(tag, slot));
    EXPECT_EQ(Dragon::getVisibleDragon()->getGem(slot), 0);
    EXPECT_EQ(UserStatus::getCash(), 2);
}

TEST_F(Deals, AccessoryIsSoldForAQuarterOfItsPrice) {
    constexpr int accessory = 58;
    hold(accessory, 1);
    int tag = Item::getLastAccItemTag(), before = UserStatus::getMoney();
    int price = Item::getItemByNo(accessory)->getPrice();
    ASSERT_GT(price, 3);
    EXPECT_TRUE(deals::sellAccessory(tag));
    EXPECT_FALSE(deals::sellAccessory(tag)) << "it is gone";
    EXPECT_EQ(UserStatus::getMoney(), before + price / 4);
}

TEST_F(Deals, ItemGoesOnlyForWhatItBrings) {
    constexpr int box = 404;
    hold(box, 2);
    EXPECT_FALSE(deals::spend(*Item::getItemByNo(box), [] { return false; }));
    EXPECT_EQ(Item::getItemInfo(box), 2);
    Item* capsule = deals::openCapsuleBox(*Item::getItemByNo(box));
    ASSERT_TRUE(capsule);
    EXPECT_EQ(Item::getItemInfo(capsule->getNo()), 1);
    EXPECT_EQ(Item::getItemInfo(box), 1);
}

TEST_F(Deals, PresentOpensWithItsCode) {
    constexpr int present = 419, ruby = 5;
    std::vector<Reward> prizes{{Reward::Item, ruby}, {Reward::Code, 7}};
    EXPECT_TRUE(deals::openPresent(present, prizes, "ABCD").prizes.empty()) << "there is none";
    EXPECT_TRUE(Card::getCardCodes().empty());
    hold(present, 1);
    EXPECT_EQ(deals::openPresent(present, prizes, "ABCD").prizes.size(), 2u);
    ASSERT_EQ(Card::getCardCodes().size(), 1u);
    EXPECT_EQ(Card::getCardCodes()[0]->code, "ABCD");
}

// It came with a newer app.
class SkyDeals : public SampleWorld {
protected:
    void SetUp() override {
        startJava({.versionCode = 512});
        SampleWorld::SetUp();
    }
};

TEST_F(SkyDeals, TheCastleTakesATicketOnlyFromWhoHasOne) {
    ASSERT_TRUE(Item::updateUserItemByNo(deals::skyTicket, 2, "test"));
    for (int left : {1, 0, 0}) {
        ASSERT_TRUE(ScenarioManager::updateScenarioParameter(0));
        EXPECT_TRUE(deals::enterSky());
        EXPECT_EQ(ScenarioManager::getScenarioParameter(), 2);
        EXPECT_EQ(Item::getItemInfo(deals::skyTicket), left);
    }
}

TEST_F(Deals, OldPortalPiecesBecomeNewOnes) {
    constexpr int oldPiece = 450, newPiece = 159;
    EXPECT_FALSE(deals::exchangePortalPieces());
    hold(oldPiece, 3);
    auto done = deals::exchangePortalPieces();
    ASSERT_TRUE(done);
    EXPECT_EQ(std::pair(done->count, done->to->getNo()), std::pair(3, newPiece));
    EXPECT_EQ(std::pair(Item::getItemInfo(oldPiece), Item::getItemInfo(newPiece)), std::pair(0, 3));
}

// --- new players ------------------------------------------------------------------------------------------

TEST_F(Deals, FirstGiftsGoWithoutWhatTheCatalogueLacks) {
    constexpr int incubator = 15, airyBread = 4, medicine = 16, growth = 17;
    constexpr int known = 11;  // of the first dragons
    ASSERT_TRUE(db::exec("test", "DELETE FROM TB_ITEMS_NEW WHERE ITEM_NO IN (?, ?)", airyBread, growth));
    ASSERT_TRUE(db::exec("test", "DELETE FROM TB_DRAGONS_NEW WHERE D_NO IN (3, 5, 15)"));
    events::tell("catalogue_changed");
    EXPECT_TRUE(gifts::welcome(*gifts::drawFirstDragon()));
    EXPECT_TRUE(haveEgg(known));
    EXPECT_EQ(Item::getItemInfo(incubator), 2);
    EXPECT_EQ(Item::getUserItem(ItemType::Food).size(), 3u);

    EXPECT_FALSE(gifts::rewardBeginner([] { return false; })) << "the step goes on";
    EXPECT_EQ(std::pair(UserStatus::getCash(), Item::getItemInfo(medicine)), std::pair(0, 0));
    EXPECT_TRUE(gifts::rewardBeginner([] { return true; }));
    EXPECT_EQ(std::pair(UserStatus::getCash(), Item::getItemInfo(medicine)),
              std::pair(gifts::beginnersDiamonds, 10));
}

}  // namespace
