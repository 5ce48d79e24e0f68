#pragma once

#include "engine/base/object.h"

#include <string>

// One reward on its way from a server's reply to the screen that hands it out: an entry of the list that the
// server keeps for the player, or what a fight has won. Only values; granting it is its user's part.
class RewardItem : public Object {
public:
    static RewardItem* create() { return make<RewardItem>(); }
    bool init() { return true; }

    std::string type;  // of a fight's reward
    int no = 0;        // of the item, dragon or card
    int amount = 0;
    std::string type2;  // of a fight's second reward
    int no2 = 0;
    int amount2 = 0;

    int rowNo = 0;  // the server's number of a pending reward; -1 for one that the game adds itself
    std::string rewardType, itemType, comment;
    int enchantLevel = 0, enchantType = 0;
    float enchantAmount = 0;
};
