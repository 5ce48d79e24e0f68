#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/World/Catalogue.h"

#include <algorithm>

// --- accessories ------------------------------------------------------------------------------------

namespace {

struct Piece {
    int no;
    bool worn;
    Item::Ability ability;
    double value;
    int grade;
};

// A restored state can hold any number.
Item::Ability abilityOf(int stored) {
    return stored >= Item::Attack && stored <= Item::HitPoints ? Item::Ability(stored) : Item::NoAbility;
}

// All that the player has, by tag, read anew only when something was written: a list of dragons asks for
// those of each.
const std::map<int, Piece>& pieces() {
    static Kept<std::map<int, Piece>, db::state> all([](std::map<int, Piece>& into) {
        return db::each("Item::pieces",
                        "SELECT ITEM_TAG, ITEM_NO, ITEM_RATE, ADD_ABILITY, CUR_VALUE, GRADE "
                        "FROM TB_ACCESSORIES LEFT JOIN TB_ENCHANT_ITEM USING (ITEM_TAG) "
                        "WHERE ITEM_NO > 0 AND ITEM_CNT > 0",
                        [&](const db::Row& row) {
                            into[row.integer(0)] = {row.integer(1), row.integer(2) != 0,
                                                    abilityOf(row.integer(3)), row.real(4), row.integer(5)};
                        });
    });
    return *all;
}

Piece piece(int tag) {
    auto found = pieces().find(tag);
    return found == pieces().end() ? Piece{} : found->second;
}

// A tag is given again after its piece has gone, and must not bring back what the old piece had.
bool forgetLostEnchants(const db::Op& op) {
    return db::exec(op, "DELETE FROM TB_ITEM_ENCHANT_INFO "
                        "WHERE ITEM_TAG NOT IN (SELECT ITEM_TAG FROM TB_ACCESSORIES)") &&
           db::exec(op, "DELETE FROM TB_ENCHANT_ITEM "
                        "WHERE ITEM_TAG NOT IN (SELECT ITEM_TAG FROM TB_ACCESSORIES)");
}

// The pieces that have nothing of their own: those can be counted, and sold by their number.
#define PLAIN_PIECES                                                                                         \
    "ITEM_RATE = 0 AND ITEM_TAG NOT IN (SELECT ITEM_TAG FROM TB_ENCHANT_ITEM WHERE GRADE > 0)"

bool isEyePiece(const Item* item) { return item->getStatus() == "Temp"; }

}  // namespace

Item::List Item::getUserAccList() {
    List items;
    for (auto& [tag, piece] : pieces()) {
        auto found = catalogue().find(piece.no);
        if (found == catalogue().end()) continue;
        Item* item = items.emplace_back(owned(found->second, 1));
        item->tag = tag;
        item->worn = piece.worn;
    }
    return items;
}

Item* Item::getMyAccItem(int tag) {
    Piece one = piece(tag);
    Item* item = getItemByNo(one.no);
    if (!item || one.no == 0) return nullptr;
    item->count = 1;
    item->tag = tag;
    item->worn = one.worn;
    return item;
}

int Item::getLastAccItemTag() {
    return db::value("Item::getLastAccItemTag", "SELECT max(ITEM_TAG) FROM TB_ACCESSORIES", 0);
}

int Item::checkAccFull() { return db::value("Item::checkAccFull", "SELECT count(*) FROM TB_ACCESSORIES", 0); }

std::vector<Stack> Item::freeAccessories() {
    return db::list("Item::getUserItem3",
                    "SELECT ITEM_NO, sum(ITEM_CNT) FROM TB_ACCESSORIES WHERE ITEM_CNT > 0 AND " PLAIN_PIECES
                    " GROUP BY ITEM_NO ORDER BY min(ITEM_TAG)",
                    [](const db::Row& row) {
                        return Stack{row.integer(0), row.integer(1)};
                    });
}

