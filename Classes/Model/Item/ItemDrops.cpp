#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonFolds.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Item/Item.h"

#include <span>

// --- what beaten monsters leave ---------------------------------------------------------------------

namespace {

// Items by place; the first is the stone of the field's element.
constexpr int forest[] = {11, 49, 50, 51, 52, 86, 89, 81, 5, 8, 57, 63, 69};
constexpr int beach[] = {12, 49, 50, 51, 52, 86, 89, 5, 6, 9, 64, 57, 69};
constexpr int fireMountain[] = {13, 49, 50, 51, 52, 86, 89, 81, 9, 6, 58, 63, 77};
constexpr int snowMountain[] = {14, 49, 50, 51, 52, 86, 89, 6, 82, 10, 58, 64, 77};
constexpr int skyCastle[] = {14, 49, 50, 51, 52, 86, 89, 6, 7, 83, 59, 65, 73};
constexpr int rainbowField[] = {84, 49, 50, 51, 52, 86, 89, 7,  10, 83, 59, 65, 69,
                                73, 77, 34, 37, 46, 60, 66, 70, 74, 78, 35, 38, 47,
                                61, 67, 71, 75, 79, 36, 39, 48, 62, 68, 72, 76, 80};
constexpr int dungeons[] = {87, 49, 50, 51, 52, 86, 89, 92, 34, 37, 46, 35, 38, 47, 36, 39,
                            48, 60, 66, 70, 74, 78, 61, 67, 71, 75, 79, 62, 68, 72, 76, 80};

// Of so many places from a first on, one is taken.
struct Share {
    int weight, first, places;
};
constexpr Share plain[] = {{20, 0, 1}, {10, 1, 6}, {9, 7, 3}, {1, 10, 3}};
constexpr Share rainbow[] = {
    {24000, 0, 1}, {10000, 1, 6}, {1530, 7, 3}, {2295, 15, 3}, {867, 23, 3},
    {408, 31, 3},  {450, 18, 5},  {315, 26, 5}, {135, 34, 5},
};
constexpr Share dungeon[] = {
    {45500, 8, 3}, {19250, 11, 3}, {5250, 14, 3}, {19500, 17, 5}, {8250, 22, 5}, {2250, 27, 5},
};
constexpr Share treeDungeon[] = {
    {45500, 8, 3}, {19250, 11, 3}, {5250, 14, 3}, {5000, 7, 1}, {16250, 17, 5}, {6875, 22, 5}, {1875, 27, 5},
};

struct Field {
    std::string_view code;
    std::span<const int> items;
    std::span<const Share> shares;
};
constexpr Field fields[] = {
    {"F", forest, plain},        {"S", beach, plain},       {"FM", fireMountain, plain},
    {"WT", snowMountain, plain}, {"ST", skyCastle, plain},  {"R", rainbowField, rainbow},
    {"GD", dungeons, dungeon},   {"AD", dungeons, dungeon}, {"TD", dungeons, treeDungeon},
};

const Field* fieldOf(std::string_view code) {
    for (const Field& field : fields)
        if (field.code == code) return &field;
    return nullptr;
}

}  // namespace

int Item::getMonsterItems(std::string_view code) {
    const Field* field = fieldOf(code);
    if (!field) return 1;
    const Share& share = drawWeighted(field->shares);
    return field->items[static_cast<size_t>(share.first + randomInt(0, share.places - 1))];
}

int Item::getAdventureRandomItemNo(const std::string& code) {
    return fieldOf(code) ? getMonsterItems(code) : Random::getInstance()->getRandomNumber(code);
}

// --- eggs -------------------------------------------------------------------------------------------

Item* Item::getRandomEgg(EggDraw draw, std::string_view element, int special) {
    std::vector<int> dragons = db::list(
        "Item::getRandomEgg",
        "SELECT D_NO FROM TB_DRAGONS_NEW WHERE "
        "CASE ?1 WHEN 1 THEN D_TYPE = ?2 AND D_ELEMENT_BLOCK = 0 "
        "WHEN 2 THEN D_REGG_BLOCK = 0 WHEN 3 THEN D_EGGCOMB_BLOCK = 0 "
        "ELSE D_TYPE = ?2 AND D_ADVENTURE_BLOCK = 0 AND "
        "(D_SPECIAL = ?3 OR (?3 = -1 AND D_NO NOT IN (1, 21))) END",
        [](const db::Row& row) { return row.integer(0); }, draw, element, special);
    if (Market::current().isSmall)
        std::erase_if(dragons, [](int no) { return !Dragon::isInSmallEdition(no); });
    return dragons.empty() ? nullptr : getEggByNo(pick(dragons));
}

Item* Item::getEggByNo(int no) {
    Item* egg = create();
    if (const Dragon* dragon = Dragon::getDragon(no)) {
        egg->facts = {.no = no, .name = dragon->getName(), .type = dragon->getTypeStr()};
        egg->special = dragon->getSpecial();
    }
    return egg;
}

int Item::getMyItemEggCnt(int dragon) { return Inventory::eggs.count("Item::getMyItemEggCnt", dragon); }

bool Item::updateEggGet(int dragon) {
    return db::exec("Item::updateEggGet", "UPDATE TB_DRAGON_BOOK SET D_EGG_GET = 1 WHERE D_NO = ?",
                    bookPage(dragon));
}

// --- capsules and secret boxes ----------------------------------------------------------------------

// Those of the catalogue that pass.
template<class F> static std::vector<const ItemFacts*> itemsWhere(F passes) {
    std::vector<const ItemFacts*> found;
    for (auto& [no, facts] : Item::catalogue())
        if (passes(facts)) found.push_back(&facts);
    return found;
}

static bool isCapsule(const ItemFacts& facts) { return facts.photoUrl == "94"; }

Item* Item::getRandomCashItem(bool better) {
    auto prizes =
        itemsWhere([&](const ItemFacts& facts) { return facts.status == (better ? "Cash2" : "Cash"); });
    return prizes.empty() ? nullptr : of(*pick(prizes));
}

int Item::getRandomCapsule() {
    auto capsules = itemsWhere(isCapsule);
    if (capsules.empty()) return 0;
    return pick(capsules)->no;
}

Item* Item::getItemByDRATE(int dragon) {
    auto fitting =
        itemsWhere([&](const ItemFacts& facts) { return isCapsule(facts) && facts.rate == dragon; });
    return fitting.empty() ? nullptr : of(*fitting[0]);
}

int Item::getCapsuleItemNo(int dragon) {
    auto fitting =
        itemsWhere([&](const ItemFacts& facts) { return facts.status == "AE" && facts.rate == dragon; });
    if (fitting.empty()) return 0;
    return fitting[0]->no;
}

int Item::getCapsuleDragonNo(int no) {
    Item* item = getItemByNo(no);
    return item ? item->getRate() : 0;
}
