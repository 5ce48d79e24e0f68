#include "Classes/Common/Items/ItemPopup.h"
#include "Classes/Common/Items/ItemPopupManager.h"
#include "Classes/Common/Items/TreasureBoxPopup.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "desktop/look.h"
#include "engine/scene/scene.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

#include <sstream>

namespace {

// A player with a dragon who looks into a bag.
class ItemWindows : public GameTest {
protected:
    void begin(const char* language = "en") {
        start({.versionCode = 512, .language = language, .drawing = false});
        giveDragon(5);
        bag = Layer::create();
        Director::get().replace(Scene::of(bag.get()));
        advance(0.1);
    }

    // Opens the window of an item that the player holds.
    void open(int no, int count = 1) {
        (void)Item::updateUserItemByNo(no, count, "test");
        Ref<Item> item = Item::getItemByNo(no);
        bool isAccessory = item->getItemType() == ItemType::Accessory;
        for (const Ref<Item>& held : Item::getUserItem(item->getItemType()))
            if (held->getNo() == no) item = held;
        openItem(item, isAccessory ? Item::getLastAccItemTag() : 0);
    }
    void openItem(Item* item, int tag = 0) {
        ItemPopup::create(
            item, bag, [this] { ++used; }, "test", tag)
            ->show(bag);
        settle();
        EXPECT_THAT(look::outside(), testing::IsEmpty()) << item->getNo();
        EXPECT_THAT(look::overlaps(), testing::IsEmpty()) << item->getNo();
    }

