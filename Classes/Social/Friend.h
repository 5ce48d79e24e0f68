#pragma once

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"

// A friend, somebody who wants to be one, or somebody found, as the server's lists tell of them.
struct Friend {
    explicit Friend(const Reply& row);

    int userNo, point, rank, book, cards;
    std::string code, name;
    bool isFavorite, hasGift, takesGift;  // a gift from this friend waits; the player may send one
    Ref<Dragon> dragon;                   // null for none that is known
};
using Friends = std::vector<Friend>;

// By which other players find this one: "K" and six digits.
std::string friendCodeOf(int userNo);

// So many stones of each element, in the order of Item::elementNo.
using ElementCounts = std::array<int, Item::elementNo.size()>;
