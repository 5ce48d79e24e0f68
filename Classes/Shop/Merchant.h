#pragma once

#include "Classes/Shop/Trade.h"

// The rules of the wandering merchant: goods go in bundles, some of them are paid with other things, and each
// trade makes friends.
namespace merchant {

Item::List offered();
Item::List wanted();  // of what the player has

Purse payingFor(const Item& good);
int64_t priceOf(const Item& good, int count);   // in the good's own money
int64_t worthOf(const Item& owned, int count);  // in gold

struct Bargain {
    std::string name;    // of the goods
    int friendship = 0;  // that it is worth
};
// Nothing when it isn't possible.
[[nodiscard]] std::optional<Bargain> buy(const Item& good, int count);
[[nodiscard]] std::optional<Bargain> sell(const Item& owned, int count);

}  // namespace merchant
