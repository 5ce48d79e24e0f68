#pragma once

#include "Classes/Manager/Reply.h"

#include <array>
#include <deque>
#include <string>

// One exchange of blows that a server has computed, as arenas, raids and fights of three tell it. What a
// fight doesn't tell is 0.
struct FightStep {
    std::string att;                    // in arenas "S" who waited in the room, "C" who came
    std::string type;                   // how it was struck and taken: "N", "CM" ...
    std::array<int, 3> damage{}, hp{};  // of the one that was struck, or of each
    int special = 0;                    // 1: the striker's own skill
    int dragon = 0;                     // who of three strikes
    int stage = 0;                      // of a tag match
    int damageBuff = 0;                 // 1: the striker's side is helped, -1: the other one
};

// From a reply's "process". The player's side is 's' or 'c'; in what is returned, "S" is always the player.
std::deque<FightStep> readFightSteps(const Reply& process, char side = 's');
