#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Catalogue.h"

// --- small bags of single modes ---------------------------------------------------------------------

int Item::getMyDungeonItemCnt(int no) { return Inventory::dungeon.count("Item::getMyDungeonItemCnt", no); }

void Item::updateMyDungeonList(int change, int no) {
    (void)Inventory::dungeon.add("Item::updateMyDungeonList", no, change);
}

void Item::removeMyDungeonItem(int no) { (void)Inventory::dungeon.remove("Item::removeMyDungeonItem", no); }

Item* Item::getMyTowerItem(int no) { return heldIn(Inventory::tower, "Item::getMyTowerItem", no); }
Item* Item::getMazeItemByNo(int no) { return heldIn(Inventory::skyMaze, "Item::getMazeItemByNo", no); }

void Item::resetGhostWater() { (void)Inventory::tower.empty("Item::resetGhostWater"); }

Item::List Item::getItemForSkyMaze() {
    List items;
    for (int no : {423, 424})
        if (Item* item = getMyEtcItem(no)) items.push_back(item);
    return items;
}

Item::List Item::getMazeItem() { return owned(Inventory::skyMaze.stacks("Item::getMazeItem")); }

void Item::updateMazeItem(int no, int change, bool use) {
    const db::Op op = "Item::updateMazeItem";
    std::optional<int> held;
    if (!Inventory::skyMaze.read(op, no, held)) return;
    int64_t left = int64_t{held.value_or(0)} + (use && held ? -1 : change);
    (void)(left > 0 ? Inventory::skyMaze.add(op, no, use && held ? -1 : change)
                    : Inventory::skyMaze.remove(op, no));
}

int Item::loadMinigameItem(int no) { return Inventory::minigame.count("Item::loadMinigameItem", no); }

bool Item::updateMinigameItem(int no, int change) {
    return Inventory::minigame.add("Item::updateMinigameItem", no, change);
}

int Item::loadEggPiece(int egg, int piece) {
    return db::value("Item::loadEggPiece",
                     "SELECT CASE ? WHEN 1 THEN PIECE_1 WHEN 2 THEN PIECE_2 WHEN 3 THEN PIECE_3 "
                     "WHEN 4 THEN PIECE_4 WHEN 5 THEN PIECE_5 ELSE 0 END FROM TB_EGG_PIECE WHERE EGG_NO = ?",
                     0, piece, egg);
}

bool Item::updateEggPiece(int egg, int piece, int change) {
    return EggPiece::updateMyEggPiece(egg, piece, change);
}

bool Item::insertEggPieceCode(int egg, int piece, const std::string& code) {
    return db::exec("Item::insertEggPieceCode",
                    "INSERT INTO TB_EGGPIECE_CODE (EGG_NO, PIECE_NO, CODE_TEXT) VALUES (?, ?, ?)", egg, piece,
                    code);
}

// --- the food sale of the day -----------------------------------------------------------------------

int Item::getFoodSaleDate() {
    return db::value("Item::getFoodSaleDate", "SELECT DATE FROM TB_FOOD_SALE", -1);
}

std::optional<Item::FoodSale> Item::getFoodSaleData() {
    std::optional<FoodSale> sale;
    (void)db::each("Item::getFoodSaleData", "SELECT SALE_ITEM_NO, SALE_AMOUNT FROM TB_FOOD_SALE",
                   [&](const db::Row& row) {
                       sale = FoodSale{row.integer(0), row.integer(1)};
                   });
    return sale;
}

void Item::updateFoodSaleDate(int no, int amount) {
    const db::Op op = "Item::updateFoodSaleDate";
    db::Scope scope;
    (void)(db::exec(op, "DELETE FROM TB_FOOD_SALE") &&
           db::exec(op, "INSERT INTO TB_FOOD_SALE (SALE_ITEM_NO, SALE_AMOUNT, DATE) VALUES (?, ?, ?)", no,
                    amount, Util::today()) &&
           scope.commit());
}

// --- the wandering merchant -------------------------------------------------------------------------

bool Item::updateWonderSellerDataSet(const Reply& rows) {
    static const CatalogueTable table("TB_WONDER_SELLER_INFO", {{"ITEM_NO"},
                                                                {"STATUS", CatalogueTable::Text},
                                                                {"BUY_COUNT"},
                                                                {"SELL_COUNT"},
                                                                {"SELL_PRICE"},
                                                                {"FRIENDLY_RATE"}});
    return table.store("Item::updateWonderSellerDataSet", rows);
}

