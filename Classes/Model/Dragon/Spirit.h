#pragma once

#include "Classes/Manager/Reply.h"

#include <vector>

// What a spirit adds to the dragon that carries it.
struct SpiritBonus {
    enum Kind : int { AttPercent = 1, DefPercent, HpPercent, Att, Def, Hp };
    int dragonTag;
    Kind kind;
    int amount;
};

// A spirit that a dragon can carry. App versions up to 400 know of none.
class Spirit {
public:
    // --- the player's, by their key number
    static std::vector<SpiritBonus> getBonuses();       // of all that are carried
    static int getSpiritAtTaggedDragon(int dragonTag);  // 0: it carries none
    [[nodiscard]] static bool deleteSpiritAtNo(int keyNo);

    // --- the catalogue
    [[nodiscard]] static bool updateSpiritDataSet(const Reply& rows);
    [[nodiscard]] static bool updateExpDataSet(const Reply& rows);  // what each level of a degree takes
};
