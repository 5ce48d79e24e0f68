#pragma once

#include "Classes/Model/Dragon/Dragon.h"

// A dragon is grown from this level on: it may fight others and breed, and stories go on with it.
constexpr int grownLevel = 20;

inline bool isGrown(const Dragon* dragon) { return dragon && dragon->getLevel() >= grownLevel; }
inline bool isMainDragonGrown() { return isGrown(Dragon::getVisibleDragon()); }
