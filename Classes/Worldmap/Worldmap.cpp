#include "Classes/Worldmap/Worldmap.h"

#include "Classes/Common/Hub/Scenery.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/Market.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Hub.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Worldmap/EntrySequence.h"
#include "engine/base/events.h"
#include "engine/files/settings.h"

static const Screen screen{"Worldmap", Worldmap::createScene};

static constexpr int slideAction = 100;

Scene* Worldmap::createScene(int openOnAdventure, int arrival) {
    return Scene::of(create(openOnAdventure, arrival));
}

bool Worldmap::init(int openOnAdventure, int how) {
    if (!setUp(Hub::Worldmap, "worldmap.mp3", how)) return false;
    fromFight = openOnAdventure;
    Dragon::updateVisible();

    addScenery(map);
    knives = map->add(Node::create(), {.z = 2});
    addHotSpots();
    updateAdventureState();
    addNight();
    addNeighbours();
    if (openOnAdventure) moveRight();
    // A hand has to point at something on the other half.
    events::listen(this, "tutorial_out_of_sight", [this] { slide(map->getPosition().x == 0, 0.5); });
    run(call([this] { begin(); }));
    return true;
}

bool Worldmap::takeNews(Arrival what) {
    bool isNew = arrival & what;
    arrival &= ~what;
    return isNew;
}

// Once it is on the screen, and so can show windows.
void Worldmap::begin() {
    showNotice();
    completeBook();
    if (Market::current().name != "INDONESIA") warInfo();
    InAppPurchase::settle();
    Exchange::settle();
    runEntrySequence(*this);
}

// Dragons that had evolved before the book knew of it.
void Worldmap::completeBook() {
    if (settings::get("UPDATE_DRAGONSTATE", 0)) return;
    auto dragons = Dragon::getMyDragons();
    for (Dragon* dragon : dragons)
        if (int capsule = dragon->getCapsule()) updateDragonBook(4 + capsule, dragon->getNo());
    if (!dragons.empty()) settings::set("UPDATE_DRAGONSTATE", 1);
}

// While the first story is at its darkest.
void Worldmap::addNight() {
    int chapter = ScenarioManager::getMyScenarioStatus();
    if (chapter >= 17 && chapter <= 21)
        map->add(ColorLayer::create({19, 5, 50, 150}, {2 * width(), height()}), {.z = 2});
}

// What other areas show here.
void Worldmap::addNeighbours() {
    addBars(PlaceAtSeeStatus::Worldmap);
    add(Screens::createPiece("RaidLayer", this), {.tag = RaidsTag});
    map->add(Screens::createPiece("BreedLayer", this), {.z = 10, .tag = NestTag});
}

// --- village and fields -----------------------------------------------------------------------------------

void Worldmap::moveRight() { map->setX(-width()); }

void Worldmap::slide(bool toFields, double seconds) {
    if (map->isRunningActions()) return;
    map->run(sequence(moveTo(seconds, {toFields ? -width() : 0, 0}), call([this] { updateLabelVisible(); })),
             slideAction);
}

bool Worldmap::onTouchBegan(const Touch&) {
    if (Node* shops = map->child(ShopsTag)) shops->remove();
    return true;
}

void Worldmap::onTouchEnded(const Touch& touch) {
    constexpr float swipe = 100;
    float moved = touch.at.x - touch.start.x;
    bool onVillage = map->getPosition().x == 0;
    if (moved < -swipe) slide(true, 0.3);
    else if (moved > swipe && onVillage && UserStatus::getOpenDungeon()) moveDungeonMap();
    else if (moved > swipe) slide(false, 0.3);
    else updateLabelVisible();
}
