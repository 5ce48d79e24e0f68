// Where the tutorial's steps begin, and where they lead when they are skipped.
#include "Classes/Common/Screens.h"
#include "Classes/Model/Dragon.h"
#include "Classes/Model/Item.h"
#include "Classes/Model/TutorialManager.h"

#include <algorithm>
#include <iterator>

namespace {

using Condition = bool (*)();
bool always() { return true; }
bool isGrown() {
    Dragon* dragon = Dragon::getVisibleDragon();
    return dragon && dragon->getLevel() >= 20;
}
bool isSentToHealer() { return TutorialManager::getInstance()->getUseMedicine(); }

struct Start {
    int hub, step;
    Condition isDue = always;
};
constexpr Start starts[] = {
    {Hub::Worldmap, 0},
    {Hub::Worldmap, 1},
    {Hub::Cave, 1},
    {Hub::Worldmap, 2},
    {Hub::Fight, 2},
    {Hub::Worldmap, 3},
    {Hub::Worldmap, 4},
    {Hub::Cave, 4},
    {Hub::Worldmap, 5, TutorialManager::getBasicTutorialBegin},
    {Hub::Cave, 6},
    {Hub::Worldmap, 7, TutorialManager::getBasicTutorialBegin},
    {Hub::Shop, 8},
    {Hub::Worldmap, 9, TutorialManager::getBasicTutorialBegin},
    {Hub::Fortune, 9, isSentToHealer},
    {Hub::Worldmap, 10, isGrown},
    {Hub::Colosseum, 10},
    {Hub::Worldmap, 11, isGrown},
};

// The fourth step shows what happens from level 2 on, with one growth potion.
void prepareFourthStep() {
    constexpr int growthPotion = 17;
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || dragon->getLevel() == 2) return;
    (void)dragon->setMyDragonList({dragon->getHp() + 7, dragon->getAtt() + 1, dragon->getDef() + 1}, 2, 0, 0);
    if (Item::getItemInfo(growthPotion))
        (void)Item::updateUserItemByNo(growthPotion, -1, "투토리얼에서 차감");
}

}  // namespace

bool TutorialManager::checkTutorial(Layer* hub, bool fromFight) {
    int step = getBasicTutorialNum();
    bool hasHatched = !getMyTutorial("FIRST_DRAGON");
    if (step == 0 && hasHatched) {  // before there was a tutorial
        updateBasicTutorialNum(finished);
        return false;
    }
    int place = hub->getTag();
    if (place == Hub::Worldmap) {
        if (hasHatched && !Dragon::getVisibleDragon()) return false;
        if (isCardStepDue()) return showTutorial(hub), true;
        if (step == 11 && fromFight) return false;
    }
    auto start =
        std::ranges::find_if(starts, [&](const Start& one) { return one.hub == place && one.step == step; });
    if (start == std::end(starts) || !start->isDue()) return false;
    if (place == Hub::Worldmap && step == 4) prepareFourthStep();
    showTutorial(hub);
    return true;
}

void TutorialManager::showTutorial(Layer* hub) {
    hub->add(Screens::createPiece("TutorialLayer", hub), {.z = 9999});
}

void TutorialManager::skipTutorial() {
    if (isCardStepDue()) {
        updateCardClear(true);
        updateBasicTutorialBegin(false);
    } else {
        constexpr int first = 5, next[] = {7, 7, 9, 9, 10, 11, finished};
        int step = getBasicTutorialNum();
        updateBasicTutorialBegin(false);
        if (step < first || step >= finished) return;
        updateBasicTutorialNum(next[step - first]);
    }
    Screens::open("Worldmap", fade(1));
}
