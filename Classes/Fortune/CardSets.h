#pragma once

#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"

// Three cards that stand for the same dragon make its capsule. A joker stands for any.
namespace cards {

constexpr int joker = 0;

int dragonOf(const Card::List& three);    // 0: they don't belong together
Card::List partnersOf(const Card& card);  // the two that the player has to go with it, or none
bool canJoin(const Card& card, const Card::List& chosen);

// The cards are gone, and the capsule is the player's. Null, and nothing has changed, when that fails.
[[nodiscard]] Item* combine(const Card::List& three);

}  // namespace cards
