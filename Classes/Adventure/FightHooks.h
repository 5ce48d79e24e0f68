#pragma once

#include <functional>
#include <string>

class Adventure;

// What stories, the tutorial and other parts of the game have to say in a field fight. They set it
// themselves; until then there is nothing of the kind.
struct FightHooks {
    // --- stories: how far each has come, and the package that the player has bought
    std::function<int()> mainStory = [] { return -2; };
    std::function<int()> seaStory = [] { return -1; };
    std::function<int()> skyStory = [] { return 0; };
    std::function<int()> storyPackage = [] { return 0; };
    std::function<void()> advanceMainStory = [] {};
    std::function<bool(int piece)> isStoryPieceMissing = [](int) { return false; };
    std::function<int()> storyEggKind = [] { return 1; };
    // A chapter may be due when a fight begins. The others are told over the fight, which then is theirs.
    std::function<void(Adventure& fight)> checkStory = [](Adventure&) {};
    std::function<void(Adventure& fight)> tellMainStory = [](Adventure&) {};
    std::function<void(Adventure& fight)> tellSeaStory = [](Adventure&) {};

    // --- the tutorial: its step, and whether a fight has made the next one begin
    std::function<int()> tutorialStep = [] { return 12; };
    std::function<bool()> isTutorialBegun = [] { return true; };
    std::function<void()> beginTutorial = [] {};
    std::function<void()> foundCard = [] {};
    std::function<void()> wonTutorialFight = [] {};
    std::function<void(Adventure& fight)> checkTutorial = [](Adventure&) {};

    // --- the window of a new level, which also stores it; `then` follows it
    std::function<void(int from, int to, int exp, std::function<void()> then)> showLevels =
        [](int, int, int, const std::function<void()>&) {};

    // --- spirits: the one that the dragon carries learns with it
    struct Spirit {
        std::string name;              // empty: there is none
        std::function<void()> showUp;  // it has reached a new level
    };
    std::function<Spirit(int dragonTag, int exp)> spiritLearns = [](int, int) { return Spirit(); };

    // --- events: their gauge, and the maple leaves
    std::function<void(int points)> fillGiftGauge = [](int) {};
    std::function<void(int leaves)> gatherLeaves = [](int) {};

    // --- the run under the castle, whose rooms are fights of their own
    struct CastleRoom {
        int no = 0;     // where the run goes on
        int stage = 1;  // rooms since it began
        bool hasBoss = false;
        int reward = 0;  // an item; above 1000 an egg
    };
    std::function<CastleRoom()> enterCastleRoom = [] { return CastleRoom(); };
    std::function<void(bool won)> leaveCastleRoom = [](bool) {};
    std::function<void()> stunnedInCastle = [] {};
};
extern FightHooks fightHooks;
