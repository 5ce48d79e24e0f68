#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Model/World/FieldType.h"

#include <set>
#include <string>

class Dragon;
class Monster;

// The tower as the server tells of it, and the one visit that goes on there: the lobby begins a new one.
class TowerManager {
public:
    static constexpr int floors = 5, floorKey = 412;
    static constexpr int cobraLevel = 99;  // of all who live there

    static TowerManager* getInstance();
    static void removeTowerManager();  // empties it

    void hear(const Reply& state);
    [[nodiscard]] static bool buyGhostWater();
    static constexpr int waterPrice = 3, resetPrice = 10;

    bool isOpen(int forFloor) const { return clearedLevel < floors && forFloor <= clearedLevel + 1; }
    void setFloorDict(int toFloor);  // draws who waits there
    FieldType field() const;

    // How strong who waits there is: knights and priests help each other, the bear gets angry.
    void setMonsterStat(Monster& who) const;
    bool isPriest() const;
    bool canBeSplashed() const;  // with ghost water, which weakens it
    void splash();

    int clearedLevel = 0;
    int64_t resetTime = 0, now = 0;  // the server's
    int thirdDefeats = 0, fourthDefeats = 0;
    int skulls = 5, knights = 5;  // not yet beaten

    int floor = 1, monster = 135;
    bool isSplashed = false;
    bool hasFoundKey = false, hasRestarted = false;

private:
    bool isAlive(int who) const { return !beaten.contains(who); }

    std::set<int> beaten;  // of the second floor
};

// What victories there do to a dragon. False: it is so already. On those that are lent nothing stays.
std::string spellOf(int wizard);  // "R", "O", "Y", "G" or "B": its colour
bool putSpell(Dragon& dragon, const std::string& spell);
bool driveCrazy(Dragon& dragon);
