// What the stories wait for, in the words of the box that the hubs show.
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Scenario/QuestInstructionBox.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>

namespace {

using Hints = std::vector<std::string>;

// --- Zureziz ----------------------------------------------------------------------------------------------

// A dragon of the first kind is to evolve: with a capsule, which the fortune teller makes of three cards.
Hints evolutionHints() {
    if (ScenarioManager::hasEvolvedHero())
        return {text("zureziz_quest_20_3", ScenarioManager::hasEvolvedHero(ScenarioManager::heroLevel))};

    constexpr int capsule = 94;
    bool hasDragon = std::ranges::any_of(Dragon::getMyDragons(),
                                         [](const Dragon* dragon) { return dragon->getNo() == 1; });
    if (Item::getItemInfo(capsule)) {
        if (hasDragon) return {text("zureziz_quest_20_6")};
        return {text("zureziz_quest_20_1", 0), text("zureziz_quest_20_support")};
    }
    auto held = Card::getUserCards();
    auto cards = std::ranges::count_if(ScenarioManager::evolutionCards, [&](int no) {
        return std::ranges::any_of(held, [&](const Card* card) { return card->no == no && card->count > 0; });
    });
    if (hasDragon && cards == std::ssize(ScenarioManager::evolutionCards))
        return {text("zureziz_quest_20_5")};
    return {text("zureziz_quest_20_1", hasDragon), text("zureziz_quest_20_2", cards),
            text("zureziz_quest_20_support")};
}

Hints zurezizHints(int chapter) {
    constexpr int evolution = 20, tasks[] = {0, 4, 6, 8, 10, 12, 14, 16, 17, 18};
    constexpr int inTheTent[] = {2, 11, 19};  // for who has left there in the middle
    if (chapter == evolution) return evolutionHints();
    if (std::ranges::count(inTheTent, chapter)) return {text("zureziz_quest_10")};
    if (std::ranges::count(tasks, chapter)) return {text(format("zureziz_quest_%d", chapter))};
    return {};
}

// --- Zezad ------------------------------------------------------------------------------------------------

std::string eggHuntHint() {
    std::vector<TextValue> found;
    for (const EggPiece* egg : EggPiece::getPieceList())
        found.emplace_back(std::ranges::count_if(egg->pieces, [](int count) { return count > 0; }));
    return fillText(text("darov_quest_8"), found);
}

Hints zezadHints(int chapter) {
    switch (chapter) {
    case 2:
        return {text("darov_quest_2",
                     !ScenarioManager::getZezad_isGetPiece2() && ScenarioManager::getZezad_isGetPiece3())};
    case 8: return {eggHuntHint()};
    case 10: return {text(ScenarioManager::checkZezadDragonLvCond() ? "darov_quest_10_2" : "darov_quest_10")};
    case 3:
    case 5:
    case 6:
    case 9: return {text(format("darov_quest_%d", chapter))};
    default: return {};
    }
}

// --- the castle in the sky --------------------------------------------------------------------------------

// The fights there count in the settings.
int counted(const char* key) { return settings::get(key, 0); }

Hints skyHints(int chapter) {
    switch (chapter) {
    case 3: return {text("sky_scenario_quest1", Item::getItemInfo(skyStory::coin))};
    case 8: return {text("sky_scenario_quest2", counted("adventure_old"))};
    case 9: return {text("sky_scenario_quest3", counted("queen_bee"), counted("blood_mos"))};
    case 13: return {text("sky_scenario_quest4", counted("flying"), counted("harpy"), counted("ninja"))};
    case 14: return {text("sky_scenario_quest5", counted("adventure_field"))};
    case 25: return {text("sky_scenario_quest6", Item::getItemInfo(ItemNo::crystal))};
    default: return {};
    }
}

Hints hintsFor(int hub) {
    if (hub == Hub::SkyCastle) return skyHints(ScenarioManager::getSkyCastleScenarioStatus());
    if (hub != Hub::Worldmap && hub != Hub::Dungeons && hub != Hub::Sea) return {};
    Hints hints = zurezizHints(ScenarioManager::getMyScenarioStatus());
    return hints.empty() ? zezadHints(ScenarioManager::getZezadScenarioStatus()) : hints;
}

}  // namespace

void ScenarioManager::checkQuestLabelCheck(Layer* hub) {
    constexpr int boxTag = 50;
    auto box = hub->child<QuestInstructionBox>(boxTag);
    Hints hints = hintsFor(hub->getTag());
    if (hints.empty()) {
        if (box) box->remove();
        return;
    }
    // As high as the signs of each map let it be.
    int map = hub->getTag();
    Point at;
    if (map == Hub::Worldmap) at = {10, -110};
    else if (map == Hub::Dungeons && SystemApp::hasSkyUpdate()) at = {0, -110};
    else if (map == Hub::Sea) at = {0, -33};
    if (!box) box = hub->add(QuestInstructionBox::create(), {.at = at, .z = 11, .tag = boxTag});
    if (box) box->changeLabel(hints);
}
