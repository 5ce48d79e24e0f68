#pragma once

#include "Classes/Model/World/FieldType.h"

#include <string>

// What a field looks and sounds like, and who lives there.
struct FightField {
    FieldType type;
    const char* name;    // the key of its name, and with "Intro" that of the words for who comes there
    const char* ground;  // its picture: the name with this
    const char *monsters, *boss;
    const char* music = nullptr;      // without any, what plays goes on
    const char* quest = nullptr;      // what a visit counts for
    const char* bossQuest = nullptr;  // ... and its boss

    std::string reason() const;  // for what is found there

    static const FightField& of(FieldType type);
};

constexpr bool isBetween(FieldType type, FieldType first, FieldType last) {
    return type >= first && type <= last;
}
constexpr bool isMapField(FieldType type) { return isBetween(type, FieldType::Forest, FieldType::Rainbow); }
constexpr bool isWarField(FieldType type) {
    return isBetween(type, FieldType::WarForest, FieldType::WarRainbow);
}
constexpr bool isSkyField(FieldType type) {
    return isBetween(type, FieldType::RuinedCastle, FieldType::UnderPalace);
}
// The field of the map that it looks like: raids and wars are fought there too. Others are themselves.
constexpr FieldType onMap(FieldType type) {
    int no = static_cast<int>(type);
    return no >= 17 && no <= 28 ? static_cast<FieldType>((no - 11) % 6 + 11) : type;
}
