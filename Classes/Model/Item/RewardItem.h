#pragma once

#include "Classes/Model/Item/Reward.h"
#include "engine/base/object.h"

#include <string>

struct RewardReasons;

// One reward on its way from a server's reply to the player: an entry of the list that the server keeps for
// the player, or a gift.
class RewardItem : public Object {
public:
    static RewardItem* create() { return make<RewardItem>(); }
    bool init() { return true; }

    int no = 0;  // of the item, dragon or card
    int amount = 0;
    int rowNo = 0;           // the server's number of a pending reward; -1 for one that the game adds itself
    std::string rewardType;  // "item", "egg", "card" or "cash"
    std::string itemType;    // of cash: "dia", or gold
    std::string comment;
    int enchantLevel = 0, enchantType = 0;  // of an accessory; 0: not enchanted
    float enchantAmount = 0;

    bool isKnown() const;  // else this version of the game has nothing of the kind to give
    // Gives it to the player. False, and nothing given, when there is no room, no such item, or the database
    // fails.
    [[nodiscard]] bool give(const RewardReasons& reasons) const;
    static std::vector<Reward> toRewards(const std::vector<Ref<RewardItem>>& items);  // to show them
    std::string getLine() const;  // after it was given: "Thank you!: Potion 3x"
};
