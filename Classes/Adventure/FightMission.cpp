#include "Classes/Adventure/FightMission.h"

#include "Classes/Manager/Random.h"

#include <algorithm>

namespace {

using Counts = FightMission::Counts;

enum When { Once, AtVictory, AtVictoryWithAtMost };

struct Mission {
    int no;
    Blow::Side after;  // whose blow can reach it
    int Counts::*count;
    int goal;
    float exp;
    bool tells = false;  // its text shows how far it is
    When when = Once;
};

constexpr auto ours = Blow::ByDragon, theirs = Blow::ByMonster;
constexpr Mission missions[] = {
    {1, theirs, &Counts::monsterHitStreak, 2, 0.4f},
    {2, theirs, &Counts::monsterHitStreak, 3, 0.8f},
    {3, ours, &Counts::myHitStreak, 2, 0.4f},
    {4, ours, &Counts::myHitStreak, 3, 0.8f},
    {5, theirs, &Counts::monsterCriticalHit, 1, 0.2f, true},
    {6, theirs, &Counts::monsterCriticalHit, 2, 0.4f, true},
    {7, theirs, &Counts::monsterCriticalHit, 3, 0.8f, true},
    {8, theirs, &Counts::monsterCriticalHit, 4, 1.2f, true},
    {9, theirs, &Counts::myDodge, 2, 0.4f, true},
    {10, ours, &Counts::myCriticalStreak, 2, 2},
    {11, ours, &Counts::myHit, 3, 0.4f, false, AtVictory},
    {12, ours, &Counts::myHit, 2, 0.8f, false, AtVictory},
    {13, ours, &Counts::dragonHp, 50, 0.4f, false, AtVictoryWithAtMost},
    {14, ours, &Counts::dragonHp, 30, 0.8f, false, AtVictoryWithAtMost},
    {15, ours, &Counts::dragonHp, 20, 1.2f, false, AtVictoryWithAtMost},
    {16, ours, &Counts::dragonHp, 10, 2, false, AtVictoryWithAtMost},
    {17, ours, &Counts::dragonHp, 5, 4, false, AtVictoryWithAtMost},
    {18, theirs, &Counts::monsterAttackFirst, 1, 0.4f},
    {19, ours, &Counts::myCriticalHit, 2, 0.4f, true},
    {20, ours, &Counts::myCriticalHit, 3, 0.8f, true},
    {21, ours, &Counts::myCriticalHit, 4, 1.2f, true},
    {22, ours, &Counts::myDoubleAttack, 1, 0.4f, true},
    {23, ours, &Counts::criticalFinish, 1, 0.4f, false, AtVictory},
    {24, ours, &Counts::doubleAttackFinish, 1, 0.8f, false, AtVictory},
    {25, ours, &Counts::monsterNeverHit, 1, 4, false, AtVictory},
    {26, theirs, &Counts::monsterHit, 4, 0.4f, true},
    {27, theirs, &Counts::monsterHit, 5, 0.8f, true},
    {28, theirs, &Counts::monsterHit, 6, 1.2f, true},
    {29, ours, &Counts::myHit, 4, 0.4f, true},
    {30, ours, &Counts::myHit, 5, 0.8f, true},
    {31, ours, &Counts::myHit, 6, 1.2f, true},
    {32, theirs, &Counts::criticalDodge, 1, 0.4f},
    {33, ours, &Counts::myCriticalMiss, 1, 0.4f},
    {34, ours, &Counts::normalAttackOnly, 1, 1.2f, false, AtVictory},
    {35, theirs, &Counts::dragonBlock, 2, 0.4f, true},
    {36, theirs, &Counts::dragonBlock, 3, 0.8f, true},
};

// The easier ones come first, some of them more often.
const std::vector<int> easy{1,  1,  3,  3,  5,  5,  6,  6,  7,  9,  13, 18, 18, 19,
                            19, 20, 22, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35};
const std::vector<int> hard{2, 4, 8, 10, 11, 12, 14, 15, 16, 17, 21, 23, 24, 25, 36};

}  // namespace

FightMission::FightMission() : FightMission(pick(easy), pick(hard)) {}

void FightMission::count(const Blow& blow) {
    if (blow.by == Blow::ByDragon) countDragons(blow);
    else countMonsters(blow);
    for (Goal& goal : goals) check(goal, blow);
}

void FightMission::countDragons(const Blow& blow) {
    bool critical = blow.kind == Blow::Critical, dodged = blow.guard == Blow::Dodged;
    counts.dragonHp = blow.dragonHp;
    counts.monsterHitStreak = 0;
    ++counts.myHitStreak;
    if (!dodged) ++counts.myHit;
    if (critical) {
        counts.criticalFinish = 1;
        counts.normalAttackOnly = 0;
        (dodged ? counts.myCriticalMiss : counts.myCriticalHit) += 1;
    }
    counts.myCriticalStreak = dodged ? 0 : counts.myCriticalStreak + (critical ? 1 : 0);
    if (blow.kind == Blow::Double) {
        counts.myDoubleAttack = counts.doubleAttackFinish = 1;
        counts.normalAttackOnly = 0;
    }
    if (blow.guard == Blow::Blocked) ++counts.dragonBlock;
}

void FightMission::countMonsters(const Blow& blow) {
    bool critical = blow.kind == Blow::Critical;
    counts.monsterNeverHit = 0;
    counts.myHitStreak = counts.myCriticalStreak = 0;
    if (counts.myHit < 1) counts.monsterAttackFirst = 1;
    if (blow.guard == Blow::Dodged) {
        ++counts.myDodge;
        counts.monsterHitStreak = 0;
        if (critical) counts.criticalDodge = 1;
        return;
    }
    ++counts.monsterHit;
    ++counts.monsterHitStreak;
    if (critical) ++counts.monsterCriticalHit;
    if (blow.guard == Blow::Blocked) ++counts.dragonBlock;
}

void FightMission::check(Goal& goal, const Blow& blow) {
    auto mission = std::ranges::find(missions, goal.no, &Mission::no);
    if (mission == std::end(missions) || mission->after != blow.by) return;
    int count = counts.*mission->count;
    if (mission->tells && count <= mission->goal) goal.progress = count;
    bool reached = mission->when == AtVictoryWithAtMost ? count <= mission->goal : count == mission->goal;
    if (goal.reached || !reached || (mission->when != Once && blow.monsterHp > 0)) return;
    goal.reached = true;
    if (!mission->tells) goal.progress = 1;
    bonusExp += mission->exp;
}
