#pragma once

#include "Classes/Manager/Scrambled.h"
#include "Classes/Model/Item/Reward.h"

#include <array>
#include <string>
#include <vector>

// What lies in one of the chests that follow a great victory. The numbers are the server's.
struct ChestPrize {
    enum Kind { Coins = 1, MoreCoins, Rubies, Egg };

    Kind kind = Coins;
    Scrambled value;  // how many, or the egg's dragon

    std::string name() const;
    std::vector<Reward> gain() const;  // none for rubies, which the server counts
};

// Three chests, of which the player opens one. For diamonds one of the other two is theirs as well.
struct Chests {
    enum Victory { Tower, Slayer, SealedSlayer };
    static constexpr int secondPrice = 10;

    static Chests fill(Victory victory);
    ChestPrize second() const;  // one of the others

    Victory victory = Tower;
    ChestPrize won;
    std::array<ChestPrize, 2> others;
};

// What differs from victory to victory.
struct ChestRules {
    struct Range {
        int least, most, step;
    };
    struct Clutch {
        int weight;
        std::array<int, 3> eggs;  // from the usual to the rare one
    };

    const char* words;
    const char* figure;
    Range coins, moreCoins, rubies;
    int eggsInTen;    // when rubies were drawn
    int eggsInOther;  // how many of seven third chests have one; beside five others, how often it is given
    std::vector<Clutch> clutches;
    const char *reason, *secondReason;  // for the movement log

    static const ChestRules& of(Chests::Victory victory);
};
