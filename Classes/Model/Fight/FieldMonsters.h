#pragma once

#include "Classes/Model/Fight/FightField.h"

class Dragon;
class Monster;
struct StoryFight;

// Whether the dragon meets the field's boss: now and then, and surely once it is strong enough to beat it for
// the first time.
bool meetsBoss(FieldType type, const Dragon& dragon);

// How strong a monster of the catalogue is today. Against a dragon that carries much it is stronger.
struct Encounter {
    FieldType type;
    bool isBoss = false;
    int castleStage = 1;  // of the run under the castle
};
void setMonsterLevel(Monster& monster, const Encounter& encounter, const Dragon& dragon);
void setMonsterStat(Monster& monster, const Encounter& encounter, Dragon& dragon);
void setStoryStat(Monster& monster, const StoryFight& fight, Dragon& dragon);
