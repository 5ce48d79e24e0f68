#pragma once

#include "Classes/Model/Item/Item.h"

#include <optional>

// A department of the item shop: one tab, with its own goods.
struct Department {
    enum Kind { Food, Gems, Accessories, Eggs, Diamonds };

    Kind kind;
    const char* icon;
    const char* picture;
    const char* reason;                  // in the movement log
    const char* greeting;                // of the shopkeeper; for food, followed by a number
    ItemType offers;                     // what can be bought
    std::optional<ItemType> takes = {};  // what can be sold
};
extern const Department departments[5];  // in the order of their kinds

// What stands in the shop: today's cheap food, accessories that change every three hours, and what only some
// players may buy.
namespace goods {

constexpr int allElements = 999;

constexpr std::array saleFoods{1, 2, 3, 4, 85, 88};  // one for each element
// Drawn anew each day. `amount` is the level of the sale: 1 or 2.
Item::FoodSale foodOfTheDay();
int discountOf(const Item::FoodSale& sale);  // in percent

Item::List offered(const Department& department);
Item::List owned(const Department& department);  // their price is what the shop gives for one

}  // namespace goods
