#pragma once

#include "Classes/Model/Item/Reward.h"
#include "engine/draw/sprite.h"

Sprite* pictureOf(const Reward& reward);  // null for a thing that nobody knows
