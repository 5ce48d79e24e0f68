// Where the tutorial's steps begin, and where they lead when they are skipped.
#include "Classes/Common/Screens.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Tutorial/TutorialLayer.h"
#include "Classes/Tutorial/TutorialSteps.h"

static int currentStep() {
    return TutorialManager::isCardStepDue() ? TutorialManager::cardStep
                                            : TutorialManager::getBasicTutorialNum();
}

// The potions of the fourth step need a second level to take back.
static void bringToSecondLevel(Dragon& dragon) {
    constexpr int growthPotion = 17;
    if (dragon.getLevel() == 2) return;
    Dragon::Stats now{dragon.getHp(), dragon.getAtt(), dragon.getDef()};
    (void)Dragon::setPrevStats(now);
    (void)dragon.setMyDragonList({now.hp + 7, now.att + 1, now.def + 1}, 2, 0, 0);
    if (Item::getItemInfo(growthPotion))
        (void)Item::updateUserItemByNo(growthPotion, -1, "투토리얼에서 차감");
}

bool TutorialManager::checkTutorial(Layer* hub, bool fromFight) {
    bool isMap = hub->getTag() == Hub::Worldmap;
    int step = getBasicTutorialNum();
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!getMyTutorial("FIRST_DRAGON")) {
        if (step == 0) updateBasicTutorialNum(finished);  // the dragon is older than the tutorial
        if (step == 0 || (isMap && !dragon)) return false;
    }
    if (isMap && step == 4 && dragon) bringToSecondLevel(*dragon);
    if (isMap && step == 11 && fromFight && !isCardStepDue()) return false;
    return showTutorial(hub);
}

bool TutorialManager::showTutorial(Layer* hub) {
    const TutorialStep* step = TutorialStep::due(hub->getTag(), currentStep());
    if (!step) return false;
    constexpr int firstToSkip = 5;
    hub->add(TutorialLayer::create(step->moments, step->no >= firstToSkip), {.z = StoryPlayer::z});
    return true;
}

void TutorialManager::skipTutorial() {
    bool isCard = isCardStepDue();
    updateBasicTutorialBegin(false);
    if (isCard) {
        updateCardClear(true);
    } else {
        constexpr int first = 5, next[] = {7, 7, 9, 9, 10, 11, finished};
        int step = getBasicTutorialNum();
        if (step < first || step >= finished) return;
        updateBasicTutorialNum(next[step - first]);
    }
    Screens::open("Worldmap", fade(1));
}
