#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Model/Item/Reward.h"
#include "engine/base/object.h"

#include <optional>
#include <string>
#include <vector>

// A monster that many players fight together, as the server tells of it.
class Raid : public Object {
public:
    static Raid* create() { return make<Raid>(); }
    bool init() { return true; }

    int getRaidNo() const { return raidNo; }
    void setRaidNo(int to) { raidNo = to; }
    int getActive() const { return active; }
    void setActive(int to) { active = to; }
    int getMonsterNo() const { return monsterNo; }
    void setMonsterNo(int to) { monsterNo = to; }
    int getMonsterHP() const { return monsterHp; }  // left
    void setMonsterHP(int to) { monsterHp = to; }
    int getTime() const;  // seconds left
    void setTime(int to);
    bool isOver() const { return getTime() < 1 || monsterHp < 1; }

    // Those that go on now. A new list also forgets what the player has done in raids that are over.
    static const std::vector<Ref<Raid>>& getRaidList();
    static void setRaidList(const Reply& rows);

    static bool updateUserRaidInfo(int raid);                   // forgets what the player has done in it
    static bool checkAvailable(const std::vector<int>& raids);  // likewise in all but these
    static bool getRaidStart(int roll);                         // 0 to 99: whether a raid's monster shows up

    // What the player gets for a raid, once. The mark that it was given is written together with it; nothing
    // when that failed.
    static bool isRewarded(int raid);
    static std::optional<std::vector<Reward>> reward(int raid, int monster, int count, bool starter,
                                                     bool& raisedHonor);
    // Draws it, and grants it at once.
    static std::vector<Reward> getRaidBonusItem(int monster, int count, bool starter, bool& raisedHonor);

    static std::string getTimeFormatStr(int seconds);  // "59'59''", from an hour on "1'1'00''"

private:
    Scrambled raidNo, active, monsterNo, monsterHp;
    int64_t ends = 0;
};
