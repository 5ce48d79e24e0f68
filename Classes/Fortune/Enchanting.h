#pragma once

#include "Classes/Model/Item/Item.h"

#include <optional>

// A gem or a drink becomes the next better one. It takes another thing and gold; gems may break.
namespace enchanting {

Item::List improvable();  // of what the player has
Item::List materialsFor(const Item& thing);
std::string materialNames(const Item& drink);   // of all that go with it, also those that the player lacks
int priceOf(const Item& thing);                 // gold
int chanceOf(const Item& thing, int material);  // percent
int resultOf(const Item& thing, int material);  // 0: there is none

struct Outcome {
    bool isBetter = false;
    Ref<Item> gain = nullptr;  // the better one, or the stones that a broken gem leaves behind, if any
};
// Nothing, and nothing has changed, when that fails.
[[nodiscard]] std::optional<Outcome> enchant(const Item& thing, int material);

}  // namespace enchanting
