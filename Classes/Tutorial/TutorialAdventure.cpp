#include "Classes/Tutorial/TutorialAdventure.h"

#include "Classes/Common/Screens.h"
#include "Classes/Model/Player/TutorialManager.h"

static const Screen screen{"TutorialAdventure", TutorialAdventure::createScene};

void TutorialAdventure::openMap() {
    constexpr int sideOfFields = 1;
    Screens::open({"Worldmap", sideOfFields}, fade(1));
}

Monster* TutorialAdventure::meet() { return Monster::createWithMonsterNo(1); }

void TutorialAdventure::setMonsterStat() {
    Adventure::setMonsterStat();
    monster->setAtt(1);
}

void TutorialAdventure::showFightRunBtn() {
    Adventure::showFightRunBtn();
    TutorialManager::checkTutorial(this);
}

// The dragon's level is explained in any case: its window leads on. Without it the map begins the fight anew.
void TutorialAdventure::showFightWin() {
    removeNumbers();
    FieldRewards::Gain gain = winnings();
    say(gain.words);
    if (!showLevel(gain)) thenHome();
}
