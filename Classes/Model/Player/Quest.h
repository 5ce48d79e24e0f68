#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Model/Item/Reward.h"
#include "engine/base/object.h"

#include <string>
#include <string_view>
#include <vector>

// A mission of the cave: something to do a number of times, for one reward. Screens report what the player
// does by short codes (see updateQuestStatus); which missions a code advances stands in a table.
class Quest : public Object {
public:
    using List = std::vector<Ref<Quest>>;  // empty also when the database fails

    static Quest* create() { return make<Quest>(); }
    bool init() { return true; }

    int no = 0;
    std::string title, comment;
    int total = 0, current = 0;
    bool cleared = false;  // the reward was taken
    int rewardNo = 0;      // an item; from 1000 on a dragon's egg
    int rewardCount = 0;
    std::string rewardItemName, rewardPicture;  // of an item

    Reward getReward() const;
    std::string getRewardItemName() const;
    // Grants it and marks the mission, here too. False, and nothing changed, when that fails or was done.
    [[nodiscard]] bool receiveReward();

    static List getQuestList();
    static List getQuestListFriends(const Reply& progress);  // by mission number: "cur" and "clear"
    static Quest* getQuest(int no);                          // null when there is none
    static bool updateQuestStatus(std::string_view code);    // an unknown code advances nothing

    [[nodiscard]] static bool updateQuestDataSet();  // adds missions that the player's file lacks
    static void resetWrongClear();                   // repairs what early releases have stored

    // Field bosses are beaten in their order.
    static constexpr int diamondsOfBoss = 5;
    static int getBossMission();  // the last one beaten
    static bool determineBossMission(int boss) { return boss == getBossMission() + 1; }  // it is the next
    [[nodiscard]] static bool updateBossMission();  // it was beaten, which brings diamonds
};
