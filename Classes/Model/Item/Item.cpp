#include "Classes/Model/Item/Item.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/MovementLog.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/World/Catalogue.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>

// --- the catalogue ----------------------------------------------------------------------------------

bool Item::updateItemDataSet(const Reply& rows) {
    static const CatalogueTable table("TB_ITEMS_NEW", {{"ITEM_NO"},
                                                       {"ITEM_NAME", CatalogueTable::Text},
                                                       {"ITEM_COMMENT", CatalogueTable::Text},
                                                       {"TYPE", CatalogueTable::Text},
                                                       {"D_STATUS", CatalogueTable::Text},
                                                       {"D_RATE", CatalogueTable::Text},
                                                       {"F_RATE"},
                                                       {"PRICE"},
                                                       {"MONEY_TYPE", CatalogueTable::Text},
                                                       {"PHOTO_URL", CatalogueTable::Text},
                                                       {"SELLER_TYPE", CatalogueTable::Text},
                                                       {"SHOP_LIST_ORDER"}});
    return table.store("Item::updateItemDataSet", rows);
}

const std::map<int, ItemFacts>& Item::catalogue() {
    static Kept<std::map<int, ItemFacts>, catalogueEdition> all([](std::map<int, ItemFacts>& into) {
        return db::each(
            "Item::catalogue",
            "SELECT ITEM_NO, ITEM_NAME, ITEM_COMMENT, TYPE, D_STATUS, D_RATE, F_RATE, PRICE, MONEY_TYPE, "
            "PHOTO_URL, SELLER_TYPE, SHOP_LIST_ORDER FROM TB_ITEMS_NEW",
            [&](const db::Row& row) {
                ItemFacts& item = into[row.integer(0)];
                row.read(0, item.no, item.name, item.comment, item.type, item.status, item.rate, item.fRate,
                         item.price, item.moneyType, item.photoUrl, item.sellerType, item.shopOrder);
            });
    });
    return *all;
}

Item* Item::of(const ItemFacts& facts, int count) {
    Item* item = create();
    item->facts = facts;
    item->count = count;
    return item;
}

Item* Item::owned(const ItemFacts& facts, int count) {
    Item* item = of(facts, count);
    item->facts.price = facts.price / 4;
    return item;
}

Item::List Item::owned(const std::vector<Stack>& stacks) {
    List items;
    for (Stack stack : stacks)
        if (auto found = catalogue().find(stack.no); found != catalogue().end() && stack.no > 0)
            items.push_back(owned(found->second, stack.count));
    return items;
}

Item* Item::getItemByNo(int no) {
    auto found = catalogue().find(no);
    return found == catalogue().end() ? nullptr : of(found->second);
}

ItemType Item::getItemType() const {
    static const std::map<std::string_view, ItemType> types = {
        {"E", ItemType::Food},      {"W", ItemType::Food},   {"F", ItemType::Food},
        {"w", ItemType::Food},      {"L", ItemType::Food},   {"D", ItemType::Food},
        {"EW", ItemType::Food},     {"Ww", ItemType::Food},  {"FE", ItemType::Food},
        {"Fw", ItemType::Food},     {"G", ItemType::Gem},    {"I", ItemType::Accessory},
        {"EGG", ItemType::Egg},     {"ETC", ItemType::Etc},  {"DUNGEON", ItemType::Dungeon},
        {"WAR", ItemType::War},     {"WAR2", ItemType::War}, {"WAR3", ItemType::War},
        {"TOWER", ItemType::Tower},
    };
    auto found = types.find(facts.type);
    return found == types.end() ? ItemType::Other : found->second;
}

// --- shops ------------------------------------------------------------------------------------------

// The stones of all six elements at once. No row of the catalogue.
static ItemFacts allElements() {
    return {.no = 999,
            .name = text("cashName5"),
            .comment = text("elementComment"),
            .type = "ETC",
            .status = "AB",
            .price = 1,
            .moneyType = "CASH",
            .photoUrl = "elemental_all",
            .sellerType = "ETC"};
}

Item::List Item::getShopItem(ItemType kind) {
    static const std::map<ItemType, std::string_view> sellers = {
        {ItemType::Food, "FOOD"}, {ItemType::Gem, "GEM"}, {ItemType::Accessory, "ACC"},
        {ItemType::Egg, "EGG"},   {ItemType::Etc, "ETC"}, {ItemType::War, "WAR"},
    };
    auto seller = sellers.find(kind);
    if (seller == sellers.end()) return {};
    std::vector<const ItemFacts*> goods;
    for (auto& [no, facts] : catalogue())
        if (facts.sellerType == seller->second || (kind == ItemType::War && no == ItemNo::energyDrink))
            goods.push_back(&facts);

    if (kind == ItemType::Egg) std::reverse(goods.begin(), goods.end());
    if (kind == ItemType::War)
        std::stable_sort(goods.begin(), goods.end(),
                         [](auto* one, auto* other) { return one->shopOrder < other->shopOrder; });
    constexpr size_t accessoriesShown = 6;
    while (kind == ItemType::Accessory && goods.size() > accessoriesShown)
        goods.erase(goods.begin() + randomInt(0, static_cast<int>(goods.size()) - 1));

    List items;
    for (const ItemFacts* good : goods) items.push_back(of(*good));
    if (kind == ItemType::Etc) items.push_back(of(allElements()));
    return items;
}

