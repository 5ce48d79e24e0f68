#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Model/Fight/FightRules.h"

#include <array>
#include <deque>

// A blow between three dragons and a giant, and what it leaves of all of them.
struct PartyBlow {
    using Kind = Blow::Kind;
    static constexpr Kind AllOut = Blow::Triple;  // at all three, or with all its might

    struct Side {
        int hp = 0;
        int damage = 0, healed = 0;  // by this blow
        Blow::Guard guard = Blow::Hit;
        bool isStruck = false;
    };

    Kind kind = Blow::Normal;
    int by = 0;  // 0 is the giant, 1 to 3 who of the party
    std::array<Side, 3> party;
    Side giant;

    bool isByGiant() const { return by == 0; }
    bool isWon() const { return giant.hp <= 0; }
    bool isLost() const { return party[0].hp <= 0 && party[1].hp <= 0 && party[2].hp <= 0; }
};

// Servers tell either who was struck, with the damage, or what everybody has left.
enum class PartySteps { OfWhoWasHit, OfEverybody };

// From a reply's "process", for a party and a giant that have this much left.
std::deque<PartyBlow> readPartyBlows(const Reply& process, PartySteps form, std::array<int, 3> party,
                                     int giant);
