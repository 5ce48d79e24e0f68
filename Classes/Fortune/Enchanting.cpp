#include "Classes/Fortune/Enchanting.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>
#include <cmath>

namespace enchanting {

// --- which becomes which: what stands below it ------------------------------------------------------------

static constexpr int gems[][3] = {{5, 8, 81},      {6, 9, 82},      {7, 10, 83},
                                  {37, 34, 46},    {38, 35, 47},    {39, 36, 48},
                                  {160, 163, 166}, {161, 164, 167}, {162, 165, 168}};
static constexpr int juice = 189;  // becomes any of the first row
static constexpr int drinks[][5] = {{190, 191, 192, 193, 194},
                                    {195, 196, 197, 198, 199},
                                    {200, 201, 202, 203, 204},
                                    {304, 305, 306, 307, 308}};
static constexpr int essences[] = {152, 150, 148, 177, 156};  // for the first two rows, by column
static constexpr int dew = 302;                               // for the third

struct Position {
    size_t row, column;
};
template<class Table> static std::optional<Position> find(const Table& table, int item) {
    for (size_t row = 0; row < std::size(table); ++row)
        for (size_t column = 0; column < std::size(table[row]); ++column)
            if (table[row][column] == item) return Position{row, column};
    return {};
}
template<class Table> static int below(const Table& table, int item) {
    auto at = find(table, item);
    return at && at->row + 1 < std::size(table) ? table[at->row + 1][at->column] : 0;
}

int resultOf(const Item& thing, int material) {
    int no = thing.getNo();
    if (no != juice) return below(gems, no) + below(drinks, no);
    auto essence = std::ranges::find(essences, material);
    return essence == std::end(essences) ? 0 : drinks[0][essence - essences];
}

// --- what there is to choose from -------------------------------------------------------------------------

Item::List improvable() {
    Item::List things = Item::getMyItemEnchant();
    std::erase_if(things, [](const Ref<Item>& thing) { return !resultOf(*thing, essences[0]); });
    return things;
}

static bool goesWith(const Item& drink, int material) {
    if (drink.getNo() == juice) return std::ranges::count(essences, material);
    auto at = find(drinks, drink.getNo());
    return at && material == (at->row < 2 ? essences[at->column] : dew);
}

Item::List materialsFor(const Item& thing) {
    Item::List materials;
    if (find(gems, thing.getNo())) {
        materials = Item::getMyMixGemEnchant(thing.getNo());
        std::erase_if(materials, [](const Ref<Item>& gem) { return !find(gems, gem->getNo()); });
    } else {
        materials = Item::getUserItem(ItemType::Etc);
        std::erase_if(materials, [&](const Ref<Item>& item) { return !goesWith(thing, item->getNo()); });
    }
    return materials;
}

std::string materialNames(const Item& drink) {
    std::string names;
    auto add = [&](int no) {
        if (const Item* item = goesWith(drink, no) ? Item::getItemByNo(no) : nullptr)
            names += (names.empty() ? "" : ", ") + item->getName();
    };
    for (int essence : essences) add(essence);
    add(dew);
    return names;
}

// --- chance and price -------------------------------------------------------------------------------------

int priceOf(const Item& thing) {
    if (auto gem = find(gems, thing.getNo())) return static_cast<int>((gem->row + 1) * (gem->row + 1) * 500);
    auto drink = find(drinks, thing.getNo());
    return 10000 << (drink ? drink->row + 1 : 0);
}

int chanceOf(const Item& thing, int material) {
    auto gem = find(gems, thing.getNo()), other = find(gems, material);
    if (!gem) return 100;
    if (!other) return 0;
    float grade = static_cast<float>(gem->row + 1), distance = static_cast<float>(gem->row - other->row);
    return static_cast<int>(100 / (std::sqrt(grade) * (2 + distance)));
}

// Fine gems leave some of their strength behind.
static Item* remains(const Item& gem) {
    struct Stone {
        std::string_view status;
        int rate, no;
    };
    constexpr Stone stones[] = {{"D_ATT", 19, 208}, {"D_DEF", 19, 209}, {"D_HP", 76, 210}};
    for (const Stone& stone : stones) {
        if (gem.getStatus() != stone.status || gem.getRate() < stone.rate) continue;
        Item* left = Item::getItemByNo(stone.no);
        if (left) left->setCount(gem.getRate() == stone.rate ? 10 : 20);
        return left;
    }
    return nullptr;
}

std::optional<Outcome> enchant(const Item& thing, int material) {
    Reason reason("점술집 젬|물약 강화");
    Outcome outcome{roll(100) < chanceOf(thing, material)};
    outcome.gain = outcome.isBetter ? Item::getItemByNo(resultOf(thing, material)) : remains(thing);
    if (outcome.isBetter && !outcome.gain) return {};
    int count = outcome.isBetter ? 1 : outcome.gain ? outcome.gain->getCount() : 0;
    db::Scope scope;
    if (!UserStatus::updateMoney(-priceOf(thing)) || !Item::updateUserItemByNo(thing.getNo(), -1) ||
        !Item::updateUserItemByNo(material, -1) ||
        (outcome.gain && !Item::updateUserItemByNo(outcome.gain->getNo(), count)) || !scope.commit())
        return {};
    return outcome;
}

}  // namespace enchanting
