#pragma once

#include "Classes/Model/Item/Reward.h"

#include <array>

// A draw of one of five eggs, which a full gauge of gift points pays for.
struct GiftDraw {
    std::array<Reward, 5> eggs;  // what is in each; the player has got the chosen one
    int chosen = 0;

    // Takes the points and gives the prize: both or neither. The chances are percents.
    static bool open(int egg, int diamondChance, int goldChance, GiftDraw& draw);
};
