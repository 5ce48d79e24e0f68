#pragma once

#include "engine/scene/scene.h"

// From where the player looks after a dragon, changes the settings or shops: the shop leads back there.
enum class PlaceAtSeeStatus {
    Worldmap = 1,
    Dungeonmap,
    UnderCastle,
    Sea,
    SkyCastle,
    Cave,
    Tower,
    Mine,
    Warmap
};

// Why the player goes shopping: what the shop shows first.
enum class UserNeeds { Anything = 1, Food, Energy, Cure, Eggs };

// The item shop. As a screen it is {"Shop", 10 * place + needs}; without a place it is the world map's.
void openShop(PlaceAtSeeStatus from, UserNeeds needs, Transition transition = fade(0.5));
