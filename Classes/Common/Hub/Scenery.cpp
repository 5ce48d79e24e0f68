#include "Classes/Common/Hub/Scenery.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/draw/skeleton.h"
#include "engine/draw/sprite.h"

namespace {

constexpr Point topLeft{0, 1}, middle{0.5f, 0.5f};
enum Depth { Ground = -4, Clouds, Buildings, Moving };  // below all that tells the player something

std::string path(const char* name) { return std::string("worldmap/w_wh1_") + name; }

// --- what stands still or glimmers -----------------------------------------------------------------------

struct Picture {
    const char* name;
    Point at;
    Point anchor = middle;
    Depth depth = Moving;
    struct {
        int low, high;  // opacity
        double seconds;
    } glow = {};
};
const Picture pictures[] = {
    {"village_b", {0, 480}, topLeft, Buildings},
    {"village_cap", {625, 345}, middle, Moving, {127, 255, 1}},
    {"village_cap_book", {620, 345}},
    {"village_sunshine", {0, 480}, topLeft, Moving, {178, 255, 1.5}},
    {"village_nest", {700, 250}},
    {"village_cave", {433, 108}, middle, Moving, {127, 204, 0.5}},
    {"ad_sunshine", {800, 480}, topLeft},
};

// --- what moves on the spot ------------------------------------------------------------------------------

struct Flipbook {
    const char* name;
    int count;
    double secondsEach;
    Point at;
};
const Flipbook flipbooks[] = {
    {"village_fountain", 3, 0.17, {193, 203}},
    {"village_flag", 9, 0.2, {441, 421}},
    {"village_fortune", 4, 0.15, {486, 285}},
};

Sprite* addFlipbook(Node* map, const Flipbook& book) {
    Sprite* sprite = map->add(Sprite::frame(path(book.name) + "01"), {.at = book.at, .z = Moving});
    sprite->run(forever(animate((path(book.name) + "0%d").c_str(), 1, book.count, book.secondsEach)));
    return sprite;
}

struct Figure {
    const char* name;
    Point at;
};
const Figure figures[] = {{"ship", {265, 95}}, {"firemt", {666, 304}}, {"rainbow", {260, 334}}};

void addFigure(Node* map, const Figure& figure, float left) {
    std::string files = std::string("worldmap/") + figure.name;
    Skeleton* body = map->add(Skeleton::create(files + ".json", files + ".atlas"),
                              {.at = figure.at + Point{left, 0}, .z = Moving});
    if (body) body->play(0, "animation", true);
}

// --- what drifts -----------------------------------------------------------------------------------------

// The castle in the sky, from back to front.
struct Floating {
    const char* name;
    Point from, to;
};
const Floating skyCastle[] = {
    {"ad_sky_back", {500, 390}, {500, 370}},   {"ad_sky_cloudback", {480, 380}, {480, 390}},
    {"ad_sky_main", {440, 395}, {440, 410}},   {"ad_sky_cloudfront", {415, 360}, {415, 400}},
    {"ad_sky_around", {450, 350}, {450, 370}},
};

void addClouds(Node* map) {
    constexpr float left = -200, right = 1800;
    for (int count = randomInt(0, 29); count > 0; --count) {
        float speed = static_cast<float>(randomInt(3, 12));
        float x = left + 10 * static_cast<float>(randomInt(0, 199));
        float y = static_cast<float>(randomInt(380, 449));
        Sprite* cloud = map->add(Sprite::frame(path("village_cloud") + format("%02d", randomInt(1, 5))),
                                 {.at = {x, y}, .z = Clouds});
        cloud->run(forever(moveTo((right - x) / speed, {right, y}), place({left, y}),
                           moveTo((x - left) / speed, {x, y})));
    }
}

void addShark(Node* map) {
    Sprite* shark = addFlipbook(map, {"village_shark", 4, 0.2, {760, 60}});
    if (!shark) return;
    auto turn = [](float side) { return callWith([side](Node* node) { node->setScaleX(side); }); };
    shark->run(forever(moveTo(5, {630, 100}), moveTo(2, {570, 70}), moveTo(8, {300, -50}), turn(-1),
                       moveTo(7, {600, 30}), moveTo(7, {900, 20}), turn(1), moveTo(4, {760, 60})));
}

}  // namespace

void addScenery(Node* map) {
    map->add(Sprite::file("w_wh1_village_a.jpg"), {.at = {400, 240}, .z = Ground});
    addClouds(map);
    for (const Picture& picture : pictures) {
        Sprite* sprite = map->add(Sprite::frame(path(picture.name)),
                                  {.at = picture.at, .anchor = picture.anchor, .z = picture.depth});
        if (auto [low, high, seconds] = picture.glow; sprite && seconds > 0)
            sprite->run(forever(fadeTo(seconds, low), fadeTo(seconds, high)));
    }
    for (const Flipbook& book : flipbooks) addFlipbook(map, book);
    addShark(map);
    addFigure(map, {"forest", {725, 85}}, 800);
    addFieldScenery(map, 800);
}

void addFieldScenery(Node* map, float left) {
    map->add(Sprite::file("w_wh1_adventure_a.jpg"), {.at = {left + 400, 240}, .z = Ground});
    map->add(Sprite::frame(path("adventure_b")), {.at = {left, 480}, .anchor = topLeft, .z = Buildings});
    for (const Figure& figure : figures) addFigure(map, figure, left);
    for (const Floating& part : skyCastle) {
        Point from = part.from + Point{left, 0}, to = part.to + Point{left, 0};
        map->add(Sprite::frame(path(part.name)), {.at = from, .z = Moving})
            ->run(forever(easeInOut(moveTo(8, to), 2), easeInOut(moveTo(8, from), 2)));
    }
}
