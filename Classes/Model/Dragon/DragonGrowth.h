#pragma once

#include "Classes/Model/Dragon/Dragon.h"

// How dragons grow. Nothing here is stored before Dragon::setMyDragonList().

// --- levels -------------------------------------------------------------------------------------------

struct Progress {
    int level, exp;
};
Progress changeLevelAndExp(const Dragon& dragon, int gained, int level, bool eventCounts);
int dragonNewHp(const Dragon& dragon);   // after one more level
int dragonNewAtt(const Dragon& dragon);  // also counts the level for the items that promise a good one
int dragonNewDef(const Dragon& dragon);
int dragonNewHp_item(const Dragon& dragon);  // with the item that makes it grow well
int dragonNewAtt_item(const Dragon& dragon);
int dragonNewDef_item(const Dragon& dragon);
int getMaxHp(const Dragon& dragon);  // what one level can add
int getMaxAtt(const Dragon& dragon);
int getMaxDef(const Dragon& dragon);
// Its values at a level if every one had brought the most: before it evolves (step 0), and in its capsules.
Dragon::Stats bestAt(const Dragon& dragon, int step, int level);

// --- evolution ----------------------------------------------------------------------------------------

// What it begins its capsule (step 1 or 2) with, given how well it has grown until this level.
int getChangeHP(const Dragon& dragon, int step, int level);
int getChangeATT(const Dragon& dragon, int step, int level);
int getChangeDEF(const Dragon& dragon, int step, int level);
// The bounds of that (index 0 low, 1 high), and of what each level adds in the capsule.
int getChangeDefaultHP(const Dragon& dragon, int index, int step);
int getChangeDefaultATT(const Dragon& dragon, int index, int step);
int getChangeDefaultDEF(const Dragon& dragon, int index, int step);
int getChangeUpgradeHP(const Dragon& dragon, int index, int step);
int getChangeUpgradeATT(const Dragon& dragon, int index, int step);
int getChangeUpgradeDEF(const Dragon& dragon, int index, int step);
// How well it has grown, 7 being the best: before it evolves, in its first capsule, in its second.
int getChangeCompensation(const Dragon& dragon, int level);
int getChangeCompensation_upgrade(const Dragon& dragon);  // doubled, at the end of the first capsule
double getChangeCompensationDouble(const Dragon& dragon, int level);
inline double getChangeCompensationDouble(const Dragon& dragon) {
    return getChangeCompensationDouble(dragon, dragon.getLevel());
}
double getChangeCompensationDouble_upgrade(const Dragon& dragon, int level);
double getChangeCompensationDouble_upgrade2(const Dragon& dragon, int level);

// --- repairs of what early releases have stored ----------------------------------------------------------

void updateCapsul2Stat();
void updateDragonWrongDef();
