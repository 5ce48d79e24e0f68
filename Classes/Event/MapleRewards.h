#pragma once

#include "Classes/Model/Item/Reward.h"

#include <array>
#include <optional>

struct MapleReward {
    int price;
    Reward prize;
    bool isRandomGem = false;
};
const std::array<MapleReward, 12>& mapleRewards();

// Takes the leaves and gives the present, which the player then has for good: all of it or nothing. What was
// given.
std::optional<Reward> tradeLeaves(int slot);
