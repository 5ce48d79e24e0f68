#include "Classes/Model/Item.h"

#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <map>

namespace {

using Numbers = std::vector<int>;

Numbers numbers(const Item::List& items) {
    Numbers all;
    for (auto& item : items) all.push_back(item->getNo());
    return all;
}

class Items : public testing::Test {
protected:
    void SetUp() override {
        files::setWritable(folder.path);
        Clock::set(1'000'000);
        seedRandom(7);
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(1, "Mina"));
        screenHooks.notice = [this](const char* key) { notices.push_back(key); };
        screenHooks.noticeText = [this](const std::string& text) { notices.push_back(text); };
    }

    // Of an item: number, kind, status, rate, price, seller and picture.
    void catalogue(std::initializer_list<std::array<const char*, 7>> items) {
        std::string json = "[";
        for (auto& [no, type, status, rate, price, seller, photo] : items)
            json += (json.size() > 1 ? "," : "") + std::string(R"({"ITEM_NO":")") + no +
                    R"(","ITEM_NAME":"item )" + no + R"(","TYPE":")" + type + R"(","D_STATUS":")" + status +
                    R"(","D_RATE":")" + rate + R"(","PRICE":")" + price + R"(","SELLER_TYPE":")" + seller +
                    R"(","PHOTO_URL":")" + photo + R"("})";
        ASSERT_TRUE(Item::updateItemDataSet(Reply::parse(json + "]")));
    }

    std::string lastLogged() {
        return db::value("test",
                         "SELECT ITEM_TYPE || ' ' || ITEM_NO || ' ' || COUNT || ' ' || USAGE || ' ' || TOTAL "
                         "|| ' ' || LOG FROM TB_USE_LOG2 ORDER BY r_no DESC LIMIT 1",
                         "");
    }

    TestFolder folder;
    std::vector<std::string> notices;
};

TEST_F(Items, ChangesOfABagAreMarkedAndLogged) {
    catalogue({{"61", "G", "D_ATT", "2", "100", "GEM", "61"},
               {"16", "ETC", "AB", "0", "10", "ETC", "16"},
               {"445", "ETC", "AB", "0", "10", "", "445"},
               {"5", "WAR2", "Bomb", "0", "10", "WAR", "5"},
               {"7", "odd", "", "0", "0", "", ""}});
    struct {
        int no, change, left;
        const char *logged, *marked;
    } cases[] = {
        {61, 2, 2, "ITEM 61 2 GET 0 gift", "g61"},          {61, 3, 5, "ITEM 61 3 GET 3 gift", nullptr},
        {61, 0, 5, "ITEM 61 0 USE 6 gift", nullptr},        {61, -5, 0, "ITEM 61 -5 USE 6 gift", nullptr},
        {445, 1, 1, "ITEM 445 1 GET 0 gift", "showNewBag"}, {5, 4, 4, "ITEM 5 4 GET 0 gift", "showNewBag"},
        {7, 1, 0, "ITEM 7 1 GET 0 gift", "showNewBag"},
    };
    for (auto& [no, change, left, logged, marked] : cases) {
        settings::removeAll();
        ASSERT_TRUE(Item::updateUserItemByNo(no, change, "gift"));
        EXPECT_EQ(lastLogged(), logged);
        int held = 0;
        for (ItemType kind : {ItemType::Gem, ItemType::War})
            for (auto& item : Item::getUserItem(kind))
                if (item->getNo() == no) held = item->getCount();
        EXPECT_EQ(no == 445 ? Item::getItemInfo(no) : held, left) << no;
        if (marked) EXPECT_EQ(settings::get(marked, 0), 1) << marked;
        else EXPECT_FALSE(settings::has("showNewBag")) << no;
        EXPECT_FALSE(settings::has("e445"));
    }
    EXPECT_FALSE(Item::updateUserItemByNo(1234, 1, "gift"));
    EXPECT_EQ(notices, std::vector<std::string>{"Item number error\nItem No: 1234 doesn't exist"});
}

TEST_F(Items, ChangeThatCantBeLoggedDoesntHappen) {
    catalogue({{"61", "G", "D_ATT", "2", "100", "GEM", "61"}, {"51", "I", "D_FEE", "2", "80", "ACC", "51"}});
    ASSERT_TRUE(Item::updateUserItemByNo(61, 2, "gift"));
    ASSERT_TRUE(db::script("ALTER TABLE TB_USE_LOG2 RENAME TO TB_AWAY"));
    EXPECT_FALSE(Item::updateUserItemByNo(61, 1, "gift"));
    EXPECT_FALSE(Item::updateUserItemByNo(51, 1, "gift"));
    EXPECT_EQ(Item::getUserItem(ItemType::Gem).at(0)->getCount(), 2);
    EXPECT_EQ(Item::checkAccFull(), 0);
}

