#pragma once

#include "Classes/Manager/Reply.h"
#include "engine/base/object.h"

// The player's friendship with the wandering merchant, or a level that it can reach.
class FriendlyRate : public Object {
public:
    static FriendlyRate* create() { return make<FriendlyRate>(); }
    bool init() { return true; }

    int getLevel() const { return level; }
    int getRate() const { return rate; }              // points; of a level, those that reach it
    int getTargetRate() const { return targetRate; }  // of the next level, or the last

    static FriendlyRate* getMyRate();                                  // null when the database fails
    [[nodiscard]] static bool updateMyRate(int newLevel, int points);  // adds the points
    static FriendlyRate* getMaxLevelData();                            // null when the database fails
    [[nodiscard]] static bool updateFriendlyRateDataSet(const Reply& rows);

private:
    int level = 0, rate = 0, targetRate = 0;
};