// The newest go first.
bool Item::changeAccessories(int no, int change) {
    const db::Op op = "Item::updateUserItem2";
    if (change <= 0)
        return db::exec(op,
                        "DELETE FROM TB_ACCESSORIES WHERE ITEM_TAG IN (SELECT ITEM_TAG FROM TB_ACCESSORIES "
                        "WHERE ITEM_NO = ? AND " PLAIN_PIECES " ORDER BY ITEM_TAG DESC LIMIT ?)",
                        no, -int64_t{change}) &&
               forgetLostEnchants(op);

    auto held = db::find<int>("Item::updateUserItem1", "SELECT count(*) FROM TB_ACCESSORIES");
    if (!held) return false;
    if (int64_t{*held} + change > mostAccessories) {
        screenHooks.notice("accFullCommentMsg");
        return false;
    }
    for (int i = 0; i < change; ++i)
        if (!db::exec(op, "INSERT INTO TB_ACCESSORIES (ITEM_NO, ITEM_CNT, ITEM_RATE) VALUES (?, 1, 0)", no))
            return false;
    return true;
}

bool Item::updateUserAccList(int count, int tagOrNo) {
    const db::Op op = "Item::updateUserAccList";
    db::Scope scope;
    if (!deleteAccItem()) return false;
    bool existing = count == 0 || count == -1;
    return (existing
                ? db::exec(op,
                           "UPDATE TB_ACCESSORIES SET ITEM_CNT = ITEM_CNT + ?, ITEM_RATE = 0 "
                           "WHERE ITEM_TAG = ?",
                           count, tagOrNo)
                : db::exec(op, "INSERT INTO TB_ACCESSORIES (ITEM_CNT, ITEM_NO, ITEM_RATE) VALUES (?, ?, 0)",
                           count, tagOrNo)) &&
           scope.commit();
}

bool Item::deleteAccItem() {
    const db::Op op = "Item::deleteAccItem";
    db::Scope scope;
    return db::exec(op, "DELETE FROM TB_ACCESSORIES WHERE ITEM_CNT <= 0") && forgetLostEnchants(op) &&
           scope.commit();
}

bool Item::removeUserItemByTag(int tag) {
    const db::Op op = "Item::removeUserItemByTag";
    db::Scope scope;
    return db::exec(op, "DELETE FROM TB_ACCESSORIES WHERE ITEM_TAG = ?", tag) && forgetLostEnchants(op) &&
           scope.commit();
}

// --- enchanting -------------------------------------------------------------------------------------

constexpr int attackStone = 208, defenceStone = 209, hitPointStone = 210;

Item::Ability Item::getEnchantedType(int tag) { return piece(tag).ability; }
double Item::getEnchantedValue(int tag) { return piece(tag).value; }
int Item::getEnchantedGrade(int tag) { return piece(tag).grade; }

std::string Item::getEnchantment(int tag) {
    constexpr const char* names[] = {"", "ATT", "DEF", "HP"};
    Piece enchanted = piece(tag);
    return enchanted.grade ? text("accPlus", names[enchanted.ability], enchanted.value) : "";
}

bool Item::updateEnchantedItemInfo(int tag, int stone, double value, int grade) {
    Ability ability = abilityOf(stone);  // gifts name either
    if (!ability) ability = stone == attackStone ? Attack : stone == defenceStone ? Defence : HitPoints;
    return db::exec("Item::updateEnchantedItemInfo",
                    "INSERT OR REPLACE INTO TB_ENCHANT_ITEM (ITEM_TAG, ADD_ABILITY, CUR_VALUE, GRADE) "
                    "VALUES (?, ?, ?, ?)",
                    tag, ability, value, grade);
}

bool Item::insertEnchantItem(int tag, int no, double previous) {
    return db::exec("Item::insertEnchantItem",
                    "INSERT OR REPLACE INTO TB_ITEM_ENCHANT_INFO "
                    "(ITEM_TAG, ITEM_NO, RETRY_COUNT, PREV_VALUE, OK_CLICKED) VALUES (?, ?, 0, ?, 0)",
                    tag, no, previous);
}

bool Item::updateRetryCount(int tag) {
    return db::exec("Item::updateRetryCount",
                    "UPDATE TB_ITEM_ENCHANT_INFO SET RETRY_COUNT = RETRY_COUNT + 1 WHERE ITEM_TAG = ?", tag);
}

