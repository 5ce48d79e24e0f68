#pragma once

#include "Classes/Model/Item/Reward.h"

struct RewardReasons;

// A reward as the server's lists hold it for the player, with what belongs to the list.
struct RewardItem {
    // Nothing of a kind that this version of the game doesn't know.
    static Reward read(std::string_view rewardType, std::string_view itemType, int no, int amount);

    Reward reward;
    int rowNo = 0;  // the server's number of a pending reward; -1 for one that the game adds itself
    std::string comment = {};
    int enchantLevel = 0, enchantType = 0;  // of an accessory; 0: not enchanted
    float enchantAmount = 0;

    bool isKnown() const;  // else this version of the game has nothing of the kind to give
    // Gives it to the player. False, and nothing given, when there is no room, no such item, or the database
    // fails.
    [[nodiscard]] bool give(const RewardReasons& reasons);
    std::string getLine() const;  // after it was given: "Thank you!: Potion 3x"
};
