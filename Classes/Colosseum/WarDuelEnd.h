#pragma once

#include "Classes/Model/Dragon/Dragon.h"

// What a duel in the realm war brings: crystals for the player's side, and war money for the player.
struct WarDuelEnd {
    bool won = false;
    int field = 0;  // 1 to 6
    Ref<Dragon> mine{}, theirs{};
    int source = 0, hunter = 0;  // crystals; those for having beaten one of the best
    int gold = 0;
    int moreSource = 0, moreGold = 0;  // by the blessing of the field

    // As the server has told WarManager.
    static WarDuelEnd of(bool won, int field, Dragon* mine, Dragon* theirs);
    int totalSource() const { return source + hunter + moreSource; }
    int shown() const { return won ? source + moreSource : gold + moreGold; }
    // Books all of it. The honors that have reached a level.
    std::vector<int> settle() const;
};
