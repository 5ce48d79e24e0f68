// When the stories of Zureziz and Zezad go on: a chapter begins as the player comes to its hub.
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Grown.h"
#include "Classes/Model/Fight/StoryFight.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>

namespace {

// --- what chapters wait for -------------------------------------------------------------------------------

using Condition = bool (*)();
bool always() { return true; }
bool never() { return false; }

bool hasDragon() { return Dragon::getVisibleDragon(); }
bool isStunned() {
    Dragon* dragon = Dragon::getVisibleDragon();
    return dragon && dragon->getStun() == 1;
}
bool isChampion() {
    Dragon* dragon = Dragon::getVisibleDragon();
    return dragon && dragon->getLevel() >= 30 && dragon->getBossCleared() >= 6;
}
bool hasFoundEgg() {
    return ScenarioManager::checkZezadDragon() || ScenarioManager::checkZezadEgg() ||
           ScenarioManager::checkEggPiece();
}

// Chapters that are told once, and then wait on the same hub.
std::string toldKey(int chapter) { return format("SCVIEW_%d", chapter); }
template<int chapter> bool isUntold() { return settings::get(toldKey(chapter), 0) != 1; }

// --- the chapters -----------------------------------------------------------------------------------------

struct Chapter {
    int hub, number;
    Condition isDue = always;
    Condition keepsWindows = isDue;  // nothing else may open before it
};
constexpr Chapter zurezizChapters[] = {
    {Hub::Worldmap, -2, isChampion, never},
    {Hub::Worldmap, -1, hasDragon, isStunned},
    {Hub::Worldmap, 1},
    {Hub::Fortune, 2},
    {Hub::Worldmap, 3},
    {Hub::Worldmap, 5},
    {Hub::Worldmap, 7},
    {Hub::Worldmap, 9},
    {Hub::Fortune, 10},
    {Hub::Fortune, 11},
    {Hub::Worldmap, 13},
    {Hub::Worldmap, 15},
    {Hub::Dungeons, 17},
    {Hub::Worldmap, 18, isUntold<18>},
    {Hub::Fortune, 19},
    {Hub::Worldmap, 20, isUntold<20>},
    {Hub::Worldmap, 21},
};
constexpr Chapter zezadChapters[] = {
    {Hub::Worldmap, -1, isMainDragonGrown},
    {Hub::Worldmap, 0, isMainDragonGrown},
    {Hub::Worldmap, 1},
    {Hub::Worldmap, 4},
    {Hub::Sea, 6},
    {Hub::Worldmap, 7},
    {Hub::Worldmap, 8, hasFoundEgg, ScenarioManager::checkEggPiece},
    {Hub::Sea, 8, hasFoundEgg},
    {Hub::Worldmap, 9, ScenarioManager::checkZezadDragon},
    {Hub::Sea, 10, ScenarioManager::getZezad_isWin},
    {Hub::Worldmap, 11},
};

// The others of Zureziz begin in the midst of a fight, some time after the main dragon has beaten so many
// bosses.
struct FightChapter {
    int number;
    FieldType field;
    int bosses;
};
constexpr FightChapter fightChapters[] = {
    {4, FieldType::Forest, 1}, {6, FieldType::CloudCastle, 5},   {8, FieldType::FireMountain, 3},
    {12, FieldType::Beach, 2}, {14, FieldType::SnowMountain, 4},
};

template<class Chapters> const Chapter* find(const Chapters& chapters, int hub, int number) {
    auto found = std::ranges::find_if(
        chapters, [&](const Chapter& one) { return one.hub == hub && one.number == number; });
    return found == std::end(chapters) ? nullptr : found;
}

bool beginsInFight(int number, FieldType field) {
    auto chapter = std::ranges::find(fightChapters, number, &FightChapter::number);
    if (chapter == std::end(fightChapters) || chapter->field != field) return false;
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || dragon->getBossCleared() < chapter->bosses) return false;
    int package = ScenarioManager::getScenarioPackage();
    return package == 1 || package == 3 || randomInt(1, 100) <= 30;
}

bool hasZezad() {
    return Market::current().name != "POLAND" &&
           ScenarioManager::getMyScenarioStatus() >= ScenarioManager::zurezizOver;
}

// --- telling them -----------------------------------------------------------------------------------------

void tellZureziz(Layer* hub, int chapter) {
    if (chapter == 18 || chapter == 20) {
        settings::set(toldKey(chapter), 1);
        settings::flush();
    }
    SystemApp::requestMobilAppTrackingMeasure(format("scenario%d", chapter));
    tellOver(hub, "ZurezizScenarioLayer");
    constexpr int healed = -1;  // the story has hurt the dragon, and ends that
    if (chapter == healed) Dragon::getVisibleDragon()->updateDStun(0);
}

}  // namespace

void ScenarioManager::checkScenario(Layer* hub, FieldType field) {
    checkQuestLabelCheck(hub);
    int place = hub->getTag(), zureziz = getMyScenarioStatus();
    if (place == Hub::Fight && beginsInFight(zureziz, field)) {
        if (auto fight = dynamic_cast<StoryFights*>(hub)) fight->chapter.isAwaited = true;
        return tellZureziz(hub, zureziz);
    }
    if (const Chapter* chapter = find(zurezizChapters, place, zureziz); chapter && chapter->isDue())
        return tellZureziz(hub, zureziz);

    if (!hasZezad()) return;
    int zezad = getZezadScenarioStatus();
    const Chapter* chapter = find(zezadChapters, place, zezad);
    if (!chapter || !chapter->isDue()) return;
    constexpr int eggHunt = 8;  // who has hatched the egg already goes on with what follows that
    if (zezad == eggHunt && checkZezadDragon()) updateZezadScenarioStatus();
    SystemApp::requestMobilAppTrackingMeasure(format("zezadScenario%d", zezad));
    tellOver(hub, "ZezadScenarioLayer");
}

bool ScenarioManager::checkPopup(Layer* hub) {
    const Chapter* zureziz = find(zurezizChapters, hub->getTag(), getMyScenarioStatus());
    if (zureziz && zureziz->keepsWindows()) return false;
    const Chapter* zezad = find(zezadChapters, hub->getTag(), getZezadScenarioStatus());
    return !zezad || !hasZezad() || !zezad->keepsWindows();
}
