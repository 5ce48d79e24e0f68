#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Model/Player/Guild.h"
#include "engine/scene/node.h"

// A guild as the war knows it: with the monster that guards it.
struct WarGuild {
    Ref<Guild> guild;
    int monster = 0;  // 0: it has no guardian
    int level = 0, grade = 0;
    int hp = 0, att = 0, def = 0;
    int pieces = 0;      // that the guild has, to raise it
    int64_t warEnd = 0;  // by the device's clock; 0 without a war
    bool isOpen = true;  // to attacks

    static constexpr int highest = 5;  // level and grade
    static constexpr int64_t warSeconds = 21600;
    static constexpr int firstMonster = 160, choices = 3;

    static WarGuild read(const Reply& row, int64_t serverTime);
    bool isOwn() const { return guild->no == Guild::getInstance()->no; }
};
