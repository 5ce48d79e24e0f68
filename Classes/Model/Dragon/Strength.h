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
};
void addStats(Params& params, Dragon& dragon, StrengthForm form, const std::string& ending = "");

// An opponent, never null: getInitialHp() is its own, getHp() has on top what it carries, getAddHp() only
// that.
Ref<Dragon> readFighter(const Reply& reply, const std::string& ending = "");

// A dragon that somebody lends for one fight; null when the catalogue doesn't know it. The tag is its number
// in its list.
Dragon* readLent(const Reply& member, Dragon::Owner owner, int tag);
