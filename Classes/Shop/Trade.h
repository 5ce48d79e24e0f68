#pragma once

#include "Classes/Shop/Goods.h"

// What a good is paid with: gold, diamonds, or things that lie in the player's bag.
struct Purse {
    enum Kind { Gold, Diamonds, Stones, Balls };

    Kind kind = Gold;
    int item = 0;  // of stones and balls

    static Purse payingFor(const Item& good, const Department& department);
    int balance() const;
    [[nodiscard]] bool pay(int64_t price) const;
};

// A deal happens whole or not at all.
namespace trade {

constexpr int mostAtOnce = 99;

// What was bought, by its name: some eggs tell only then whose they are. Nothing when it isn't possible.
[[nodiscard]] std::optional<std::string> buy(const Item& good, int count, int64_t unitPrice,
                                             const Purse& purse);
[[nodiscard]] bool sell(const Department& department, int no, int count);  // not more than there is

}  // namespace trade
