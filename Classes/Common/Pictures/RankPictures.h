#pragma once

#include "engine/scene/node.h"

// The arena's classes: the badge of so many points at a place of the ranking.
Node* getRankImg(int points, int rank);
// The same on a parent; without `others` the player's own. Gives its size.
Size setRankIcon(Node* parent, Point at, Point anchor, bool others, int rank, int points);

// The table that explains them.
constexpr int rankRows = 30;  // the best class first
// Puts the row of a class on its parent: badge, name, and the points that it takes.
void getRankingInfo(Node* row, int index, Point at);
