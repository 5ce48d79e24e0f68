#pragma once

#include "Classes/Manager/Reply.h"

#include <array>
#include <deque>

// A blow between ten dragons and the beast below the palace, and what it leaves of all of them.
struct SlayerBlow {
    static constexpr size_t places = 10;

    bool isByBeast = false;
    std::array<bool, places> strikes{};  // who of the dragons
    std::array<int, places> hp{};
    int beastHp = 0;
};

// From a reply's "process", for a beast that has this much left.
std::deque<SlayerBlow> readSlayerBlows(const Reply& process, int beastHp);
