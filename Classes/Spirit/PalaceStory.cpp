#include "Classes/Spirit/PalaceStory.h"

#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/files/settings.h"

#include <algorithm>

namespace palaceStory {

static constexpr const char *summonKey = "spirit_scenario", *enhanceKey = "enhance_scenario";

static bool isAt(int chapter) { return ScenarioManager::getSkyCastleScenarioStatus() == chapter; }
static bool isDone(const char* key) { return settings::get(key, 0) == 1; }

bool awaitsSummon() { return isAt(summons) && !isDone(summonKey); }
bool awaitsEnhancement() { return isAt(enhances) && !isDone(enhanceKey); }

static void finish(const char* key) {
    settings::set(key, 1);
    settings::flush();
}
void summoned() { finish(summonKey); }
void enhanced() { finish(enhanceKey); }

// The first chapter was left here in the middle, whatever it had come to.
bool playsInHall() {
    static constexpr int any = -1;
    struct Part {
        int chapter, parameter;
    };
    static constexpr Part parts[] = {{1, any},  {6, any}, {10, 2}, {11, any},
                                     {17, any}, {18, 2},  {26, 1}, {27, 2}};
    int chapter = ScenarioManager::getSkyCastleScenarioStatus();
    if (chapter == summons) return isDone(summonKey);
    if (chapter == enhances) return isDone(enhanceKey);
    int parameter = ScenarioManager::getScenarioParameter();
    return std::ranges::any_of(parts, [=](const Part& part) {
        return part.chapter == chapter && (part.parameter == any || part.parameter == parameter);
    });
}

}  // namespace palaceStory