TEST_F(Items, AccessoriesArePiecesWithTheirOwnEnchants) {
    catalogue({{"51", "I", "D_FEE", "2", "80", "ACC", "51"}, {"52", "I", "D_FEE", "3", "90", "ACC", "52"}});
    ASSERT_TRUE(Item::updateUserItemByNo(51, 3, "gift"));
    int last = Item::getLastAccItemTag();
    ASSERT_TRUE(Item::updateEnchantedItemInfo(last, 209, 1.5, 2));
    EXPECT_EQ(Item::getEnchantedType(last), Item::Defence);
    EXPECT_EQ(Item::getEnchantedValue(last), 1.5);
    ASSERT_TRUE(Item::updateEnchantedItemInfo(last, 210, 2, 3));
    EXPECT_EQ(Item::getEnchantedType(last), Item::HitPoints);
    ASSERT_TRUE(Item::insertEnchantItem(last, 210, 2));

    ASSERT_TRUE(db::exec("test", "UPDATE TB_ACCESSORIES SET ITEM_RATE = 1 WHERE ITEM_TAG = ?", last - 1));
    ASSERT_TRUE(Item::updateUserItemByNo(51, -1, "sold"));
    EXPECT_EQ(lastLogged(), "ITEM 51 -1 USE 1 sold");
    EXPECT_EQ(Item::getMyAccItem(last), nullptr) << "the newest goes";
    EXPECT_TRUE(Item::getUserAccList().at(1)->isWorn());

    ASSERT_TRUE(Item::updateUserAccList(1, 52));
    ASSERT_EQ(Item::getLastAccItemTag(), last) << "the tag is given again";
    EXPECT_EQ(Item::getEnchantedGrade(last), 0);
    EXPECT_FALSE(Item::loadOkBtnClicked());

    ASSERT_TRUE(Item::updateUserAccList(0, last - 1));
    EXPECT_FALSE(Item::getMyAccItem(last - 1)->isWorn());
    ASSERT_TRUE(Item::updateUserAccList(-1, last - 1));
    ASSERT_TRUE(Item::deleteAccItem());
    EXPECT_EQ(Item::checkAccFull(), 2);
}

TEST_F(Items, AccessoriesNeedRoom) {
    catalogue({{"51", "I", "D_FEE", "2", "80", "ACC", "51"}});
    ASSERT_TRUE(Item::updateUserItemByNo(51, 98, "gift"));
    EXPECT_FALSE(Item::updateUserItemByNo(51, 2, "too many"));
    EXPECT_EQ(notices, std::vector<std::string>{"accFullCommentMsg"});
    EXPECT_EQ(Item::checkAccFull(), 98);
    EXPECT_EQ(lastLogged(), "ITEM 51 98 GET 0 gift");
    EXPECT_TRUE(Item::updateUserItemByNo(51, 1, "gift"));
    EXPECT_EQ(Item::getUserItem(ItemType::AccessoryTotal).at(0)->getCount(), 99);
}

TEST_F(Items, EnchantThatWasNotConfirmedIsKept) {
    catalogue({{"51", "I", "D_FEE", "2", "80", "ACC", "51"}});
    ASSERT_TRUE(Item::updateUserItemByNo(51, 1, "gift"));
    int tag = Item::getLastAccItemTag();
    ASSERT_TRUE(Item::insertEnchantItem(tag, 208, 1));
    ASSERT_TRUE(Item::updateRetryCount(tag));
    EXPECT_EQ(Item::loadOkBtnClicked()->retries, 1);
    ASSERT_TRUE(Item::insertEnchantItem(tag, 209, 2.5));
    auto attempt = Item::loadOkBtnClicked();
    ASSERT_TRUE(attempt);
    EXPECT_EQ(std::tuple(attempt->tag, attempt->stone, attempt->retries, attempt->previous),
              std::tuple(tag, 209, 0, 2.5));
    ASSERT_TRUE(Item::updateOkBtnClicked(tag));
    EXPECT_FALSE(Item::loadOkBtnClicked());
}

