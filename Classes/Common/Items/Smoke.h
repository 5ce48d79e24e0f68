#pragma once

#include "engine/draw/sprite.h"

// A cloud out of which something comes: it puffs so many times, then `then` runs and it is gone.
Sprite* smoke(int times, std::function<void()> then);