// --- the player's bags ------------------------------------------------------------------------------

namespace {

// The settings mark what is new in the player's bag: "f12" a food, "showNewFood" any.
struct Bag {
    const Inventory* stacks = nullptr;
    char sign = 0;
    const char* badge = nullptr;
};

Bag bagOf(ItemType kind) {
    switch (kind) {
    case ItemType::Food: return {&Inventory::food, 'f', "showNewFood"};
    case ItemType::Gem: return {&Inventory::gems, 'g', "showNewGem"};
    case ItemType::Accessory: return {nullptr, 'a', "showNewAcc"};
    case ItemType::Egg: return {&Inventory::eggs, 'd', "showNewEgg"};
    case ItemType::Etc: return {&Inventory::etcs, 'e', "showNewEtc"};
    case ItemType::Dungeon: return {&Inventory::dungeon};
    case ItemType::War: return {&Inventory::war};
    case ItemType::Tower: return {&Inventory::tower};
    case ItemType::AccessoryTotal:
    case ItemType::Other: break;
    }
    return {};
}

// Summons of raids, which lists of the bag leave out.
bool isHidden(int etc) { return etc == ItemNo::firstSummons || etc == ItemNo::secondSummons; }

void markNew(ItemType kind, int no) {
    if (kind != ItemType::Accessory) settings::set("showNewBag", 1);
    Bag bag = bagOf(kind);
    if (bag.badge && !(kind == ItemType::Etc && isHidden(no))) {
        settings::set(bag.sign + std::to_string(no), 1);
        settings::set(bag.badge, 1);
    }
    settings::flush();
}

// What else happens when an item of the player's is used.
struct Use {
    ItemType kind;
    int no;  // 0: any
    const char* quest;
    const char* sound;
};
constexpr Use uses[] = {
    {ItemType::Food, 1, "EF", nullptr},         {ItemType::Food, 2, "SF", nullptr},
    {ItemType::Food, 3, "FF", nullptr},         {ItemType::Food, 4, "WF", nullptr},
    {ItemType::Food, 0, nullptr, "feed.mp3"},   {ItemType::Gem, 0, nullptr, "addGem.mp3"},
    {ItemType::Etc, 18, "DP", "dragonPut.mp3"}, {ItemType::Etc, 16, nullptr, "cure.mp3"},
};

void tellOfUse(ItemType kind, int no) {
    for (const Use& use : uses) {
        if (use.kind != kind || (use.no != 0 && use.no != no)) continue;
        if (use.quest) Quest::updateQuestStatus(use.quest);
        if (use.sound) SoundManager::getInstance()->playEffect(use.sound);
    }
}

}  // namespace

Item::List Item::dragonEggs() {
    return db::list("Item::getUserItem2",
                    "SELECT D_NO, D_CNT, D_NAME, D_COMMENT FROM TB_GET_EGGS JOIN TB_DRAGONS_NEW USING (D_NO) "
                    "WHERE D_NO > 0 AND D_CNT > 0 ORDER BY D_NO",
                    [](const db::Row& row) {
                        return Ref(of({.no = row.integer(0),
                                       .name = row.text(2),
                                       .comment = row.text(3),
                                       .type = "EGG",
                                       .status = "EGG",
                                       .photoUrl = row.text(0)},
                                      row.integer(1)));
                    });
}

Item::List Item::getUserItem(ItemType kind) {
    const db::Op op = "Item::getUserItem1";
    switch (kind) {
    case ItemType::Food: return owned(Inventory::food.stacks(op));
    case ItemType::Gem: return owned(Inventory::gems.stacks(op));
    case ItemType::War: return owned(Inventory::war.stacks(op));
    case ItemType::Accessory: return getUserAccList();
    case ItemType::AccessoryTotal: return owned(freeAccessories());
    case ItemType::Etc: {
        List items = owned(Inventory::etcs.stacks(op));
        std::erase_if(items, [](const Ref<Item>& item) { return isHidden(item->getNo()); });
        return items;
    }
    case ItemType::Egg: {
        List items;
        for (Stack stack : Inventory::eggs.stacks(op)) {
            auto found = catalogue().find(stack.no);
            if (stack.no > 0 || found == catalogue().end()) continue;
            Item* egg = items.emplace_back(of(found->second, stack.count));
            egg->facts.type = "EGG";
            egg->facts.price = 0;
            egg->facts.photoUrl = std::to_string(stack.no);
            egg->facts.sellerType.clear();
        }
        for (const Ref<Item>& egg : dragonEggs()) items.push_back(egg);
        return items;
    }
    default: return {};
    }
}

