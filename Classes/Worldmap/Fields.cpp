#include "Classes/Worldmap/Fields.h"

#include <algorithm>

const std::array<Field, 6> fields{{
    {FieldType::Forest, "forest", 1, "A1N1", {1398, 86}, 55, {1398, 40}},
    {FieldType::Beach, "beach", 5, "A2N1", {1140, 132}, 55, {1140, 92}},
    {FieldType::FireMountain, "firem", 10, "A3N1", {1492, 291}, 55, {1487, 249}},
    {FieldType::SnowMountain, "snowm", 15, "A4N1", {949, 228}, 68, {948, 187}},
    {FieldType::CloudCastle, "skycastle", 20, "A5N1", {1318, 379}, 65, {1319, 330}},
    {FieldType::Rainbow, "rainbow-field", 25, "A6N1", {1081, 409}, 75, {1081, 362}},
}};

int Field::number() const { return static_cast<int>(this - fields.data()) + 1; }

const Field* findField(int type) {
    auto fits = [&](const Field& field) { return static_cast<int>(field.type) == type; };
    auto field = std::find_if(fields.begin(), fields.end(), fits);
    return field == fields.end() ? nullptr : &*field;
}
