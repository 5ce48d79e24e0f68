#pragma once

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Session/Exchange.h"

#include <optional>
#include <string>
#include <vector>

// What a card's code stands for, as the server tells it.
struct CodePrize {
    static CodePrize of(const std::string& type, int no, int count);

    enum Kind { Thing, EggPiece, Box, Dragon, Unknown } kind = Unknown;
    Reward thing;
    Scrambled number, amount;  // of a piece, its egg and which one it is; of a dragon, its number and capsule

    std::string name() const;
    std::string promise() const;   // before it is taken
    std::string words() const;     // afterwards
    const char* whyNot() const;    // the key of what the player is told; null when there is room for it
    Ref<::Dragon> dragon() const;  // that comes to the player
    [[nodiscard]] std::optional<std::vector<Reward>> take() const;  // what it came to, beside a dragon
};

// The player accepts what a code stands for, and the code is used up.
extern const Exchange codeUse;
Params formFor(const std::string& code, const Reply& found);
