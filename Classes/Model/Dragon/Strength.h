#pragma once

#include "Classes/Manager/NetworkManager.h"
#include "Classes/Model/Dragon/Dragon.h"

// A dragon's strength, as servers that compute fights are told it and tell it. With several dragons in one
// form or reply, each has its ending: "hp2".

enum class StrengthForm {
    Alone,    // its own values and what it carries apart, and what an eye piece has changed: arenas and raids
    InTeam,   // the same with its element: tag matches
    InParty,  // own values, what it carries, the element: Zureziz, Darov, R-Uzevi
    Totals,   // all in one, with its spirit and the party's bonuses: the tower, sky fields, the mine
    Left,     // the same in the middle of a fight, with the hit points that are left
};
void addStats(Params& params, Dragon& dragon, StrengthForm form, const std::string& ending = "");

// An opponent, never null: one that the catalogue doesn't know is "Data Fail". Servers tell its hit points
// with what it carries, as getHp() does; getInitialHp() is its own, getAddHp() only the rest. Of a team's
// player they tell once, whatever the dragon's place, from 0 to 2.
Ref<Dragon> readFighter(const Reply& reply, size_t place = 0);

// A dragon that somebody lends for one fight; null when the catalogue doesn't know it. The tag is its number
// in its list.
Dragon* readLent(const Reply& member, Dragon::Owner owner, int tag);

// What the elements of a team's dragons lend each other. Light lends life, dark attack, earth defence, fire
// critical hits, water dodging; wind doubles what its partner lends.
struct TeamBonus {
    enum Kind { Critical, Attack, Defence, HitPoints, Dodge };
    Kind kind;
    int percent;
};
std::vector<std::vector<TeamBonus>> bonusesOf(const std::vector<Ref<Dragon>>& team);  // two each, at most
void apply(const std::vector<TeamBonus>& bonuses, Dragon& dragon);                    // and of no others
