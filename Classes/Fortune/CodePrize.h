#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Reward.h"
#include "Classes/Model/Item/TreasureBox.h"

#include <string>

// What a card's code stands for, as the server tells it.
struct CodePrize {
    static CodePrize of(const Reply& reply);

    enum Kind { Thing, EggPiece, Box, Dragon, Unknown } kind = Unknown;
    Reward thing;
    Scrambled number, amount;  // of a piece, its egg and which one it is; of a dragon, its number and capsule
    TreasureBox box = {};      // opened when it is taken

    std::string name() const;
    std::string promise() const;   // before it is taken
    std::string words() const;     // afterwards
    const char* whyNot() const;    // the key of what the player is told; null when there is room for it
    Ref<::Dragon> dragon() const;  // that comes to the player
    [[nodiscard]] bool take(int storedCode);  // which is gone then; -1 for a code that was typed
};
