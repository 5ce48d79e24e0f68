#pragma once

#include "engine/base/object.h"

#include <array>
#include <vector>

// An achievement: a counter with five goals, each of which is a level and may earn a title. What counts
// returns true when it has reached a level; the caller then shows so.
class Honor : public Object {
public:
    static Honor* create() { return make<Honor>(); }
    bool init() { return true; }

    int no = 0, count = 0;
    std::array<int, 5> goals{};
    int level = 0;

    static constexpr int ofEggs = 21, ofRareEggs = 24;

    [[nodiscard]] static bool updateMyHonor(int no);  // one more
    static bool earn(int no);                         // the same, and shows so itself
    // These two keep the best value there was.
    [[nodiscard]] static bool updateMyHonor05(int no, int value);  // wins in a row
    [[nodiscard]] static bool updateMyHonor12(int value);          // friends

    static std::vector<Ref<Honor>> getMyHonors();
    static int loadAchievementLevel(int no);
    static int getMyHonorCnt();                      // all levels together
    static bool successHonor22();                    // the main dragon is as good as its kind hatches
    [[nodiscard]] static bool updateHonorDataSet();  // adds honors that the player's file lacks

    // The server's day on which sending gifts and visiting caves has last counted; 0: never.
    static int loadHonorGiftData();
    static void updateHonorGiftDate(int day);
    static int loadHonorCaveData();
    static void updateHonorCaveDate(int day);

    // An item that is a piece of a temple egg goes to the pieces. False for any other item.
    [[nodiscard]] static bool onReceiveEggPiece(int item, int count);
};