// Of what acts on dragons, the merchant offers a friend only the best of its kind.
Item::List Item::offeredByMerchant() {
    auto friendly = UserStatus::getFriendlyRate();
    List offers;
    // max() picks the row that the other columns come from. Rates are texts: "9" is more than "10".
    if (!db::each(
            "Item::getWSItems1",
            "SELECT ITEM_NO, BUY_COUNT, SELL_COUNT, SELL_PRICE, FRIENDLY_RATE, max(D_RATE), "
            "instr(' D_DEF D_ATT D_HP D_CHARM_GOLD D_CHARM_STUN D_CHARM_EXP ', ' ' || D_STATUS || ' ') "
            "AS best FROM TB_WONDER_SELLER_INFO JOIN TB_ITEMS_NEW USING (ITEM_NO) "
            "WHERE STATUS IN ('BOTH', 'BUY') AND FRIENDLY_RATE <= ? "
            "GROUP BY best, CASE best WHEN 0 THEN ITEM_NO END ORDER BY best = 0, best, ITEM_NO",
            [&](const db::Row& row) {
                auto found = catalogue().find(row.integer(0));
                if (found == catalogue().end()) return;
                Item* offer = offers.emplace_back(of(found->second));
                offer->terms = {row.integer(1), row.integer(2), row.integer(3), row.integer(4)};
            },
            friendly.empty() ? 0 : friendly[0].rate))
        offers.clear();
    return offers;
}

Item::List Item::wantedByMerchant() {
    std::map<int, Terms> wanted;
    if (!db::each(
            "Item::getWSItems2",
            "SELECT ITEM_NO, BUY_COUNT, SELL_COUNT, SELL_PRICE, FRIENDLY_RATE "
            "FROM TB_WONDER_SELLER_INFO WHERE STATUS IN ('BOTH', 'SELL')",
            [&](const db::Row& row) {
                wanted[row.integer(0)] = {row.integer(1), row.integer(2), row.integer(3), row.integer(4)};
            }))
        return {};
    List items;
    for (ItemType kind : {ItemType::Food, ItemType::Gem, ItemType::AccessoryTotal, ItemType::Etc})
        for (const Ref<Item>& item : getUserItem(kind)) {
            auto terms = wanted.find(item->getNo());
            if (terms == wanted.end() || (kind == ItemType::Food && item->getStatus() != "D_FOOD")) continue;
            item->terms = terms->second;
            item->facts.price = catalogue().at(item->getNo()).price;
            items.push_back(item);
        }
    return items;
}

Item::List Item::getWSItems(WSItemType kind) {
    return kind == WSItemType::Offered ? offeredByMerchant() : wantedByMerchant();
}

// --- the guild --------------------------------------------------------------------------------------

bool Item::updateGuildItemDataSet(const Reply& rows) {
    static const CatalogueTable table(
        "TB_GUILD_SHOP",
        {{"ITEM_NO"}, {"ITEM_NAME", CatalogueTable::Text}, {"BUY_COUNT"}, {"GUILD_LEVEL"}, {"PRICE"}});
    return table.store("Item::updateGuildItemDataSet", rows);
}

Item::List Item::getGuildItems() {
    List goods;
    (void)db::each("Item::getGuildItems",
                   "SELECT ITEM_NO, ITEM_NAME, PRICE, BUY_COUNT, GUILD_LEVEL FROM TB_GUILD_SHOP "
                   "ORDER BY GUILD_LEVEL, ITEM_NO",
                   [&](const db::Row& row) {
                       auto found = catalogue().find(row.integer(0));
                       if (found == catalogue().end()) return;
                       Item* item = goods.emplace_back(of(found->second));
                       item->facts.name = row.text(1);
                       item->facts.price = row.integer(2);
                       item->terms.buyCount = row.integer(3);
                       item->terms.guildLevel = row.integer(4);
                   });
    return goods;
}

Item::List Item::getAbleList() {
    List items = dragonEggs();
    for (const Ref<Item>& egg : items) egg->listKind = 'D';
    std::vector<Stack> taken =
        db::list("Item::getAbleList",
                 "SELECT ITEM_NO, ITEM_CNT FROM TB_ETCS JOIN TB_GUILD_STORAGE_LIST USING (ITEM_NO) "
                 "WHERE ITEM_CNT > 0 ORDER BY ITEM_NO",
                 [](const db::Row& row) {
                     return Stack{row.integer(0), row.integer(1)};
                 });
    for (const Ref<Item>& item : owned(taken)) {
        item->listKind = 'I';
        items.push_back(item);
    }
    return items;
}
