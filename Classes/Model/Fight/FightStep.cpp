/*
 * Turns a server's list of exchanges into step records, in the order told, with the two sides
 * renamed from the player's point of view.
 */
#include "Classes/Model/Fight/FightStep.h"

std::deque<FightStep> readFightSteps(const Reply& process, char side) {
    std::deque<FightStep> steps;
    for (Reply entry : process) {
        FightStep step{
            .att = entry.text("att"),
            .type = entry.text("type"),
            .damage = {entry.integer("damage"), entry.integer("damage2"), entry.integer("damage3")},
            .hp = {entry.integer("hp"), entry.integer("hp2"), entry.integer("hp3")},
            .special = entry.integer("special"),
            .dragon = entry.integer("attDragon"),
            .stage = entry.integer("stage"),
            .damageBuff = entry.integer("dmgBuffed")};
        // For side 'c' the two marks trade places. The else keeps the second swap from undoing the
        // first; other values pass unchanged.
        if (side == 'c' && step.att == "S") step.att = "C";
        else if (side == 'c' && step.att == "C") step.att = "S";
        steps.push_back(std::move(step));
    }
    return steps;
}
