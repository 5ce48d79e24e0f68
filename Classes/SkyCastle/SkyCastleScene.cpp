#include "Classes/SkyCastle/SkyCastleScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/World/FieldType.h"
#include "Classes/Session/Request.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/draw/skeleton.h"

#include <algorithm>
#include <iterator>

static const Screen screen{"SkyCastleScene", [](int, int arrival) { return SkyCastleScene::scene(arrival); }};

static constexpr int level = 40, wayBack = 1;
static constexpr const char* story = "SkyCastleScenarioLayer";
static constexpr double drift = 5;  // seconds each way

// --- the places -------------------------------------------------------------------------------------------

struct SkyCastleScene::Building {
    Spot spot;
    const char* name;    // its key
    const char* screen;  // behind it; none: a field to explore
    FieldType field = {};
    bool needsFitDragon = false;
    Transition way = fade(1, white);
};

// Each can be tapped at its sign, too.
const SkyCastleScene::Building SkyCastleScene::buildings[] = {
    {{skyStory::Tower, {680, 280}, {170, 200}, "language/name_sky6", {710, 350}, level},
     "bg_sky_tower",
     "TowerLobbyScene"},
    {{skyStory::Palace, {290, 300}, {200, 200}, "language/name_sky1", {220, 350}, level},
     "sky_castle",
     "SkyMazeLobbyScene"},
    {{skyStory::Spirits, {450, 385}, {80, 130}, "language/name_sky2", {450, 430}},
     nullptr,
     "SkySpiritPalaceScene"},
    {{skyStory::Beast, {325, 135}, {150, 110}, "language/name_sky7", {350, 170}, level},
     "sky_palace_under_name",
     "SkySlayerBattleScene",
     FieldType::UnderPalace,
     true},
    {{skyStory::Ruins, {90, 105}, {180, 210}, "language/name_sky4", {80, 170}, level},
     "bg_ruinedcastle",
     nullptr,
     FieldType::RuinedCastle,
     true},
    {{skyStory::Plain, {520, 235}, {135, 150}, "language/name_sky5", {540, 290}, level},
     "bg_dryplain",
     nullptr,
     FieldType::DryPlain,
     true},
    {{skyStory::Mine, {625, 65}, {350, 130}, "language/name_sky3", {600, 110}, level},
     "bg_sky_mine",
     "MineScene",
     FieldType::SkyMine,
     true,
     fade(0.3)},
};

bool SkyCastleScene::init(int how) {
    if (!setUp(Hub::SkyCastle, "Sky_World_map.mp3", how)) return false;
    addScenery();
    addBirds();
    for (const Building& building : buildings)
        addSpot(building.spot, [this](MenuItem* spot) { clickFieldBtn(spot); });
    addSpot({wayBack, {width() / 2, 42}, {150, 70}, "language/Area_1", {width() / 2 + 15, 62}},
            [this](MenuItem* spot) { clickFieldBtn(spot); });
    addArrow("worldmap/arrow4", {width() / 2, 27}, {0, -10});
    addBars(PlaceAtSeeStatus::SkyCastle);
    bool goesOn = skyStory::goesOnAtOnce();
    run(call([=, this] {
        if (!goesOn || !tellOver(this, story)) begin();
    }));
    checkQuestMark();
    askTower(!goesOn);
    return true;
}

// --- the picture ------------------------------------------------------------------------------------------

static void floats(Node* thing, Point way) {
    if (thing) thing->run(forever(moveBy(drift, way), moveBy(drift, way * -1)));
}

void SkyCastleScene::addScenery() {
    constexpr int behind = -1;
    map->add(Sprite::file("w_wh1_sky_bg_a.jpg"), {.at = getContentSize().middle(), .z = -2});
    float more = static_cast<float>(randomInt(0, 9));
    Point up{0, 10 + more}, aside{20 + more, 0};
    if (Skeleton* tower = map->add(Skeleton::create("skypalace/tower.json", "skypalace/tower.atlas"),
                                   {.at = {665, 270}, .z = behind})) {
        tower->play(0, "animation", true);
        floats(tower, {0, static_cast<float>(randomInt(5, 9))});
    }
    struct Thing {
        const char* frame;
        Point at, anchor, way;
    };
    constexpr Point middle{0.5f, 0.5f};
    const Thing things[] = {{"skypalace/w_wh1_sky_castle", {330, 260}, middle, up},
                            {"skypalace/w_wh1_sky_cloud", {490, 370}, middle, aside},
                            {"skypalace/w_wh1_sky_ancient", {0, 0}, {0, 0}, aside},
                            {"skypalace/w_wh1_sky_field", {520, 210}, middle, aside},
                            {"skypalace/w_wh1_sky_mine", {800, 0}, {1, 0}, {}},
                            {"skypalace/w_wh1_sky_black", {800, 510}, {1, 1}, aside}};
    for (auto& [frame, at, anchor, way] : things)
        floats(map->add(Sprite::frame(frame), {.at = at, .anchor = anchor, .z = behind}), way);
    map->add(Sprite::frame("skypalace/w_wh1_sky_mine_light"),
             {.at = {745, 30}, .anchor = {1, 0}, .z = behind})
        ->run(forever(fadeTo(2, 0), fadeTo(2, 255)));

    struct Moving {
        const char* frames;
        int count;
        Point at;
    };
    for (auto [frames, count, at] : {Moving{"skypalace/w_wh1_sky_chain%02d", 12, {293, 100}},
                                     {"skypalace/w_wh1_sky_flag%02d", 8, {293, 250}}}) {
        Sprite* thing = map->add(Sprite::frame(format(frames, 1)), {.at = at, .z = behind});
        thing->run(forever(animate(frames, 1, count, 0.15)));
        floats(thing, up);
    }
}

