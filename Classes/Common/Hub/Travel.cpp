#include "Classes/Common/Hub/Travel.h"

#include "Classes/Common/Alert.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/draw/sprite.h"

namespace {

struct Route {
    const char* destination;
    Point direction;  // in which the cover moves
    Color color;
    const char *front, *back;  // its edges
    bool flipFront, flipBack;
};
constexpr Color sea{0, 31, 46}, sky{0, 153, 230};
// In the order of Journey.
constexpr Route routes[] = {
    {"UnderDungeonmapScene", {0, 1}, sea, "worldmap/effect_move_darov1", "darov/effect_move_darov2"},
    {"Worldmap", {0, -1}, sea, "darov/effect_move_darov2", "worldmap/effect_move_darov1"},
    {"Dungeonmap", {1, 0}, black, "dungeon/effect_move_dungeon", "dungeon/effect_move_dungeon", false, true},
    {"Worldmap", {-1, 0}, white, "dungeon/effect_move_village", "dungeon/effect_move_village", true, false},
    {"SkyCastleScene", {0, -1}, sky, "worldmap/effect_move_sky2", "skypalace/effect_move_sky1"},
    {"Worldmap", {0, 1}, sky, "skypalace/effect_move_sky1", "worldmap/effect_move_sky2"},
};

constexpr int front = 1, back = 2;

// Fills the screen; its edges lie beyond it.
Layer* coverFor(const Route& route) {
    ColorLayer* cover = ColorLayer::create(route.color);
    Point middle = cover->getContentSize().middle();
    auto addEdge = [&](const char* frame, bool flip, float side, int tag) {
        Sprite* edge = Sprite::frame(frame);
        edge->setFlip(flip, false);
        Point toEdge{middle.x + edge->width() / 2, middle.y + edge->height() / 2};
        Point offset{route.direction.x * toEdge.x, route.direction.y * toEdge.y};
        cover->add(edge, {.at = middle + offset * side, .tag = tag});
    };
    addEdge(route.front, route.flipFront, 1, front);
    addEdge(route.back, route.flipBack, -1, back);
    return cover;
}

// So far that the edge leaves the screen too.
Point wayOut(const Route& route, const Layer& cover, int edgeTag) {
    Node* edge = cover.child(edgeTag);
    Size length = edge ? edge->getContentSize() : Size{};
    return {route.direction.x * (cover.width() + length.width),
            route.direction.y * (cover.height() + length.height)};
}

void arrive(const Route& route) {
    Scene* scene = Screens::create(route.destination);
    if (!scene) return;
    Layer* cover = coverFor(route);
    scene->add(cover);
    cover->run(sequence(moveTo(1, wayOut(route, *cover, back)), removeSelf()));
    Director::get().replace(scene);
}

}  // namespace

void travel(Layer* map, Journey journey) {
    const Route& route = routes[static_cast<int>(journey)];
    Layer* cover = coverFor(route);
    cover->setModal(true);
    map->add(cover, {.at = wayOut(route, *cover, front) * -1, .z = Popup::z});
    // Who was signed out on the way is at the title by now.
    auto end = [cover, &route] { onceInFront(cover, cover, [&route] { arrive(route); }); };
    cover->run(sequence(moveTo(1, {0, 0}), call(end)));
}

void explore(const ScreenName& field, Transition how) {
    UserStatus::getInstance()->setHealth(-1);
    Screens::open(field, how);
}

void offerToExplore(const std::string& place, std::function<void()> go) {
    Alert* offer = Alert::create("", text("exploreAdventureField", place, place));
    auto accept = [offer, go = std::move(go)] {
        offer->hide();
        go();
    };
    offer->setMenuItems(button("explore", accept), cancelButton(offer));
    offer->show(windowHost());
}
