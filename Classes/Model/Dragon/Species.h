#pragma once

#include "Classes/Manager/Scrambled.h"
#include "engine/base/geometry.h"

#include <array>
#include <string>

enum class DragonType { Earth = 1, Water, Fire, Wind, Light, Dark };

// A kind of dragon, as the master data describes it. All dragons of the kind share it.
struct Species {
    Scrambled no;
    std::string name, comment;
    std::string element;     // "E", "W", "F", "w", "L" or "D": "W" is water, "w" is wind
    Scrambled hp, att, def;  // what one hatches with at best, plus one
    int hpWeight = 0, attWeight = 0, defWeight = 0;  // what each level adds at best
    int capsuleType = 0;                             // 1 to 6: the column of the evolution tables
    int capsuleSteps = 0;                            // how often it can evolve
    int special = 0;                                 // its group in random draws
    std::string image;
    int music = 0;
    int useLevel = 0;
    bool bookSpecial = false;  // stands on the special page of the collection book
    bool specialBreeding = false;
    // Where it never comes from.
    bool elementBlock = false, breedBlock = false, adventureBlock = false, randomEggBlock = false,
         eggCombinationBlock = false;
    std::string capsulePosition;
    int capsuleWarEffect = 0, capsule2WarEffect = 0, capsuleStartPosition = 0;

    // How far its pictures are off their places.
    struct Offsets {
        Point child1, child2, adult, capsule, capsule2;
    } padding, teamPadding;
    Point colosseumPadding, colosseumCapsulePadding, colosseumCapsule2Padding;
    // Where its skill's effects start.
    std::array<Point, 2> adultEffects, capsule2Effects;
};
