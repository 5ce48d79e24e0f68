#pragma once

#include "Classes/Manager/Database.h"

// One row for each change of gold, diamonds, rank points, items, eggs and cards: what the server checks the
// player's state against. Written after the change itself has succeeded.
struct Movement {
    const char* type;  // "GOLD", "DIA", "RP", "ITEM", "EGG" or "CARD"
    int no = 0;        // of the item, egg or card
    int64_t count = 0;
    const char* usage;  // "GET" or "USE"
    int64_t total = 0;  // after or before the change, as the type has it
    std::string reason;
};
[[nodiscard]] bool logMovement(const db::Op& op, const Movement& movement);
