#pragma once

#include "Classes/Model/Item/Reward.h"

// What awaits a player who has been away for long. The kind goes by the days; 0 is an egg of that dragon.
std::vector<Reward> comebackRewards(int kind, int egg);
