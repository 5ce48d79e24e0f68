#pragma once

#include <functional>
#include <string>

class Dragon;

// What other parts of the game have to say in a field fight. They set it themselves; until then there is
// nothing of the kind.
struct FightHooks {
    // The spirit that the dragon carries learns with it.
    struct Spirit {
        std::string name;              // empty: there is none
        std::function<void()> showUp;  // it has reached a new level
    };
    std::function<Spirit(int dragonTag, int exp)> spiritLearns = [](int, int) { return Spirit(); };
};
inline FightHooks fightHooks;