    Ref<Layer> bag;
    int used = 0;
};

// Six stand beside each other, each with its name below.
TEST_F(ItemWindows, PrizesNamesAreBrokenBetweenTheirWords) {
    constexpr float place = 117;
    begin();
    for (auto& [no, facts] : Item::catalogue()) {
        std::istringstream words(Reward{Reward::Item, no, 10}.name());
        for (std::string word; std::getline(words, word, ' ');)
            EXPECT_LE(Label::create(word, {.size = 17, .bold = true})->width(), place) << word;
    }
}

TEST_F(ItemWindows, HaveRoomForAllItems) {
    begin("pl");
    for (auto& [no, facts] : Item::catalogue()) {
        if (no <= 0 || facts.type == "EGG" || no % 5 != 0) continue;
        Director::get().replace(Scene::of((bag = Layer::create()).get()));
        openItem(Item::getItemByNo(no));
    }
}

TEST_F(ItemWindows, FeedWhoIsHungry) {
    begin();
    Dragon::getVisibleDragon()->updateDFood(-50);
    open(1, 2);
    see("Use Meadow apple?");
    openItem(Item::getItemByNo(16));
    EXPECT_FALSE(isSeen("Use Cure?")) << "one window at a time";
    tap("Cancel");
    settle();
    EXPECT_EQ(used, 0);
    open(1, 0);
    tap("OK");
    see(text("dragonNotHungry"));
    EXPECT_EQ(used, 0) << "before the player has read it";
    tap("OK");
    EXPECT_EQ(used, 1);
    EXPECT_EQ(Dragon::getVisibleDragon()->getFood(), 100);
    open(1, 0);
    tap("OK");
    see(text("notHungry"));
    tap("OK");
    EXPECT_EQ(used, 1);
}

TEST_F(ItemWindows, EggHatchesOnceWhatItNeedsIsBought) {
    begin();
    ASSERT_TRUE(player::setDiamonds(5));
    updateEgg(3, 2);
    auto hatch = [this] {
        openItem(Item::getUserItem(ItemType::Egg).front());
        tap("OK");
    };
    hatch();
    tap(text("cave_newEgg", 5, 5));
    EXPECT_EQ(used, 0);
    tap("OK");
    settle();
    EXPECT_EQ(used, 1);
    EXPECT_EQ(Dragon::getVisibleDragon()->getNo(), 3);
    EXPECT_EQ(UserStatus::getCash(), 0);
    hatch();
    see(text("cave_charge_1"));
    EXPECT_EQ(Item::getMyItemEggCnt(3), 1);
}

TEST_F(ItemWindows, MysteryEggOpensOnlyOnceTheServerHasTheState) {
    begin();
    updateEgg(0, 1);
    auto look = [this] {
        openItem(Item::getUserItem(ItemType::Egg).front());
        tap("OK");
        settle();
    };
    server::reply("upload_data_v4.php", R"({"r":0})");
    look();
    EXPECT_EQ(Item::getMyItemEggCnt(0), 1);
    tap("OK");  // the save has failed
    server::reply("upload_data_v4.php", R"({"r":1})");
    Director::get().replace(Scene::of((bag = Layer::create()).get()));
    look();
    see("You got");
    EXPECT_EQ(Item::getMyItemEggCnt(0), 0);
}

TEST_F(ItemWindows, WarItemsLeaveTheBag) {
    begin();
    struct WarBag : Layer, ItemPlacer {
        void place(Item* item) override { placed = item->getNo(); }
        int placed = 0;
    };
    Ref<WarBag> warBag = make<WarBag>();
    for (int item : {256, 253}) {
        ItemPopupManager::useItem(
            Item::getItemByNo(item), warBag, [this] { ++used; }, "test");
        EXPECT_EQ(warBag->placed, item);
    }
    EXPECT_EQ(used, 0) << "the map asks where";
}

TEST_F(ItemWindows, LevelsCostTheirItem) {
    begin();
    for (auto [item, from, to] : {std::array{17, 1, 2}, {403, 2, 3}, {40, 3, 2}}) {
        open(item);
        tap("OK");
        settle();
        EXPECT_EQ(Dragon::getVisibleDragon()->getLevel(), to) << item << " from " << from;
        EXPECT_EQ(Item::getItemInfo(item), 0) << item;
        tap("OK");
        settle();
    }
    EXPECT_EQ(used, 3);
}

TEST_F(ItemWindows, EyePieceIsReplacedAfterAQuestion) {
    begin();
    Dragon* dragon = Dragon::getVisibleDragon();
    dragon->setAcc(1, 6);
    dragon->setAcc(2, 103);
    dragon->updateMyEyePieceUsage(0);
    auto worn = [] {
        Ref<Dragon> now = Dragon::getVisibleDragon();
        return std::pair(now->getAcc(1), now->getAcc(2));
    };
    open(198);
    tap("OK");
    see(text("askUseDifferentDrink", Item::getItemByNo(190)->getName(), 3,
             Item::getItemByNo(198)->getName()));
    EXPECT_EQ(worn(), std::pair(6, 103)) << "not before the answer";
    tap("OK");
    see(text("eyePieceUseComment", 0, 10));
    EXPECT_EQ(worn(), std::pair(7, 410));
    EXPECT_EQ(Item::getItemInfo(198), 0);
    tap("OK");
    EXPECT_EQ(used, 1);
}

TEST_F(ItemWindows, NicknameCostsItsTicketOnceTheServerTakesIt) {
    begin();
    open(176);
    tap("OK");
    tap("NICKNAME");
    type("Rik & Co\n");
    server::reply("account/change_nick.php", R"({"r":0, "msg":"Taken!"})");
    tap("Change");
    see("Taken!");
    tap("OK");
    EXPECT_EQ(Item::getItemInfo(176), 1);
    server::replyAsUsual("account/change_nick.php");
    tap("Change");
    see(text("changeNicknameOk"));
    EXPECT_EQ(server::requests("account/change_nick.php").back()["nick"], "Rik & Co");
    EXPECT_EQ(GameManager::getInstance()->getUserNick(), "Rik & Co");
    EXPECT_EQ(db::value("test", "SELECT USER_ID FROM TB_USER", ""), "Rik & Co");
    EXPECT_EQ(Item::getItemInfo(176), 0);
    tap("OK");
    EXPECT_EQ(used, 1);
}

TEST_F(ItemWindows, AccessoriesAreSoldOrWorn) {
    begin();
    open(57);
    tap("cave/item_sell");
    int gold = UserStatus::getMoney();
    tap("OK");
    settle();
    EXPECT_EQ(UserStatus::getMoney(), gold + 750);
    EXPECT_EQ(Item::checkAccFull(), 0);
    open(57);
    tap("OK");
    settle();
    EXPECT_EQ(used, 2);
    openItem(Item::getUserAccList().front(), Item::getLastAccItemTag());
    tap("Take off");
    settle();
    EXPECT_EQ(used, 3);
    EXPECT_EQ(Dragon::getVisibleDragon()->getAcc(0), 0);
}

TEST_F(ItemWindows, EggsBecomeCodes) {
    begin();
    GameManager::getInstance()->itemToCode = 1;
    ASSERT_TRUE(player::setDiamonds(10));
    updateEgg(3, 1);
    openItem(Item::getUserItem(ItemType::Egg).front());
    tap("cave/item_code");
    tap("Cancel");
    settle();
    tap("cave/item_code");
    tap("OK");
    see("The code for");
    EXPECT_EQ(Item::getMyItemEggCnt(3), 0);
    EXPECT_EQ(UserStatus::getCash(), 0);
    tap("OK");
    settle();

    Item* codes = Item::getEggByNo(3);
    codes->setItemCode("ABCDEFGHIJKLMNOP|QRSTUVWXYZ234567");
    openItem(codes);
    see("ABCD-EFGH-IJKL-MNOP\nQRST-UVWX-YZ23-4567");
}

TEST_F(ItemWindows, AscendingDragonSaysFarewell) {
    begin();
    ASSERT_TRUE(Dragon::rewardedDragon(3, {100, 30, 20}, 0));
    open(18);
    tap("OK");
    see(text("dragonPutWarning"));
    settle();
    EXPECT_THAT(look::overlaps(), testing::IsEmpty());
    tap("OK");
    see("Diamonds fall from the sky");
    EXPECT_EQ(Dragon::getVisibleDragon()->getNo(), 3);
    tap("OK");
    EXPECT_EQ(used, 1);
}

TEST_F(ItemWindows, BoxesOpenOnceTheServerHasTheState) {
    begin();
    for (auto [box, key] : {std::pair{92, 93}, {173, 178}}) {
        open(box);
        tap("OK");
        see(text(box == 92 ? "noKey" : "noKey2"));
        tap("OK");
        settle();
        (void)Item::updateUserItemByNo(key, 1, "test");
        open(box, 0);
        tap("OK");
        see(text("secretBoxComment"));
        settle();
        EXPECT_THAT(look::overlaps(), testing::IsEmpty());
        EXPECT_EQ(Item::getItemInfo(box), 0);
        tap("OK");
        settle();
    }
    EXPECT_EQ(used, 2);
    open(416);
    tap("OK");
    see(text("open_present1"));
    settle();
    EXPECT_THAT(look::overlaps(), testing::IsEmpty());
    tap("OK");
    settle();
    EXPECT_EQ(used, 3);
    open(404);
    tap("OK");
    see("You got");
    EXPECT_EQ(Item::getItemInfo(404), 0);
}

TEST_F(ItemWindows, WhatFollowsABoxWaitsForTheHonorItHasEarned) {
    begin();
    TreasureBox box{{{Reward::Egg, 3}}, true};
    Popup* window = TreasureBoxPopup::create(TreasureBox::Tournament, box);
    window->setOnClosed([this] { ++used; });
    window->show(bag);
    tap("OK");
    see("language/txt_achieved");
    EXPECT_EQ(used, 0);
    tap("OK");
    settle();
    EXPECT_EQ(used, 1);
}

TEST_F(ItemWindows, TravelTicketNeedsAGrownDragonAndAnAccount) {
    begin();
    constexpr int ticket = 361;
    auto go = [&] {
        open(ticket, Item::getItemInfo(ticket) ? 0 : 1);
        tap("OK");
        settle();
    };
    ASSERT_TRUE(db::exec("test", "UPDATE TB_MYDRAGONS SET D_LEVEL = 19"));
    go();
    see(text("transDragonMsg1"));
    EXPECT_TRUE(server::requests("account/check_linked.php").empty());
    tap("OK");
    settle();
    ASSERT_TRUE(db::exec("test", "UPDATE TB_MYDRAGONS SET D_LEVEL = 20"));
    server::reply("account/check_linked.php", R"({"result":0})");
    go();
    see(text("loginMent6"));
    tap("Cancel");
    settle();
    server::reply("account/check_linked.php", R"({"result":1,"an":5})");
    size_t saves = server::requests("upload_data_v4.php").size();
    go();
    EXPECT_EQ(server::requests("upload_data_v4.php").size(), saves + 1);
    EXPECT_EQ(Item::getItemInfo(ticket), 1) << "the journey costs it";
}

TEST_F(ItemWindows, PresentWithACodeWaitsForTheServer) {
    begin();
    server::reply("updateCardCode_V2.php", R"({"cardCode":""})");
    // Most of the best boxes hold a code; what is drawn goes by chance.
    for (int i = 0; i < 20 && server::requests("updateCardCode_V2.php").empty(); ++i) {
        open(418, Item::getItemInfo(418) ? 0 : 1);
        tap("OK");
        see("OK");
        tap("OK");
        settle();
    }
    EXPECT_EQ(Item::getItemInfo(418), 1) << "it stays as it is";
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_CARD_CODE", 0), 0);
}

}  // namespace
