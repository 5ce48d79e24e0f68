#pragma once

#include "Classes/Model/World/Hub.h"
#include "engine/base/object.h"

#include <string_view>

// How far the tutorial has led a new player: twelve steps on the map, in the cave, in fights and shops, and
// one of its own that explains cards. The steps are kept in the database and go with the player's saved
// state.
class TutorialManager : public Object {
public:
    static constexpr int finished = 12;
    static constexpr int cardStep = 100;  // at any time, once the first card was found

    static TutorialManager* getInstance();
    bool init();

    static int getBasicTutorialNum();  // the step: 0 to 12
    static bool updateBasicTutorialNum(int step);
    static bool saveTutorial();  // the next step

    // A fight has brought what step 5, 7 or 9 speaks of.
    static bool getBasicTutorialBegin();
    static bool updateBasicTutorialBegin(bool on);
    static bool getCardGet();  // a fight has shown the first card
    static bool updateCardGet(bool on);
    static bool getCardClear();  // cards were explained
    static bool updateCardClear(bool on);
    static bool isCardStepDue() { return getCardGet() && !getCardClear(); }

    // Marks of the account: "FIRST_EGG" is set once the first egg was given, "FIRST_DRAGON" as long as it has
    // not hatched. Updating turns them over.
    static bool getMyTutorial(std::string_view mark);
    static bool updateMyTutorial(std::string_view mark);

    // --- on the screen. Every hub asks when the player comes to it; who visits a friend's cave doesn't.
    // Defined in Classes/Tutorial/TutorialStart.cpp.
    static bool checkTutorial(Layer* hub, bool fromFight = false);  // true: a step begins
    static bool showTutorial(Layer* hub);                           // begins it whatever else there is
    static void skipTutorial();                                     // goes on with what comes next

    // --- what a step leaves for the next screen; nothing of it outlives the game's end
    bool getTripleMax() const { return tripleMax; }  // the next level adds all it can
    void setTripleMax(bool on) { tripleMax = on; }
    bool getIsAdventure() const { return fightWon; }  // the first one: its level ends the step
    void setIsAdventure(bool on) { fightWon = on; }
    bool getUseMedicine() const { return sentToHealer; }
    void setUseMedicine(bool on) { sentToHealer = on; }
    bool getArenaSeen() const { return arenaSeen; }
    void setArenaSeen(bool on) { arenaSeen = on; }

private:
    bool tripleMax = false, fightWon = false, sentToHealer = false, arenaSeen = false;
};
