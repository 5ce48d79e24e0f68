#pragma once

#include "Classes/Common/Hub/Place.h"
#include "engine/scene/scene.h"

// Why the player goes shopping: what the shop shows first.
enum class UserNeeds { Anything = 1, Food, Energy, Cure, Eggs };

// The item shop, as a screen {"Shop", place, needs}. Without a place it is the world map's.
void openShop(PlaceAtSeeStatus from, UserNeeds needs, Transition transition = fade(0.5));
