#pragma once

#include "Classes/Model/World/FieldType.h"
#include "engine/base/geometry.h"

#include <array>

inline constexpr int never = 99;  // no story has so many chapters

// A field of the world map. Each has a boss, and is closed to dragons that have not beaten those before it.
struct Field {
    FieldType type;
    int number;          // 1 to 6; also that of its boss
    const char* name;    // the key of its text
    int level;           // that a dragon needs
    const char* finds;   // the random table of what can be found there
    int zureziz, zezad;  // the chapters of the stories that go on there

    // On the world map.
    Point sign;
    float bossMark;  // right of the sign
    Point knives;

    constexpr Point questMark() const { return {sign.x - 65, sign.y + 3}; }
};

inline constexpr std::array<Field, 6> fields{{
    {FieldType::Forest, 1, "forest", 1, "A1N1", 4, 3, {1398, 86}, 55, {1398, 40}},
    {FieldType::Beach, 2, "beach", 5, "A2N1", 12, 5, {1140, 132}, 55, {1140, 92}},
    {FieldType::FireMountain, 3, "firem", 10, "A3N1", 8, never, {1492, 291}, 55, {1487, 249}},
    {FieldType::SnowMountain, 4, "snowm", 15, "A4N1", 14, never, {949, 228}, 68, {948, 187}},
    {FieldType::CloudCastle, 5, "skycastle", 20, "A5N1", 6, never, {1318, 379}, 65, {1319, 330}},
    {FieldType::Rainbow, 6, "rainbow-field", 25, "A6N1", never, never, {1081, 400}, 75, {1081, 355}},
}};

constexpr const Field* findField(int type) {  // null when it isn't on the world map
    for (const Field& field : fields)
        if (static_cast<int>(field.type) == type) return &field;
    return nullptr;
}
