#include "Classes/Dungeon/UnderDungeonmapScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Grown.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/FieldType.h"
#include "engine/draw/skeleton.h"

#include <algorithm>

static const Screen screen{"UnderDungeonmapScene",
                           [](int, int arrival) { return UnderDungeonmapScene::createScene(arrival); }};

struct UnderDungeonmapScene::Reef {
    Spot spot;
    const char* name;
    FieldType field;
};
const UnderDungeonmapScene::Reef UnderDungeonmapScene::reefs[] = {
    {{2, {107, 215}, {175, 210}, "language/name_darov2", {91, 306}, 32}, "seaStar", FieldType::StarReef},
    {{3, {450, 80}, {270, 130}, "language/name_darov4", {461, 131}, 34}, "seaVolcano", FieldType::SeaVolcano},
    {{4, {670, 175}, {170, 170}, "language/name_darov3", {674, 249}, 35}, "seaStone", FieldType::StoneReef},
};

static constexpr int temple = 1, wayBack = 5;

bool UnderDungeonmapScene::init(int how) {
    if (!setUp(Hub::Sea, "the_deep_ending.mp3", how)) return false;
    addScenery();
    auto tapped = [this](MenuItem* spot) { onClickFieldBtn(spot); };
    addSpot({temple, {390, 370}, {160, 160}, "language/name_darov1", {400, 315}}, tapped);
    for (const Reef& reef : reefs) addSpot(reef.spot, tapped);
    addSpot({wayBack, {580, 425}, {120, 90}, "language/Area_1", {580, 408}}, tapped);
    addArrow("worldmap/arrow5", {580, 445}, {0, 10});
    spots->add(HotSpot::create({90, 90}, nullptr, [this] { onClickRUzevi(); }), {.at = {400, 190}});
    addBars(PlaceAtSeeStatus::Sea);
    run(call([this] { begin(); }));
    return true;
}

void UnderDungeonmapScene::addScenery() {
    constexpr int behind = -1;
    constexpr Point middle{400, 240};
    map->add(Sprite::file("sea_map_bg.jpg"), {.at = middle, .z = behind});
    if (Skeleton* figures =
            map->add(Skeleton::create("darov/bgAni.json", "darov/bgAni.atlas"), {.at = middle, .z = behind}))
        figures->play(0, "animation", true);
}

void UnderDungeonmapScene::onClickFieldBtn(MenuItem* spot) {
    updateLabelVisible();
    int tag = spot->getTag();
    if (tag == wayBack) return travel(this, Journey::FromSea);
    if (tag == temple) return openTemple();
    auto reef = std::ranges::find_if(reefs, [&](const Reef& one) { return one.spot.tag == tag; });
    if (reef != std::end(reefs)) explore(*reef);
}

// The queen of the temple waits for the dragon of the story.
void UnderDungeonmapScene::openTemple() {
    constexpr int queenFight = 10;
    const Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon) return notice("warning_nochar_comment");
    bool isHers = dragon->getNo() >= ScenarioManager::firstZezadDragon &&
                  dragon->getNo() <= ScenarioManager::lastZezadDragon && isGrown(dragon);
    bool isFight = isHers && ScenarioManager::getZezadScenarioStatus() == queenFight &&
                   !ScenarioManager::getZezad_isWin();
    if (isFight) Screens::open({"RUzeviFightScene", 0}, fade(0.5));
    else Screens::open("TempleLayer", fade(0.5));
}

void UnderDungeonmapScene::explore(const Reef& reef) {
    std::string name = text(reef.name);
    if (status->checkDragonStatus(PlaceAtSeeStatus::Sea) ||
        !isStrongEnough(Dragon::getVisibleDragon(), reef.spot.level, name))
        return;
    offerToExplore(name, [field = reef.field] { ::explore({"DarovAdventure", field}, fade(1)); });
}

// He fights for a diamond, once the story is over.
void UnderDungeonmapScene::onClickRUzevi() {
    constexpr int strongEnough = 35;
    const Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || ScenarioManager::getZezadScenarioStatus() < ScenarioManager::zezadOver) return;
    if (dragon->getLevel() < strongEnough) return notice("ruzeviFight30");
    if (status->checkDragonStatus(PlaceAtSeeStatus::Sea)) return;
    ask(text("ruzeviFightMsg"), [] {
        if (UserStatus::getCash() < 1) notice("notEnoughFight");
        else Screens::open({"RUzeviFightScene", 1}, fade(1));
    });
}