void SkyCastleScene::addBirds() {
    for (int i = randomInt(1, 5); i > 0; --i) {
        constexpr float outside = 40;
        double seconds = randomInt(8, 20);
        float y = 230 + static_cast<float>(randomInt(0, 200));
        Sprite* bird = map->add(Sprite::frame("skypalace/w_wh1_sky_bird01"), {.at = {-outside, y}, .z = -1});
        bird->run(forever(animate("skypalace/w_wh1_sky_bird%02d", 1, 4, 0.15)));
        bird->run(sequence(wait(randomInt(0, 8)), forever(moveTo(seconds, {width() + outside, y}),
                                                          ::place({-outside, y}), wait(3))));
    }
}

// Where the story goes on.
void SkyCastleScene::checkQuestMark() {
    auto mark = skyStory::mark();
    if (!mark) return;
    auto building = std::ranges::find(buildings, mark->place, [](const Building& b) { return b.spot.tag; });
    Point sign = building->spot.signAt;
    float half = Sprite::frame("language/name_sky2")->width() / 2;
    if (mark->boss)
        labels->add(Sprite::frame(format("skypalace/boss_%d", mark->boss)), {.at = sign + Point{half, 34}});
    else addMark({std::max(sign.x - half - 12, 26.0f), sign.y}, mark->place);
}

// --- news -------------------------------------------------------------------------------------------------

// The map can be used without them, and no message lies over a story. That the tower has begun anew is told
// once: it counts also when the player is on the way there already.
void SkyCastleScene::askTower(bool says) {
    auto hear = whileAlive(this, [this](const Reply& reply) { hearOfTower(reply); });
    auto onReply = [hear](const Reply& reply) mutable {
        if (reply.integer("flag") == 1) skyStory::clearTower();
        if (reply.isReadable()) hear(reply);
    };
    NetworkManager::getInstance()->loadJson("tower/checkMonsterStat.php", {}, onReply,
                                            {.loading = false, .says = says});
}

void SkyCastleScene::hearOfTower(const Reply& reply) {
    constexpr int mostTickets = 2;
    if (reply.integer("ticketCnt") <= mostTickets) status->offerTickets();
    if (reply.integer("flag") != 1) return;
    once(0.3, [this] {
        request(this, "slayer/slayer_check_seal.php", {{"is_seal", "0"}}, [](const Reply&) {},
                {.loading = false, .says = false});
    });
}

// --- where the places lead --------------------------------------------------------------------------------

void SkyCastleScene::clickFieldBtn(MenuItem* spot) {
    updateLabelVisible();
    auto building =
        std::ranges::find(buildings, spot->getTag(), [](const Building& b) { return b.spot.tag; });
    if (building == std::end(buildings)) travel(this, Journey::FromSky);
    else open(*building);
}

void SkyCastleScene::open(const Building& building) {
    auto place = static_cast<skyStory::Place>(building.spot.tag);
    if (!skyStory::isOpen(place)) return notice("sky_scenario_notclear");
    bool goesOn = skyStory::goesOnAt(place);
    if (place == skyStory::Palace && goesOn) return Screens::open("SkyPalaceScene", building.way);
    if (place == skyStory::Tower && goesOn) {
        tellOver(this, story);
        return;
    }

    if (building.spot.level) {
        if (!Dragon::getVisibleDragon()) return notice("noDragon");
        if (building.needsFitDragon && status->checkDragonStatus(PlaceAtSeeStatus::SkyCastle)) return;
        if (!isStrongEnough(Dragon::getVisibleDragon(), building.spot.level, text(building.name))) return;
    }
    constexpr int firstDescent = 24, searchBelow = 25, guildMine = 20;
    int chapter = ScenarioManager::getSkyCastleScenarioStatus();
    if (goesOn) {
        if (chapter == firstDescent) (void)ScenarioManager::updateScenarioParameter(1);
        tellOver(this, story);
        return;
    }
    bool isField = !building.screen || (place == skyStory::Beast && chapter == searchBelow) ||
                   (place == skyStory::Mine && chapter < guildMine);
    if (!isField) return Screens::open({building.screen, 50}, building.way);
    offerToExplore(text(building.name), [field = building.field] {
        explore({"SkyFieldAdventureScene", field}, fade(1, field == FieldType::SkyMine ? black : white));
    });
}
