#pragma once

#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Model/Item/Reward.h"

#include <string>
#include <vector>

// What the server gives the player: rewards that it keeps until it was told that they were received, and
// gifts.
class RewardList {
public:
    static void parseRewards(const Reply& reply);  // takes over "rewards", when they have a "rewardtime"
    // Gives the player all that waits, each reward once for good, and tells the server. What the player is to
    // see of it; empty when nothing waits, or nobody is signed in.
    struct Report {
        std::string words;  // empty when there is nothing to tell
        std::vector<Reward> given;
    };
    static Report receiveRewards(const RewardReasons& reasons);
    // The same words for a list that somebody else gives, as JSON. Nothing is given here, nor asked for yet.
    static std::string getRewardString(std::string_view json);
    static void forget();  // the player is gone

    // Given at once. The world map says so.
    static void parseSpecialRewards(const Reply& list);
    static void parseSleepRewards(const Reply& list);  // to who has been away for long
};
