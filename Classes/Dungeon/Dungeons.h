#pragma once

#include "Classes/Common/Hub/HubMap.h"
#include "Classes/Model/World/FieldType.h"

// The five dungeons, as the map and their windows show them.
struct Dungeon {
    HubMap::Spot spot;
    const char* name;  // the key of its text, and with "Explain" and "Item" those of its window
    FieldType field;
    const char* boss;
};
extern const std::array<Dungeon, 5> dungeons;
