#pragma once

#include "Classes/Model/Fight/FightRules.h"

#include <array>

// Two small goals of a fight, such as two critical hits. Each that is reached raises what the fight earns.
class FightMission {
public:
    FightMission();  // draws them
    FightMission(int first, int second) : goals{{{.no = first}, {.no = second}}} {}

    void count(const Blow& blow);

    struct Goal {
        int no = 0;
        bool reached = false;
        int progress = 0;  // for the place in its text
    };
    const std::array<Goal, 2>& getGoals() const { return goals; }
    float getBonusExp() const { return bonusExp; }  // parts of what the fight earns anyway
    float getBonusGold() const { return bonusExp / 2; }

    // What has happened so far. Marks are 0 or 1.
    struct Counts {
        int dragonHp = 0;
        int monsterHitStreak = 0, monsterCriticalHit = 0, monsterHit = 0, monsterAttackFirst = 0;
        int myHitStreak = 0, myCriticalStreak = 0, myHit = 0, myCriticalHit = 0, myDoubleAttack = 0;
        int myCriticalMiss = 0, myDodge = 0, criticalDodge = 0, dragonBlock = 0;
        int criticalFinish = 0, doubleAttackFinish = 0, normalAttackOnly = 1, monsterNeverHit = 1;
    };

private:
    void countDragons(const Blow& blow);
    void countMonsters(const Blow& blow);
    void check(Goal& goal, const Blow& blow);

    std::array<Goal, 2> goals;
    Counts counts;
    float bonusExp = 0;
};
