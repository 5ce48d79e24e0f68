#pragma once

#include "Classes/Manager/Reply.h"

#include <string>
#include <vector>

struct WarMission {
    int index;
    std::string title, comment;
    int total, current;
    bool clear;   // the player has its reward
    int itemCnt;  // war money

    bool isComplete() const { return current >= total; }
};

// The missions of the realm war. They go by their place in the list, from 0 on.
class WarMissionManager {
public:
    enum Index { Sources, Wins, Bombs, Traps, Flags, Dummies, Ambushes, QuickMatches, LuckyField, Drinks };

    [[nodiscard]] static bool updateMissionDataSet(const Reply& rows);
    [[nodiscard]] static bool deleteUserWarMission();
    static std::vector<WarMission> getAllMission();  // empty also when the database fails
    static bool updateMissionCountAtIdx(int index, int more);
    // Pays the reward, once. The last mission begins anew then.
    [[nodiscard]] static bool receiveReward(int index);
};
