#include "Classes/Fortune/Prophecy.h"

#include "Classes/Fortune/EggRecipes.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <cstdlib>

// The kind is stored as one digit, and what it speaks of behind it: "2118" is the recipe 118.
enum Kind { Silence = 1, Recipe, Advice, WantedEgg };

static std::string placeOf(const Dragon& dragon) {
    switch (dragon.getType()) {
    case DragonType::Earth: return text("forest");
    case DragonType::Water: return text("beach");
    case DragonType::Fire: return text("firem");
    case DragonType::Wind: return text("snowm");
    case DragonType::Light: {
        bool isFirstOfLight = dragon.getNo() == 1 || dragon.getNo() == 21;
        return text(isFirstOfLight ? "skycastle" : "rainbow-field");
    }
    case DragonType::Dark:
        if (dragon.getSpecial() == 0) return text("underDungeon");
        if (dragon.getSpecial() == 1) return text("treeDungeon");
    }
    return "";
}

static std::string say(int kind, int about) {
    switch (kind) {
    case Recipe:
        if (about >= 0 && about < std::ssize(eggs::hints())) {
            const EggRecipe& recipe = eggs::hints()[static_cast<size_t>(about)];
            return text("comboHint1", eggs::nameOf(recipe.eggs[0]), eggs::nameOf(recipe.eggs[2]),
                        eggs::nameOf(recipe.result));
        }
        break;
    case Advice: return text(format("tip%d", about));
    case WantedEgg:
        if (const Dragon* dragon = Dragon::getDragon(about))
            return text("wantEgg1", dragon->getName(), dragon->getName(), placeOf(*dragon));
        break;
    default: break;
    }
    return text("noComment");
}

static std::string think() {
    int chance = roll(100);
    if (chance >= 75) return format("%d%d", Recipe, roll(static_cast<int>(eggs::hints().size())));
    if (chance >= 50) return format("%d%d", WantedEgg, 1 + roll(33));
    if (chance >= 48) return format("%d%d", Advice, 1 + roll(10));
    return std::to_string(Silence);
}

std::string prophecy() {
    constexpr auto timeKey = "fortuneTipTime", thoughtKey = "fortuneTipCat";
    constexpr int64_t halfHour = 1800;
    int64_t now = Clock::seconds(), until = settings::get(timeKey, now - halfHour);
    if (now > until) {
        settings::set(thoughtKey, think());
        settings::set(timeKey, now - (now - until) % halfHour + halfHour);
        settings::flush();
    }
    std::string thought = settings::get(thoughtKey, "31");
    return say(std::atoi(thought.substr(0, 1).c_str()), thought.empty() ? 0 : std::atoi(&thought[1]));
}