bool Item::updateOkBtnClicked(int tag) {
    return db::exec("Item::updateOkBtnClicked",
                    "UPDATE TB_ITEM_ENCHANT_INFO SET OK_CLICKED = 1, RETRY_COUNT = 0 WHERE ITEM_TAG = ?",
                    tag);
}

std::optional<Item::Attempt> Item::loadOkBtnClicked() {
    std::optional<Attempt> last;
    (void)db::each("Item::loadOkBtnClicked",
                   "SELECT ITEM_TAG, ITEM_NO, RETRY_COUNT, PREV_VALUE FROM TB_ITEM_ENCHANT_INFO "
                   "WHERE OK_CLICKED = 0 ORDER BY ITEM_TAG",
                   [&](const db::Row& row) {
                       last = Attempt{row.integer(0), row.integer(1), row.integer(2), row.real(3)};
                   });
    return last;
}

// By what they act on, the best of each first.
static void sortByEffect(Item::List& items) {
    auto effect = [](const Ref<Item>& item) {
        return std::pair(item->getStatus(), std::to_string(item->getRate()));
    };
    std::stable_sort(items.begin(), items.end(),
                     [&](auto& one, auto& other) { return effect(one) > effect(other); });
}

Item::List Item::loadParticleList(int kind) {
    List stones;
    for (int stone : {attackStone, defenceStone, hitPointStone})
        if (kind < 1 || kind > 3 || stone == attackStone + kind - 1)
            if (Item* held = getMyEtcItem(stone)) stones.push_back(held);
    sortByEffect(stones);
    return stones;
}

Item::List Item::getMyItemEnchant() {
    List gems = getUserItem(ItemType::Gem), eyePieces = getUserItem(ItemType::Etc);
    std::erase_if(gems, [](const Ref<Item>& gem) {
        int no = gem->getNo();
        const std::string& status = gem->getStatus();
        bool isBest = no == 162 || no == 165 || no == 168;
        return no > 168 || isBest || (status != "D_ATT" && status != "D_DEF" && status != "D_HP");
    });
    std::erase_if(eyePieces, [](const Ref<Item>& etc) { return etc->getNo() > 204 || !isEyePiece(etc); });
    gems.insert(gems.end(), eyePieces.begin(), eyePieces.end());
    return gems;
}

Item::List Item::getMyMixGemEnchant(int gem) {
    Ref<Item> improved = getItemByNo(gem);
    if (!improved || improved->getItemType() != ItemType::Gem) return {};
    List gems = getUserItem(ItemType::Gem);
    std::erase_if(gems, [&](const Ref<Item>& other) {
        return other->getStatus() != improved->getStatus() || other->getRate() > improved->getRate();
    });
    return gems;
}

// --- gems in a dragon, eye pieces -------------------------------------------------------------------

bool Item::updateGem(int dragonTag, int gem, int slot) {
    constexpr db::Sql slots[] = {
        "UPDATE TB_MYDRAGONS SET D_GEM1 = ? WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_GEM2 = ? WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_GEM3 = ? WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_GEM4 = ? WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_GEM5 = ? WHERE D_TAG = ?",
    };
    return db::exec("Item::updateGem", slots[slot >= 0 && slot < 4 ? slot : 4], gem, dragonTag);
}

Item::List Item::getMyDrinkItemList() {
    List drinks = getUserItem(ItemType::Etc);
    std::erase_if(drinks, [](const Ref<Item>& item) { return !isEyePiece(item); });
    sortByEffect(drinks);
    return drinks;
}

int Item::getDrinkNo(int kind, int grade) {
    if (grade == 5) return 189;
    int first = grade == 6 ? 190 : grade == 7 ? 195 : grade == 8 ? 200 : 304;
    return first + (kind >= 1 && kind <= 4 ? kind - 1 : 4);
}

bool Item::replaceDrink(int no) {
    Ref<Item> drink = getItemByNo(no);
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    if (!drink || !dragon) return false;
    db::Scope scope;
    if (!updateUserItemByNo(no, -1)) return false;
    dragon->setAcc(1, drink->getRate());
    dragon->setAcc(2, drink->getfRate() * 100 + drinkUses);
    dragon->updateMyEyePieceUsage(0);
    return scope.commit();
}
