#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Manager/Market.h"
#include "Classes/Model/Item/Item.h"

#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Quest.h"
#include "engine/base/events.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "tests/support/game.h"
#include "tests/support/pictures.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace {

using Numbers = std::vector<int>;

Numbers numbers(const Item::List& items) {
    Numbers all;
    for (auto& item : items) all.push_back(item->getNo());
    return all;
}

class Items : public RulesTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(1, "Mina"));
        screenHooks.notice = [this](const char* key) { notices.push_back(key); };
        screenHooks.tell = [this](const ScreenHooks::Message& message) { notices.push_back(message.text); };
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
    // By the stone's number, or by the kind itself.
    for (auto [stone, ability] : {std::pair{208, Item::Attack}, {2, Item::Defence}, {3, Item::HitPoints}}) {
        ASSERT_TRUE(Item::updateEnchantedItemInfo(last, stone, 2.9, 3));
        EXPECT_EQ(Item::getEnchantedType(last), ability) << stone;
    }
    EXPECT_EQ(Item::getEnchantment(last), "HP +2.9");
    ASSERT_TRUE(Item::insertEnchantItem(last, 210, 2));

    ASSERT_TRUE(Item::updateUserItemByNo(51, 1, "gift"));
    ASSERT_TRUE(db::exec("test", "UPDATE TB_ACCESSORIES SET ITEM_RATE = 1 WHERE ITEM_TAG = ?", last - 1));
    EXPECT_EQ(Item::getUserItem(ItemType::AccessoryTotal).at(0)->getCount(), 2) << "what anybody may have";
    ASSERT_TRUE(Item::updateUserItemByNo(51, -1, "sold"));
    EXPECT_EQ(lastLogged(), "ITEM 51 -1 USE 1 sold");
    EXPECT_EQ(Item::getLastAccItemTag(), last) << "the newest goes";
    ASSERT_TRUE(Item::updateUserItemByNo(51, -1, "sold"));
    EXPECT_EQ(Item::getEnchantedGrade(last), 3) << "what is enchanted stays";
    EXPECT_EQ(Item::getMyAccItem(last - 2), nullptr);
    EXPECT_TRUE(Item::getMyAccItem(last - 1)->isWorn());

    ASSERT_TRUE(Item::removeUserItemByTag(last));
    ASSERT_TRUE(Item::updateUserAccList(1, 52));
    ASSERT_EQ(Item::getLastAccItemTag(), last) << "the tag is given again";
    EXPECT_EQ(Item::getEnchantedGrade(last), 0);
    EXPECT_FALSE(Item::loadOkBtnClicked());

    ASSERT_TRUE(Item::updateUserAccList(0, last - 1));
    EXPECT_FALSE(Item::getMyAccItem(last - 1)->isWorn());
    ASSERT_TRUE(Item::updateUserAccList(-1, last - 1));
    ASSERT_TRUE(Item::deleteAccItem());
    EXPECT_EQ(Item::checkAccFull(), 1);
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
    EXPECT_EQ(std::tuple(attempt->tag, attempt->no, attempt->retries, attempt->previous),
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
               {"-1", "EGG", "EGG", "-1", "20", "EGG", "-1"},
               {"51", "I", "D_FEE", "2", "80", "ACC", "51"},
               {"52", "I", "D_FEE", "2", "80", "ACC", "52"}});
    ASSERT_TRUE(Item::updateWonderSellerDataSet(Reply::parse(
        R"([{"ITEM_NO":"61","STATUS":"BUY"},{"ITEM_NO":"62","STATUS":"BOTH","SELL_PRICE":"7"},
            {"ITEM_NO":"63","STATUS":"BUY"},{"ITEM_NO":"64","STATUS":"BUY","FRIENDLY_RATE":"5"},
            {"ITEM_NO":"51","STATUS":"BOTH"},{"ITEM_NO":"52","STATUS":"BUY"},
            {"ITEM_NO":"-1","STATUS":"BUY"}])")));
    EXPECT_EQ(numbers(Item::getWSItems(Item::WSItemType::Offered)), (Numbers{63, 61, -1, 51, 52}));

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

// Species of fire but 31 (water) and 32 (wind); 41 to 43 are barred from one draw each.
void makeDragons() {
    std::string json = "[";
    for (int no : {1, 21, 30, 31, 32, 41, 42, 43, 97, 110, 127, 149})
        json += format(R"(%s{"D_NO":%d,"D_NAME":"dragon %d","D_TYPE":"%s","D_SPECIAL":%d,)",
                       json.size() > 1 ? "," : "", no, no,
                       no == 31   ? "W"
                       : no == 32 ? "w"
                                  : "F",
                       no == 30) +
                format(R"("D_ELEMENT_BLOCK":%d,"D_REGG_BLOCK":%d,"D_ADVENTURE_BLOCK":%d})",
                       no == 41 || no > 120, no == 42 || no > 120, no == 43 || no > 120);
    ASSERT_TRUE(Dragon::updateDragonDataSet(Reply::parse(json + "]")));
}

TEST_F(Items, EggsAreDrawnFromTheDragonsOfTheirKind) {
    makeDragons();
    using Draw = Item::EggDraw;
    struct {
        const char* market;
        Draw draw;
        const char* element;
        int special;
        std::set<int> dragons;
    } cases[] = {
        {"MARKET", Draw::Element, "F", 0, {1, 21, 30, 42, 43, 97, 110}},
        {"TAIWAN", Draw::Element, "F", 0, {1, 21, 30, 42, 43}},
        {"MARKET", Draw::Element, "w", 0, {32}},
        {"MARKET", Draw::Mystery, "", 0, {1, 21, 30, 31, 32, 41, 43, 97, 110}},
        {"MARKET", Draw::Adventure, "F", -1, {30, 41, 42, 97, 110}},
        {"MARKET", Draw::Adventure, "F", 1, {30}},
        {"MARKET", Draw::Adventure, "L", -1, {0}},
    };
    for (auto& [market, draw, element, special, dragons] : cases) {
        Market::set(market);
        std::set<int> drawn;
        for (int i = 0; i < 150; ++i) {
            Item* egg = Item::getRandomEgg(draw, element, special);
            drawn.insert(egg ? egg->getNo() : 0);
        }
        EXPECT_EQ(drawn, dragons) << market << " " << int(draw) << element << special;
    }
    EXPECT_EQ(Item::getEggByNo(32)->getTypeStr(), "w");
    EXPECT_EQ(Item::getEggByNo(999)->getNo(), 0);
}

TEST_F(Items, EggsGoToTheBookAndCountForAnHonor) {
    makeDragons();
    ASSERT_TRUE(Honor::updateHonorDataSet());
    Numbers honors;
    screenHooks.honorReached = [&](int honor) { honors.push_back(honor); };
    ASSERT_TRUE(db::exec("test", "UPDATE TB_HONOR SET HONOR_CNT = HONOR_GOAL1 - 1 WHERE HONOR_NO = 21"));
    ASSERT_TRUE(Item::updateUserItem(ItemType::Egg, 127, 1, "gift"));
    EXPECT_EQ(lastLogged(), "EGG 127 1 GET 0 gift");
    EXPECT_EQ(honors, Numbers{21});
    EXPECT_EQ(db::value("test", "SELECT D_EGG_GET FROM TB_DRAGON_BOOK WHERE D_NO = 149", 0), 1);
    ASSERT_TRUE(Item::updateUserItem(ItemType::Egg, 127, 2, "gift"));
    EXPECT_EQ(Item::getMyItemEggCnt(127), 3);
    EXPECT_EQ(Item::getUserItem(ItemType::Egg).at(0)->getPhotoUrl(), "127");

    ASSERT_TRUE(Item::updateEggGet(30));
    EXPECT_EQ(db::value("test", "SELECT D_EGG_GET FROM TB_DRAGON_BOOK WHERE D_NO = 30", 0), 1);
}

TEST_F(Items, GuildTakesEggsAndWhatItLists) {
    makeDragons();
    catalogue({{"16", "ETC", "AB", "0", "10", "ETC", "16"}, {"17", "ETC", "AB", "0", "10", "ETC", "17"}});
    for (int no : {16, 17}) ASSERT_TRUE(Item::updateUserItemByNo(no, 1, "gift"));
    ASSERT_TRUE(
        db::script("INSERT INTO TB_GET_EGGS VALUES (30, 2); INSERT INTO TB_GUILD_STORAGE_LIST VALUES (17)"));
    auto able = Item::getAbleList();
    ASSERT_EQ(numbers(able), (Numbers{30, 17}));
    EXPECT_EQ(able[0]->getListKind(), 'D');
    EXPECT_EQ(able[1]->getListKind(), 'I');

    ASSERT_TRUE(Item::updateGuildItemDataSet(Reply::parse(
        R"([{"ITEM_NO":"16","ITEM_NAME":"Guild's own","GUILD_LEVEL":"3","PRICE":"77"},
            {"ITEM_NO":"17","ITEM_NAME":"Early","GUILD_LEVEL":"1"}])")));
    auto goods = Item::getGuildItems();
    ASSERT_EQ(numbers(goods), (Numbers{17, 16}));
    EXPECT_EQ(goods[1]->getName(), "Guild's own");
    EXPECT_EQ(goods[1]->getPrice(), 77);
}

TEST_F(Items, FeedingAdvancesItsMission) {
    catalogue({{"2", "W", "D_FOOD", "5", "101", "FOOD", "2"}});
    ASSERT_TRUE(Quest::updateQuestDataSet());
    auto fed = [] { return db::value("test", "SELECT Q_CURRENT FROM TB_QUESTS WHERE Q_NO = 24", -1); };
    ASSERT_TRUE(Item::updateUserItemByNo(2, 1, "gift"));
    EXPECT_EQ(fed(), 0);
    ASSERT_TRUE(Item::updateUserItemByNo(2, -1, "fed"));
    EXPECT_EQ(fed(), 1);
}

// A sheet of pictures, each 10 wide and as high as its place in the list times 10.
void makeSheet(const std::string& file, std::initializer_list<const char*> names) {
    std::string frames;
    int high = 0;
    for (const char* name : names)
        frames += format("<key>%s</key><dict><key>frame</key><string>{{0,0},{10,%d}}</string></dict>", name,
                         high += 10);
    files::write(file + ".png", makePng(10, high, [](int, int) { return white; }));
    files::write(file + ".plist", "<plist><dict><key>frames</key><dict>" + frames +
                                      "</dict><key>metadata</key><dict><key>textureFileName</key><string>" +
                                      file.substr(file.rfind('/') + 1) +
                                      ".png</string></dict></dict></plist>");
}

TEST_F(Items, PicturesShowWhatItIs) {
    files::makeFolder(folder.path + "item");
    makeSheet(folder.path + "item/medium", {"item/medium/7", "item/small/166"});
    makeSheet(folder.path + "shop", {"shop/item_box_glow"});
    makeDragons();
    catalogue({{"168", "G", "D_HP", "9", "1", "GEM", "7"}, {"2", "F", "D_FOOD", "5", "1", "FOOD", "7"}});
    ASSERT_TRUE(db::script("INSERT INTO TB_GET_EGGS VALUES (30, 1)"));
    auto first = [](const Node* box) { return dynamic_cast<Sprite*>(box->children().at(0).get()); };

    EXPECT_EQ(first(getItemSpriteSmall(*Item::getItemByNo(168)))->height(), 20) << "that of 166";
    Item* food = Item::getItemByNo(2);
    EXPECT_EQ(getItemSpriteMedium(*food)->height(), 10);
    EXPECT_EQ(getItemSpriteWithBox(*food, true)->children().size(), 2u) << "nobody to like it";
    ASSERT_TRUE(db::script("INSERT INTO TB_MYDRAGONS (D_NO, D_TAG, D_VISIBLE) VALUES (30, 1, 1)"));
    EXPECT_EQ(getItemSpriteWithBox(*food, true)->children().size(), 3u);
    EXPECT_EQ(getItemSpriteWithBox(*food, false)->children().size(), 2u);

    Sprite* egg = first(getItemSpriteWithBox(*Item::getUserItem(ItemType::Egg).at(0), false));
    EXPECT_EQ(egg->getFrame().rect, sheets::find("dragon/30/profile/1")->rect);
}

}  // namespace
