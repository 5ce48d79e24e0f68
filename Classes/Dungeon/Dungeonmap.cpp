#include "Classes/Dungeon/Dungeonmap.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Dungeon/DungeonUnderCastleManager.h"
#include "Classes/Dungeon/Dungeons.h"
#include "Classes/Dungeon/UnderPopup.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/draw/skeleton.h"

#include <algorithm>

static const Screen screen{"Dungeonmap", [](int, int arrival) { return Dungeonmap::createScene(arrival); }};

static constexpr Size room{150, 150};
const std::array<Dungeon, 5> dungeons{{
    {{1, {168, 174}, room, "language/name_dungeon4", {168, 174}, 34},
     "tomb",
     FieldType::Tomb,
     "dungeon/dungeon_boss3"},
    {{2, {400, 227}, room, "language/name_dungeon3", {400, 227}, 28, "worldmap/boss_g"},
     "castle",
     FieldType::UnderCastle,
     "dungeon/dungeon_boss5"},
    {{3, {694, 311}, room, "language/name_dungeon2", {694, 311}, 32, "worldmap/boss_buffdrink"},
     "altar",
     FieldType::Altar,
     "dungeon/dungeon_boss2"},
    {{4, {634, 106}, room, "language/name_dungeon5", {634, 106}, 30, "worldmap/boss_dark"},
     "underdungeon",
     FieldType::UnderDungeon,
     "dungeon/dungeon_boss4"},
    {{5, {108, 374}, room, "language/name_dungeon1", {108, 374}, 30, "worldmap/boss_box"},
     "tree",
     FieldType::Tree,
     "dungeon/dungeon_boss1"},
}};

// --- where the stories go on ------------------------------------------------------------------------------

static constexpr int altarFight = 16, descent = 17, darkFight = 18, lastFight = 20;

static std::vector<FieldType> questPlaces() {
    using enum FieldType;
    constexpr int eggshells = 2;
    switch (int chapter = ScenarioManager::getMyScenarioStatus()) {
    case altarFight: return {UnderCastle};
    case descent:
    case darkFight: return {UnderDungeon};
    case lastFight:
        return ScenarioManager::hasEvolvedHero(ScenarioManager::heroLevel) ? std::vector{UnderDungeon}
                                                                           : std::vector<FieldType>{};
    default:
        if (chapter < ScenarioManager::zurezizOver || ScenarioManager::getZezadScenarioStatus() != eggshells)
            return {};
        return {Tree, Tomb, Altar};
    }
}

// --- the map ----------------------------------------------------------------------------------------------

bool Dungeonmap::init(int how) {
    if (!setUp(Hub::Dungeons, "Crystal.mp3", how)) return false;
    DungeonUnderCastleManager::getInstance()->isInside = false;  // all ways out of the run lead here
    addScenery();
    auto tapped = [this](MenuItem* spot) { onClickFieldBtn(spot); };
    for (const Dungeon& dungeon : dungeons) addSpot(dungeon.spot, tapped);
    constexpr int wayBack = 6;
    float y = GameManager::getInstance()->newYearEvent ? 205 : 160;
    addSpot({wayBack, {740, y}, {120, 60}, "language/Area_1", {720, y}}, tapped);
    addArrow("worldmap/arrow1", {775, y}, {-10, 0});
    for (const Dungeon& dungeon : dungeons)
        if (std::ranges::count(questPlaces(), dungeon.field)) {
            float half = labels->child(dungeon.spot.tag)->width() / 2;
            // Above the name, beside the level.
            addMark(dungeon.spot.signAt + Point{90 - half, 34}, dungeon.spot.tag);
        }
    addBars(PlaceAtSeeStatus::Dungeonmap);
    run(call([this] {
        if (DungeonUnderCastleManager::getInstance()->isHelped) onClickDungeonStunPopup();
        begin();
    }));
    return true;
}

void Dungeonmap::addScenery() {
    constexpr int behind = -1;
    map->add(Sprite::file("w_wh1_dungeon_a.jpg"), {.at = {400, 240}, .z = behind});
    map->add(Sprite::frame("dungeon/w_wh1_dungeon_grave"), {.at = {164, 135}, .z = behind})
        ->run(forever(fadeTo(1, 0), fadeTo(1, 255)));
    struct Figure {
        const char* name;
        Point at;
    };
    for (auto [name, at] : {Figure{"dungeon/tdBg", {134, 271}},
                            {"dungeon/ucBg", {386, 317}},
                            {"dungeon/adBg", {673, 363}},
                            {"dungeon/udBg", {682, 172}}}) {
        std::string files = name;
        if (Skeleton* figure =
                map->add(Skeleton::create(files + ".json", files + ".atlas"), {.at = at, .z = behind}))
            figure->play(0, "animation", true);
    }
}

void Dungeonmap::moveWorldMap() { travel(this, Journey::FromDungeons); }

void Dungeonmap::onTouchEnded(const Touch& touch) {
    constexpr float swipe = 100;
    if (touch.start.x - touch.at.x > swipe) moveWorldMap();
    else HubMap::onTouchEnded(touch);
}

// --- the dungeons -----------------------------------------------------------------------------------------

void Dungeonmap::onClickFieldBtn(MenuItem* spot) {
    updateLabelVisible();
    auto dungeon =
        std::ranges::find_if(dungeons, [&](const Dungeon& one) { return one.spot.tag == spot->getTag(); });
    if (dungeon == dungeons.end()) moveWorldMap();
    else open(*dungeon);
}

void Dungeonmap::open(const Dungeon& dungeon) {
    constexpr int allBosses = 6;
    // A dragon on its run is looked after there.
    Dragon* onRun = dungeon.field == FieldType::UnderCastle ? selectDungeonDragonStat() : nullptr;
    Dragon* dragon = onRun ? onRun : Dragon::getVisibleDragon();
    std::string name = text(dungeon.name);
    if (!isStrongEnough(dragon, dungeon.spot.level, name)) return;
    if (dragon->getBossCleared() < allBosses)
        return noticeText(text("prevBossWarning", dragon->getName(), name));

    // A story's fight is for the main dragon; until that is fit for it, the run goes on.
    int chapter = ScenarioManager::getMyScenarioStatus();
    bool isAltar = dungeon.field == FieldType::UnderCastle && chapter == altarFight;
    bool needsCare = (!onRun || isAltar) && status->checkDragonStatus(PlaceAtSeeStatus::Dungeonmap);
    if (needsCare && !onRun) return;

    if (isAltar && !needsCare) {
        constexpr int firstStage = 1;
        Screens::open({"StoryAdventure", FieldType::StoryAltar, firstStage}, fade(1));
    } else if (dungeon.field == FieldType::UnderDungeon && (chapter == darkFight || chapter == lastFight)) {
        Screens::open({"StoryAdventure", FieldType::StoryUnderDungeon}, fade(1));
    } else {
        UnderPopup::createFor(dungeon)->show(this);
    }
}

// Somebody has helped the dragon that lost below the castle.
void Dungeonmap::onClickDungeonStunPopup() {
    constexpr int rescued = 18;
    DungeonUnderCastleManager::getInstance()->isHelped = false;
    if (Dragon* dragon = Dragon::getVisibleDragon()) dragon->updateDStun(0);
    if (!Honor::earn(rescued)) notice("dungeonHelpMsg");
}
