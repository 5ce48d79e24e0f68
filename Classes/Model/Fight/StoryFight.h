#pragma once

// A fight that belongs to a story: who waits, and what is said as it begins.
struct StoryFight {
    int monster;                // of the catalogue
    const char* words = "";     // a key; none: the monster's own
    const char* superior = "";  // the element that its tricks don't work on
    double startsAfter = 0;     // by itself; 0: the player chooses to fight or to run
    // It is as strong as the dragon, unless something else is told of the monster.
    int hp = 0, att = 0, def = 0;
    int hero = 0;  // a dragon that, once it has evolved, has much more life and strength here
};

// The screen below a story that can hold its fights.
class StoryFights {
public:
    virtual void begin(const StoryFight& fight) = 0;

    struct Chapter {
        bool isAwaited = false;   // it goes on after this fight
        bool isWon = false;       // what is told comes after it
        bool isAltarWon = false;  // ... after the last of those at the altar
        int stage = 0;            // at the altar: 1 to 5
    } chapter;

protected:
    ~StoryFights() = default;
};
