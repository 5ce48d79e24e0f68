#pragma once

#include "Classes/Manager/Database.h"

class Node;

// What the map asks of the stories and the tutorial, until their own services are there.
class ScenarioManager {
public:
    static int getMyScenarioStatus() {
        return db::value("ScenarioManager::getMyScenarioStatus",
                         "SELECT SCENARIO_STATUS FROM TB_SCENARIOS WHERE SCENARIO_NO = 1", -2);
    }
    static int getZezadScenarioStatus() {
        return db::value("ScenarioManager::getZezadScenarioStatus", "SELECT STATUS FROM TB_ZEZAD_SCENARIO",
                         -1);
    }
    static int getSkyCastleScenarioStatus() {
        return db::value("ScenarioManager::getSkyCastleScenarioStatus",
                         "SELECT SCENARIO_STATUS FROM TB_SCENARIOS WHERE SCENARIO_NO = 5", 0);
    }
    static int getScenarioParameter() {
        return db::value("ScenarioManager::getScenarioParameter", "SELECT PARAM FROM TB_SKY_SCENARIO", 0);
    }
    static bool updateSkyCastleScenarioStatus() { return false; }
    static void updateScenarioParameter(int) {}
    static bool checkPopup(Node*) { return true; }
    static void checkScenario(Node*) {}
    static void checkQuestLabelCheck(Node*) {}
};

class TutorialManager {
public:
    static int getBasicTutorialNum() {
        return db::value("TutorialManager::getBasicTutorialNum", "SELECT TUTORIAL_NUM FROM TB_NEW_TUTORIAL",
                         0);
    }
    static int getMyTutorial(const char*) {
        return db::value("TutorialManager::getMyTutorial", "SELECT FIRST_DRAGON FROM TB_USER", 0);
    }
    static bool checkTutorial(Node*) { return false; }
    static void showTutorial(Node*) {}
};