TEST_F(Items, ListsShowWhatTheyShould) {
    catalogue({{"1", "W", "D_FOOD", "5", "101", "FOOD", "1"},
               {"2", "Fw", "D_FOOD", "5", "103", "FOOD", "2"},
               {"3", "EW", "D_FOOD", "5", "102", "FOOD", "3"},
               {"20", "ETC", "Temp", "6", "10", "ETC", "20"},
               {"21", "ETC", "Temp", "8", "10", "ETC", "21"},
               {"61", "G", "D_ATT", "2", "100", "GEM", "61"},
               {"62", "G", "D_ATT", "3", "100", "GEM", "62"},
               {"63", "G", "D_DEF", "1", "100", "GEM", "63"},
               {"91", "ETC", "AB", "1", "100", "", "91"},
               {"445", "ETC", "AB", "1", "100", "", "445"},
               {"500", "WAR", "Bomb", "1", "100", "WAR", "500"}});
    for (int no : {1, 2, 3, 20, 21, 61, 62, 63, 445}) ASSERT_TRUE(Item::updateUserItemByNo(no, 1, "gift"));

    EXPECT_EQ(Item::getUsableFoodForType("W")->getNo(), 3) << "water, not wind";
    EXPECT_EQ(Item::getUsableFoodForType("w")->getNo(), 2);
    EXPECT_EQ(Item::getUsableFoodForType("L"), nullptr);
    EXPECT_EQ(Item::getUserItem(ItemType::Food).at(0)->getPrice(), 25);
    EXPECT_EQ(numbers(Item::getUserItem(ItemType::Etc)), (Numbers{20, 21}));
    EXPECT_EQ(numbers(Item::getMyDrinkItemList()), (Numbers{21, 20}));
    EXPECT_EQ(numbers(Item::getMyItemEnchant()), (Numbers{61, 62, 63, 20, 21}));
    EXPECT_EQ(numbers(Item::getMyMixGemEnchant(61)), Numbers{61});
    EXPECT_EQ(numbers(Item::getMyMixGemEnchant(1)), Numbers{});
    EXPECT_EQ(numbers(Item::getShopItem(ItemType::Etc)), (Numbers{20, 21, 999}));
    EXPECT_EQ(numbers(Item::getShopItem(ItemType::War)), (Numbers{91, 500}));
}

TEST_F(Items, EyePiecesHaveANumberForEachKindAndGrade) {
    struct {
        int kind, grade, no;
    } cases[] = {{3, 5, 189}, {1, 6, 190}, {9, 6, 194}, {4, 7, 198}, {5, 8, 204}, {1, 2, 304}, {0, 9, 308}};
    for (auto& [kind, grade, no] : cases) EXPECT_EQ(Item::getDrinkNo(kind, grade), no) << kind << grade;
}

TEST_F(Items, FieldsLeaveWhatBelongsToThem) {
    struct {
        const char* field;
        std::map<int, double> chances;  // of some items
        Numbers never;
    } cases[] = {
        {"F", {{11, 0.5}, {49, 0.25 / 6}, {81, 0.225 / 3}, {63, 0.025 / 3}}, {12, 14, 1}},
        {"R", {{84, 0.6}, {89, 0.25 / 6}, {80, 0.0225 * 0.15 / 5}}, {87, 1}},
        {"GD", {{34, 0.7 * 0.65 / 3}, {60, 0.3 * 0.65 / 5}}, {87, 49, 92}},
        {"TD", {{92, 0.05}, {80, 0.25 * 0.075 / 5}}, {87, 49}},
        {"none", {{1, 1}}, {}},
    };
    constexpr int draws = 40000;
    for (auto& [field, chances, never] : cases) {
        std::map<int, int> drawn;
        for (int i = 0; i < draws; ++i) ++drawn[Item::getMonsterItems(field)];
        for (auto& [item, chance] : chances) {
            double expected = chance * draws, deviation = std::sqrt(expected * (1 - chance));
            EXPECT_NEAR(drawn[item], expected, 5 * deviation) << item << " in " << field;
        }
        for (int item : never) EXPECT_EQ(drawn[item], 0) << item << " in " << field;
    }
}

