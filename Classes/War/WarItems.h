#pragma once

#include "Classes/Model/Item/Item.h"

// The goods of the war: what each is for, and where the player may use it.
namespace WarItems {

enum class Kind { Other, Flag, Dummy, Bomb, Trap };  // all but the first are placed on the map
Kind kindOf(const Item& item);

Item::List getOwned();
// Why the player can't use it now: the key of a text that may name the item. Null: nothing is in the way.
const char* refusal(const Item& item, bool isAtHome);  // on the map of the own realm
bool isFree(int field);                                // for a bomb or trap
bool replaces(const Item& item);                       // a flag, the one of its kind that stands

// What the server is told of a flag: the field, or for the player's own side's fields six more.
int flagPlace(const Item& item, int field, bool isAtHome);

// Takes one from the bag, and counts it.
[[nodiscard]] bool spend(const Item& item);

}  // namespace WarItems
