#pragma once

#include "Classes/Model/FieldType.h"
#include "engine/base/geometry.h"

#include <array>

// The fields of the world map, from the easiest to the hardest. Each has a boss, and is closed to dragons that
// have not beaten the bosses before it.
struct Field {
    FieldType type;
    const char* name;   // the key of its text
    int level;          // that a dragon needs
    const char* finds;  // the random table of what can be found there

    // On the world map.
    Point sign;
    float bossMark;  // right of the sign
    Point knives;

    int number() const;  // 1 to 6; also that of its boss
};

extern const std::array<Field, 6> fields;
const Field* findField(int type);  // null when it isn't on the world map
