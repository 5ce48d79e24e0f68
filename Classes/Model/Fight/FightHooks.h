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

    // The run under the castle, whose rooms are fights of their own.
    struct CastleRoom {
        int stage = 1;  // rooms since it began
        bool hasBoss = false;
        int reward = 0;  // an item; above 1000 an egg
    };
    std::function<CastleRoom()> enterCastleRoom = [] { return CastleRoom(); };
    std::function<void(Dragon& dragon, bool won)> leaveCastleRoom = [](Dragon&, bool) {};
    std::function<void()> stunnedInCastle = [] {};
};
extern FightHooks fightHooks;
