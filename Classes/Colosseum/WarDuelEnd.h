#pragma once

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/WarDuel.h"

// What a duel in the realm war has brought: crystals for the player's side, and war money for the player.
struct WarDuelEnd : WarDuel {
    WarDuelEnd(const WarDuel& duel, bool won, Dragon* mine, Dragon* theirs);

    bool won;
    Ref<Dragon> mine, theirs;
    int moreSource = 0, moreGold = 0;  // by the blessing of the field

    int totalSource() const { return source + hunter + moreSource; }
    int shown() const { return won ? source + moreSource : gold + moreGold; }
    // Books all of it. The honors that have reached a level.
    std::vector<int> settle() const;
};
