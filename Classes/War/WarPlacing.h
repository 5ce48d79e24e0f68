#pragma once

#include "Classes/Common/Hub/HubMap.h"
#include "Classes/Model/Item/Item.h"

// Uses an item of the war's up in a field, 1 to 6, of the realm that the map shows. The server hears of it,
// now or later; once it has, "war_map" is told: the map looks different.
void placeWarItem(HubMap* map, const Item& item, int field, bool isAtHome);