TEST_F(Items, CapsulesBelongToDragons) {
    catalogue({{"300", "ETC", "AE", "12", "0", "", "94"},
               {"301", "ETC", "Cash", "13", "0", "", "94"},
               {"302", "ETC", "Cash2", "13", "0", "", "7"}});
    EXPECT_EQ(Item::getItemByDRATE(13)->getNo(), 301);
    EXPECT_EQ(Item::getCapsuleItemNo(12), 300);
    EXPECT_EQ(Item::getCapsuleItemNo(13), 0);
    EXPECT_EQ(Item::getCapsuleDragonNo(300), 12);
    EXPECT_EQ(Item::getRandomCashItem(true)->getNo(), 302);
    EXPECT_EQ(Item::getRandomCashItem(false)->getNo(), 301);
    std::map<int, int> drawn;
    for (int i = 0; i < 100; ++i) ++drawn[Item::getRandomCapsule()];
    EXPECT_EQ(drawn.size(), 2u);
}

TEST_F(Items, MerchantOffersTheBestAndBuysWhatIsFree) {
    catalogue({{"61", "G", "D_ATT", "9", "100", "GEM", "61"},
               {"62", "G", "D_ATT", "10", "100", "GEM", "62"},
               {"63", "G", "D_DEF", "1", "100", "GEM", "63"},
               {"64", "G", "D_DEF", "9", "100", "GEM", "64"},
               {"51", "I", "D_FEE", "2", "80", "ACC", "51"},
               {"52", "I", "D_FEE", "2", "80", "ACC", "52"}});
    ASSERT_TRUE(Item::updateWonderSellerDataSet(Reply::parse(
        R"([{"ITEM_NO":"61","STATUS":"BUY"},{"ITEM_NO":"62","STATUS":"BOTH","SELL_PRICE":"7"},
            {"ITEM_NO":"63","STATUS":"BUY"},{"ITEM_NO":"64","STATUS":"BUY","FRIENDLY_RATE":"5"},
            {"ITEM_NO":"51","STATUS":"BOTH"},{"ITEM_NO":"52","STATUS":"BUY"}])")));
    EXPECT_EQ(numbers(Item::getWSItems(Item::WSItemType::Offered)), (Numbers{63, 61, 51, 52}));

    for (int no : {62, 51, 51, 51, 52}) ASSERT_TRUE(Item::updateUserItemByNo(no, 1, "gift"));
    ASSERT_TRUE(db::exec("test", "UPDATE TB_ACCESSORIES SET ITEM_RATE = 1 WHERE ITEM_TAG = 1"));
    auto wanted = Item::getWSItems(Item::WSItemType::Wanted);
    ASSERT_EQ(numbers(wanted), (Numbers{62, 51}));
    EXPECT_EQ(wanted[0]->getSellPrice(), 7);
    EXPECT_EQ(wanted[0]->getPrice(), 100);
    EXPECT_EQ(wanted[1]->getCount(), 2);
}

TEST_F(Items, SmallBagsCount) {
    catalogue({{"423", "ETC", "AB", "1", "100", "", "423"}});
    Item::updateMazeItem(423, 5, true);
    EXPECT_EQ(Item::getMazeItemByNo(423)->getCount(), 5);
    Item::updateMazeItem(423, 5, true);
    EXPECT_EQ(Item::getMazeItem().at(0)->getCount(), 4);
    Item::updateMazeItem(423, -4, false);
    EXPECT_TRUE(Item::getMazeItem().empty());

    Item::updateMyDungeonList(1, 3);
    Item::updateMyDungeonList(-1, 3);
    EXPECT_EQ(Item::getMyDungeonItemCnt(3), 0);
    EXPECT_TRUE(Item::updateMinigameItem(3, 2));
    EXPECT_TRUE(Item::updateMinigameItem(3, 2));
    EXPECT_EQ(Item::loadMinigameItem(3), 4);

    EXPECT_EQ(Item::getFoodSaleDate(), -1);
    Item::updateFoodSaleDate(3, 50);
    Item::updateFoodSaleDate(4, 30);
    EXPECT_EQ(Item::getFoodSaleData()->no, 4);
    EXPECT_GT(Item::getFoodSaleDate(), 0);
}

TEST_F(Items, LevelItemsAreCounted) {
    EXPECT_TRUE(Item::updateLvUpCnt(2) && Item::updateLvUpCnt(3));
    EXPECT_EQ(Item::loadLvUpCnt(), 5);
    EXPECT_TRUE(Item::updateLvUpCnt(0));
    EXPECT_EQ(Item::loadLvUpCnt(), 0);
}

}  // namespace
