#include "Classes/Model/Player/SkyStory.h"

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/files/settings.h"

#include <algorithm>
#include <iterator>

namespace skyStory {

static constexpr const char *summonKey = "spirit_scenario", *enhanceKey = "enhance_scenario",
                            *towerKey = "scenario_27", *beastKey = "sky_boss_clear", *coinsKey = "devine_get";

static int chapter() { return ScenarioManager::getSkyCastleScenarioStatus(); }
static int parameter() { return ScenarioManager::getScenarioParameter(); }
static int counted(const char* key) { return settings::get(key, 0); }
static bool isDone(const char* key) { return counted(key) == 1; }

// Settings stay on the device, spirits come along to the next one. Who has too few left for the second lesson
// doesn't wait for it.
bool awaitsSummon() { return chapter() == summons && !isDone(summonKey) && Spirit::getSpiritArr().empty(); }
bool awaitsEnhancement() {
    return chapter() == enhances && !isDone(enhanceKey) && Spirit::getSpiritArr().size() > 1;
}

static void store(const char* key, int value) {
    settings::set(key, value);
    settings::flush();
}
void summoned() { store(summonKey, 1); }
void enhanced() { store(enhanceKey, 1); }

// --- the places -------------------------------------------------------------------------------------------

bool isOpen(Place place) {
    switch (place) {
    case Tower: return chapter() >= 22;
    case Spirits: return chapter() >= summons && !(chapter() <= enhances && goesOnInHall());
    case Beast: return chapter() >= 24;
    case Ruins: return chapter() >= 7;
    case Plain: return chapter() >= 12;
    case Mine: return chapter() >= 2;
    case Palace: break;
    }
    return true;
}

bool goesOnAt(Place place) {
    auto atLeast = [](int count, auto... keys) { return (... && (counted(keys) >= count)); };
    int now = chapter();
    switch (place) {
    case Tower: return now == 22;
    case Palace: return goesOnInHall();
    case Spirits: return false;
    case Beast:
        return (now == 24 && parameter() == 0) || (now == 25 && Item::getItemInfo(ItemNo::crystal) > 11);
    case Ruins:
        return now == 7 || (now == 8 && atLeast(15, "adventure_old")) ||
               (now == 9 && atLeast(3, "queen_bee", "blood_mos"));
    case Plain:
        return now == 12 || (now == 13 && atLeast(3, "flying", "harpy", "ninja")) ||
               (now == 14 && atLeast(30, "adventure_field"));
    case Mine:
        return now == 2 || (now == 3 && Item::getItemInfo(coin) > 9) || now == 4 ||
               (now == 5 && isDone("field1B") && parameter() == 1) || (now == 18 && parameter() == 0) ||
               now == 19;
    }
    return false;
}

struct Part {
    static constexpr int any = -1;
    int chapter, parameter = any;
    const char* key = nullptr;  // of what must have happened

