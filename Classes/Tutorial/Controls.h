#pragma once

#include "Classes/Model/Item/Item.h"
#include "engine/ui/menu.h"

#include <string>

// A button that the tutorial points at: null as long as it is not to be seen. It is found as a player finds
// it, by what is on it, so that no screen has to know of the tutorial.
using Control = std::function<MenuItem*()>;

// A window lies in front of it, which the player closes first.
bool isCovered(const MenuItem* button, const Layer* story);

Control pictured(std::string frame);
Control written(std::string key);  // the text of a key
Control hotSpot(int tag);          // of the world map
Control inBag(int item);           // its box, also in a shop
Control firstInBag(ItemType kind);
