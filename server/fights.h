#pragma once

#include "server/people.h"

// Fights that the server works out and the game replays. Each function takes the sides as they begin, leaves
// them as they are in the end, and gives the reply's "process": one step for each blow.
namespace server {

// A dragon or a giant, with all that it wears.
struct Fighter {
    int hp = 0, att = 0, def = 0;
    int critical = 0, dodge = 0;  // percent, beyond the usual
    std::string element{};        // "E", "W", "F", "w", "L" or "D"

    bool stands() const { return hp > 0; }
};
using Side = std::vector<Fighter>;

// From the fields "hp2", "att2", "att_add2" and so on for the ending "2". Hit points already have the extra
// in them, but where a feature says so.
Fighter readFighter(const Request& request, const std::string& ending = "");
Fighter readCursed(const Request& request, const std::string& ending);  // weaker by the spells on it
Fighter fighterOf(const Person::Dragon& dragon);
Fighter monsterOf(int monster);  // as the catalogue has it, and the game shows it
Fighter giantOf(int monster);    // at level 40

// What the elements of a party's dragons lend each other, in percent; for each dragon.
std::vector<Fighter> liftsOf(const Side& party);

// One against one: "S" has waited for the other, "C" has come. A tag match has three on each side, one after
// the other, and from the second round on a stage that lifts the dragons of its element.
Json duel(Fighter& waiting, Fighter& coming);
Json tagMatch(Side& waiting, Side& coming);

// Three against a giant, until it has fewer hit points than `end`. Steps tell either of who was hit (Zureziz,
// Darov, R-Uzevi) or of everybody (the tower, sky fields, the mine).
enum class Steps { OfWhoWasHit, OfEverybody };
Json partyFight(Side& party, Fighter& giant, Steps steps, int end = 1);

// Five or ten at once against a giant. Who hasn't beaten it after so many blows has lost.
Json squadFight(Side& squad, Fighter& giant, int blows = 30);

// A dragon ("C") against a raid's boss, which others fight as well. Both may stand in the end.
Json raidFight(Fighter& dragon, Fighter& boss, int blows = 20);

// A prize of the table giant-prizes, as often as it weighs, and how replies tell it.
Json drawPrize(const std::string& fight, int mode, int butNot = 0);
void addPrize(Json& reply, const Json& prize, const std::string& ending = "");

}  // namespace server
