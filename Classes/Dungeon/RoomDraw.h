#pragma once

#include "Classes/Dungeon/DungeonUnderCastleManager.h"

// What waits in the rooms of a floor that nobody has seen yet.
namespace roomdraw {

constexpr int potion = 277, ticket = 278;  // the run's own things

// Fights have been won as often as the stage says. No more potions come than five with those already held.
DungeonUnderCastleManager::Floor draw(int stage, int potionsHeld);

int eggWeight(int kind, int level);  // of one of five kinds, the first being the commonest at the top

}  // namespace roomdraw