// What is held of an item, if any.
Item* Item::heldIn(const Inventory& bag, const db::Op& op, int no) {
    Item* item = getItemByNo(no);
    if (item) item->count = bag.count(op, no);
    return item && item->count > 0 ? item : nullptr;
}

Item* Item::getMyEtcItem(int no) { return heldIn(Inventory::etcs, "Item::getMyEtcItem", no); }

const Inventory* Item::getBag(int no) {
    const Item* item = getItemByNo(no);
    return item ? bagOf(item->getItemType()).stacks : nullptr;
}

int Item::getItemInfo(int no) { return Inventory::etcs.count("Item::getItemInfo", no); }

Item* Item::getUsableFoodForType(std::string_view elements) {
    const ItemFacts* best = nullptr;
    for (Stack stack : Inventory::food.stacks("Item::getUsableFoodForType")) {
        auto food = catalogue().find(stack.no);
        if (food != catalogue().end() && food->second.type.find(elements) != std::string::npos &&
            (!best || food->second.price > best->price))
            best = &food->second;
    }
    return best ? of(*best) : nullptr;
}

bool Item::updateUserItem(ItemType kind, int no, int change, const std::string& reason) {
    db::Scope scope;
    if (change < 0) tellOfUse(kind, no);

    int64_t total = 0;  // as the log has it: 0 for the first of its number
    if (kind == ItemType::Accessory) {
        if (!changeAccessories(no, change)) return false;
        total = change <= 0;
    } else if (const Inventory* bag = bagOf(kind).stacks) {
        auto before = bag->change("Item::updateUserItem1", no, change);
        if (!before) return false;
        if (*before > 0) total = int64_t{*before} + 1;
    }

    bool isEgg = kind == ItemType::Egg, honor = false;
    if (isEgg && change > 0) {
        updateDragonBook(1, no);
        honor = Honor::updateMyHonor(Honor::ofEggs);
    }
    if (!logMovement("Item::updateUserItem3", {.type = isEgg ? "EGG" : "ITEM",
                                               .no = no,
                                               .count = change,
                                               .usage = change > 0 ? "GET" : "USE",
                                               .total = total,
                                               .reason = reason}) ||
        !scope.commit())
        return false;
    if (total == 0) markNew(kind, no);
    if (honor) screenHooks.honorReached(Honor::ofEggs);
    return true;
}

bool Item::updateUserItemByNo(int no, int change, const std::string& reason) {
    if (Item* item = getItemByNo(no)) return updateUserItem(item->getItemType(), no, change, reason);
    screenHooks.tell({format("Item number error\nItem No: %d doesn't exist", no)});
    return false;
}

bool Item::removeMyEtcItem(int no) { return Inventory::etcs.remove("Item::removeMyEtcItem", no); }

// --- level items used, repairs ----------------------------------------------------------------------

int Item::loadLvUpCnt() { return db::value("Item::loadLvUpCnt", "SELECT UP_CNT FROM TB_USER", 0); }

bool Item::updateLvUpCnt(int more) {
    return db::exec("Item::updateLvUpCnt",
                    "UPDATE TB_USER SET UP_CNT = CASE ?1 WHEN 0 THEN 0 ELSE UP_CNT + ?1 END", more);
}

int Item::loadLvDownCnt() { return db::value("Item::loadLvDownCnt", "SELECT DOWN_CNT FROM TB_USER", 0); }

bool Item::updateLvDownItemCount(int more) {
    return db::exec("Item::updateLvDownItemCount", "UPDATE TB_USER SET DOWN_CNT = DOWN_CNT + ?", more);
}

bool Item::initLvDownItemCount() {
    return db::exec("Item::initLvDownItemCount", "UPDATE TB_USER SET DOWN_CNT = 0");
}

void Item::removeWrongFoodItems() {
    constexpr db::Sql repairs[] = {
        "DELETE FROM TB_USED_ITEMS WHERE ITEM_NO < 0",  "DELETE FROM TB_ETCS WHERE ITEM_CNT < 0",
        "DELETE FROM TB_USED_ITEMS WHERE ITEM_CNT < 0", "DELETE FROM TB_GET_EGGS WHERE D_CNT < 0",
        "DELETE FROM TB_USED_GEMS WHERE ITEM_CNT < 0",
    };
    for (db::Sql repair : repairs) (void)db::exec("Item::removeWrongFoodItems", repair);
}

void Item::removeChooItems() {
    (void)db::exec("Item::removeChooItems", "DELETE FROM TB_ETCS WHERE ITEM_NO IN (295, 296, 297)");
}
