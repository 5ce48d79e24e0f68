#pragma once

#include "Classes/Model/Item/Reward.h"

// The boxes that hold three prizes.
struct TreasureBox {
    enum Kind { Beach, CardCode, Tournament, Secret, Dark };

    std::vector<Reward> prizes;
    bool raisedHonor = false;  // of eggs

    // Draws the prizes and gives them to the player, all or none; those of a tournament are known. The box
    // comes out empty when that fails.
    static TreasureBox open(Kind kind, std::vector<Reward> known = {});
    // The same with an item, which costs itself and a key. Empty also without a key.
    static TreasureBox unlock(int item);
    static bool hasKey(int item);

    // A present with these prizes costs itself.
    static TreasureBox unpack(int item, std::vector<Reward> drawn);

    // The sea brings a box to the beach each day, counted on the server's calendar.
    static bool isTreasureBoxVisible();
};
