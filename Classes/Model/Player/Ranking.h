#pragma once

#include "engine/base/geometry.h"

class Node;

// The table that explains the arena's classes.
class Ranking {
public:
    static constexpr int rows = 30;  // the best class first
    // Puts the row of a class on its parent: badge, name, and the points that it takes.
    static void getRankingInfo(Node* row, int index, Point at);
};
