#pragma once

class Dragon;

// --- the dragon on its run under the castle: a copy, which the run wears out --------------------------

[[nodiscard]] bool insertDungeonDragonStat(const Dragon& dragon);  // false: one is on its run already
Dragon* selectDungeonDragonStat();                                 // as it is there, or null
void updateDungeonDragonStat(const Dragon& dragon);                // stores the hit points it has left
void updateDDFood(int food);
void deleteDungeonDragonStat();
int getDungeonDragonTag();         // 0: none
bool checkDungeonDragon(int tag);  // false: it is that one

// --- the run's buffs ----------------------------------------------------------------------------------

enum class RunBuf { Attack = 1, Defence, Gold };
int getBufTurn();
int getBufAmount(RunBuf kind);
void updateBuf(RunBuf kind);
void updateUsedBuf();  // one fight is over
void resetBuf();
