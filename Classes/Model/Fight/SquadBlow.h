#pragma once

#include "Classes/Manager/Reply.h"

#include <array>
#include <deque>

// A blow between up to ten dragons and a giant, and what it leaves of all of them.
struct SquadBlow {
    static constexpr size_t places = 10;

    bool isByGiant = false;
    std::array<bool, places> strikes{};  // who of the dragons
    std::array<int, places> hp{};
    int giantHp = 0;
};

// From a reply's "process", for a giant that has this much left.
std::deque<SquadBlow> readSquadBlows(const Reply& process, int giantHp);
