#pragma once

#include "Classes/Model/World/FieldType.h"
#include "Classes/Model/World/Hub.h"

#include <array>

// The three stories that the game tells: of Zureziz, of Zezad below the sea, and of the castle in the sky.
enum class ScenarioType { Zureziz, Zezad, SkyCastle };

// How far the player has come in them, which opens or closes much of the game. It is kept in the database and
// goes with the player's saved state.
class ScenarioManager {
public:
    // --- where a story stands: the number of its chapter. It moves on by one when the chapter is over.
    static constexpr int zurezizOver = 22, zezadOver = 12;
    static int getMyScenarioStatus();         // of Zureziz: -2 before it begins
    static int getZezadScenarioStatus();      // -1 before it begins
    static int getSkyCastleScenarioStatus();  // 0 before it begins
    static bool updateMyScenarioStatus();     // each: the next chapter
    static bool updateZezadScenarioStatus();
    static bool updateSkyCastleScenarioStatus();
    static void saveScenario(ScenarioType type);  // a chapter was told to its end

    // --- what chapters keep of what happened
    static bool getZezad_isFight();
    static void setZezad_isFight(bool on);
    static bool getZezad_isWin();  // the fight of the tenth chapter
    static void setZezad_isWin(bool on);
    static bool getZezad_isGetPiece2();  // the second part of the second chapter is to come
    static void setZezad_isGetPiece2(bool on);
    static bool getZezad_isGetPiece3();  // ... was reached
    static void setZezad_isGetPiece3(bool on);
    static int getScenarioParameter();  // of the castle in the sky; 2: the way there was bought
    static bool updateScenarioParameter(int value);

    // --- packages that make the stories go on faster: 1 for Zureziz, 2 for Zezad, 3 for both
    static int getScenarioPackage();                               // 0 when none was bought
    [[nodiscard]] static bool updateScenarioPackage(int package);  // with all that is in it, or not at all

    // --- the egg that Zezad's story looks for. Rewards favour the pieces that are missing.
    static constexpr int firstZezadDragon = 125, lastZezadDragon = 154;
    static constexpr int eggHunt = 8;               // the chapter that looks for it
    static int getScenarioEggPieceType();           // 1 to 6; chosen when first asked
    static bool checkScenarioEggPiece(int piece);   // it is missing
    static bool updateScenarioEggPiece(int piece);  // was received
    static void updateScenarioEggPieceType();       // chooses an egg, of which nothing is found yet
    // The dragon that Zureziz's last task asks for, evolved and of that level.
    static constexpr int heroLevel = 35;
    static bool hasEvolvedHero(int level = 1);
    static bool checkEggPiece();           // all pieces of some egg are there
    static bool checkZezadEgg();           // the player has one
    static bool checkZezadDragon();        // ... or has hatched it
    static bool checkZezadDragonLvCond();  // ... and it is grown

    // For the evolution that the twentieth chapter waits for.
    static constexpr std::array evolutionCards{31, 39, 40};

    // --- what the stories put on a hub. Every hub asks when the player comes to it; a fight names its field.
    // Defined in Classes/Scenario: StoryTriggers.cpp and QuestHints.cpp.
    static void checkScenario(Layer* hub, FieldType field = {});  // tells the chapter that is due
    static bool checkPopup(Layer* hub);                           // none is due: windows may open
    static void checkQuestLabelCheck(Layer* hub);                 // shows what the stories wait for
};