    bool isNow() const {
        return chapter == skyStory::chapter() && (parameter == any || parameter == skyStory::parameter()) &&
               (!key || isDone(key));
    }
};

// The first chapter goes on there wherever it was left.
bool goesOnInHall() {
    static constexpr Part parts[] = {{1}, {6}, {10, 2}, {11}, {17}, {18, 2}, {26, 1}, {27, 2}};
    int now = chapter();
    bool isTaught = (now == summons && !awaitsSummon()) || (now == enhances && !awaitsEnhancement());
    return isTaught || std::ranges::any_of(parts, &Part::isNow);
}

// Who has left a chapter in the middle of a fight begins that part again.
static void repairParameter() {
    struct Lost {
        int chapter, from, to;
    };
    static constexpr Lost lost[] = {{16, 1, 2}, {18, 1, 3}, {24, 1, 2}};
    int now = chapter(), value = parameter();
    if (now == 5 && !isDone("field1B")) (void)ScenarioManager::updateScenarioParameter(1);
    for (auto [in, from, to] : lost)
        if (now == in && value >= from && value <= to) (void)ScenarioManager::updateScenarioParameter(0);
}

bool goesOnAtOnce() {
    static constexpr Part parts[] = {{5, Part::any, "field1B"},
                                     {10, Part::any, "field3B"},
                                     {11, 1},
                                     {15, Part::any, "field2B"},
                                     {16, 0},
                                     {16, 3},
                                     {18, 0},
                                     {23, Part::any, towerKey},
                                     {26, Part::any, beastKey},
                                     {27, Part::any, "gauge_full"}};
    repairParameter();
    return std::ranges::any_of(parts, &Part::isNow);
}

// --- the marks --------------------------------------------------------------------------------------------

std::optional<Mark> mark() {
    if (goesOnInHall()) return Mark{Palace};
    int now = chapter();
    switch (now) {
    case 2:
    case 3:
    case 19: return Mark{Mine};
    case 4: return Mark{Mine, 2};
    case 5: return counted("field1B") ? std::nullopt : std::optional(Mark{Mine, 2});
    case 7:
    case 8:
    case 9: return Mark{Ruins};
    case 10: return counted("field3B") ? std::nullopt : std::optional(Mark{Ruins, 1});
    case 12:
    case 13: return Mark{Plain};
    case 14: return Mark{Plain, counted("adventure_field") > 29 ? 3 : 0};
    case 15: return counted("field2B") ? std::nullopt : std::optional(Mark{Plain, 3});
    case summons:
    case enhances: return Mark{Spirits};
    case 22: return Mark{Tower};
    case 23: return Mark{Tower, 4};
    case 24: return Mark{Beast};
    case 25:
    case 26: return Mark{Beast, Item::getItemInfo(ItemNo::crystal) >= 24 ? 5 : 0};
    case 27: return Mark{Beast, 5};
    default: return {};
    }
}

void beatCobra() {
    if (chapter() == 23) store(towerKey, 1);
}

void clearTower() {
    Dragon::resetBlackMagic();
    Dragon::resetCrazy();
    Item::resetGhostWater();
}

void fightsTold() {
    for (const char* key : {towerKey, beastKey}) store(key, 0);
}

void takeFirstCoins() {
    constexpr int present = 500;
    if (!isDone(coinsKey) && Item::updateUserItemByNo(coin, present)) store(coinsKey, 1);
}

// --- the fields -------------------------------------------------------------------------------------------

void beat(int monster) {
    static constexpr struct {
        int chapter, monster;
        const char* key;
        int most;
    } tasks[] = {{5, 124, "field1B", 1},  {9, 126, "queen_bee", 3}, {9, 127, "blood_mos", 3},
                 {10, 129, "field3B", 1}, {13, 131, "flying", 3},   {13, 132, "harpy", 3},
                 {13, 133, "ninja", 3},   {15, 134, "field2B", 1}};
    constexpr int goldenGolem = 124;
    int now = chapter();
    for (const auto& task : tasks)
        if (task.chapter == now && task.monster == monster && counted(task.key) < task.most) {
            store(task.key, counted(task.key) + 1);
            if (monster == goldenGolem) (void)ScenarioManager::updateScenarioParameter(0);
        }
}

void explored(FieldType field) {
    static constexpr struct {
        int chapter;
        FieldType field;
        const char* key;
    } tasks[] = {{8, FieldType::RuinedCastle, "adventure_old"}, {14, FieldType::DryPlain, "adventure_field"}};
    for (const auto& task : tasks)
        if (task.chapter == chapter() && task.field == field) store(task.key, counted(task.key) + 1);
}

AfterBeast beatBeast(bool isGaugeFull) {
    constexpr auto gaugeKey = "gauge_full";
    int now = chapter();
    if (now > 27) return AfterBeast::Chest;
    if (now == 26 && counted(beastKey) == 0) {
        store(beastKey, 1);
        return AfterBeast::Castle;
    }
    if (isGaugeFull && now == 27 && counted(gaugeKey) == 0) store(gaugeKey, 1);
    return isGaugeFull ? AfterBeast::Chest : AfterBeast::Again;
}

}  // namespace skyStory
