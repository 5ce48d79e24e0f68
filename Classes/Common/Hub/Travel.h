#pragma once

class Layer;

// From one of the big maps to its neighbour: a cover slides over the screen, and off it on the other map.
enum class Journey { ToSea, FromSea, ToDungeons, FromDungeons, ToSky, FromSky };
void travel(Layer* map, Journey journey);
