#pragma once

#include "Classes/Model/Dragon/Dragon.h"

// How a match has ended, and what it brings.
struct MatchEnd {
    bool isTag = false;
    bool isFriendly = false;   // without points
    int winsBefore = 0;        // in a row
    Ref<Dragon> mine, theirs;  // who began it
    bool won = false;

    int points() const;
    // Books the points, and what else a match counts for. The honors that have reached a level.
    std::vector<int> settle() const;
};
