#include "Classes/Model/Player/TutorialManager.h"

#include "Classes/Manager/Database.h"
#include "engine/base/events.h"

TutorialManager* TutorialManager::getInstance() {
    static const Ref<TutorialManager> only = make<TutorialManager>();
    return only;
}

bool TutorialManager::init() {
    events::listen(this, "state_wiped", [this] { tripleMax = fightWon = sentToHealer = arenaSeen = false; });
    return true;
}

int TutorialManager::getBasicTutorialNum() {
    return db::value("TutorialManager::getBasicTutorialNum", "SELECT TUTORIAL_NUM FROM TB_NEW_TUTORIAL", 0);
}

bool TutorialManager::updateBasicTutorialNum(int step) {
    return db::storeOnly("TutorialManager::updateBasicTutorialNum",
                         "INSERT INTO TB_NEW_TUTORIAL (TUTORIAL_NUM) SELECT 0 "
                         "WHERE NOT EXISTS (SELECT 1 FROM TB_NEW_TUTORIAL)",
                         "UPDATE TB_NEW_TUTORIAL SET TUTORIAL_NUM = ?", step);
}

bool TutorialManager::saveTutorial() { return updateBasicTutorialNum(getBasicTutorialNum() + 1); }

bool TutorialManager::getBasicTutorialBegin() {
    return db::value("TutorialManager::getBasicTutorialBegin", "SELECT TUTORIAL_BEGIN FROM TB_NEW_TUTORIAL",
                     false);
}
bool TutorialManager::updateBasicTutorialBegin(bool on) {
    return db::exec("TutorialManager::updateBasicTutorialBegin",
                    "UPDATE TB_NEW_TUTORIAL SET TUTORIAL_BEGIN = ?", on);
}
bool TutorialManager::getCardGet() {
    return db::value("TutorialManager::getCardGet", "SELECT CARD_GET FROM TB_NEW_TUTORIAL", false);
}
bool TutorialManager::updateCardGet(bool on) {
    return db::exec("TutorialManager::updateCardGet", "UPDATE TB_NEW_TUTORIAL SET CARD_GET = ?", on);
}
bool TutorialManager::getCardClear() {
    return db::value("TutorialManager::getCardClear", "SELECT CARD_CLEAR FROM TB_NEW_TUTORIAL", false);
}
bool TutorialManager::updateCardClear(bool on) {
    return db::exec("TutorialManager::updateCardClear", "UPDATE TB_NEW_TUTORIAL SET CARD_CLEAR = ?", on);
}

bool TutorialManager::getMyTutorial(std::string_view mark) {
    if (mark == "FIRST_EGG")
        return db::value("TutorialManager::getMyTutorial", "SELECT FIRST_EGG FROM TB_USER", false);
    return mark == "FIRST_DRAGON" &&
           db::value("TutorialManager::getMyTutorial", "SELECT FIRST_DRAGON FROM TB_USER", false);
}

bool TutorialManager::updateMyTutorial(std::string_view mark) {
    if (mark == "FIRST_EGG")
        return db::exec("TutorialManager::updateMyTutorial", "UPDATE TB_USER SET FIRST_EGG = 1");
    return mark == "FIRST_DRAGON" &&
           db::exec("TutorialManager::updateMyTutorial", "UPDATE TB_USER SET FIRST_DRAGON = 0");
}
