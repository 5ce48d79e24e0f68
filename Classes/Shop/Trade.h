#pragma once

#include "Classes/Shop/Goods.h"

// What a good is paid with: gold, diamonds, or things that lie in the player's bag.
struct Purse {
    enum Kind { Gold, Diamonds, Stones, Balls, Things, WarMoney };

    Kind kind = Gold;
    int item = 0;                  // of stones, balls and other things
    const char* reason = nullptr;  // in the movement log, where it isn't that of the goods

    static Purse payingFor(const Item& good, const Department& department);
    int balance() const;
    [[nodiscard]] bool pay(int64_t price) const;
};

// Buying and selling happen whole or not at all.
namespace trade {

constexpr int mostAtOnce = 99;

// Goods for money, whoever sells them. Gives what was bought by its name, as some eggs tell only then whose
// they are; nothing when it isn't possible.
[[nodiscard]] std::optional<std::string> purchase(const Item& good, int count, int64_t price,
                                                  const Purse& purse);
// The same in the item shop, which sells only what is its own.
[[nodiscard]] std::optional<std::string> buy(const Item& good, int count, int64_t unitPrice,
                                             const Purse& purse);
[[nodiscard]] bool sell(const Department& department, int no, int count);  // not more than there is

}  // namespace trade
