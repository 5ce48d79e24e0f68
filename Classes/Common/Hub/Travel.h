#pragma once

#include "Classes/Common/Screens.h"

// From one of the big maps to its neighbour: a cover slides over the screen, and off it on the other map.
enum class Journey { ToSea, FromSea, ToDungeons, FromDungeons, ToSky, FromSky };
void travel(Layer* map, Journey journey);

// Leaves a map for a field, which takes a point of energy; the other asks before.
void explore(const ScreenName& field, Transition how = fade(0.3));
void offerToExplore(const std::string& place, std::function<void()> go);
