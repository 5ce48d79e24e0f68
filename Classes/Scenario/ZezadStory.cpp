// The second story, of the queen without a heart and the king of the sea.
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Scenario/Chapter.h"
#include "engine/draw/skeleton.h"
#include "engine/draw/sprite.h"

#include <vector>

namespace {

bool always(const Layer&) { return true; }
bool hasSecondPiece(const Layer&) { return ScenarioManager::getZezad_isGetPiece2(); }
bool hasThirdPiece(const Layer&) { return ScenarioManager::getZezad_isGetPiece3(); }

Moment end(ScreenName next, Transition how = fade(1)) { return ends(ScenarioType::Zezad, next, how); }

// --- what several chapters show ---------------------------------------------------------------------------

Moment curtain(Moments change = {}) { return flash(black, 0.2, 2, 0.2, std::move(change)); }

// A piece of an eggshell, which shines.
Moment finds(const char* piece, float size, double seconds) {
    Moments moments;
    for (auto [name, picture, scale] : {std::tuple{"glow", "scenario/item_bg", 1.0f},
                                        {"light", "scenario/backlight", 0.5f},
                                        {"piece", piece, size}}) {
        moments.push_back(shows(name, picture, {.scale = scale, .opacity = 0}));
        moments.push_back(moves(name, seconds, {.opacity = 255}));
    }
    moments.push_back(moves("light", [] { return forever(rotateBy(3.6, 360)); }));
    moments.push_back(waits(seconds));
    return all(moments);
}
Moment putsAway() { return all({hides("glow", 1), hides("light", 1), hides("piece", 1), waits(1)}); }

// --- how it begins ----------------------------------------------------------------------------------------

Node* caption(const std::string& key) {
    Sprite* strip = Sprite::frame("zezad_opening/sr");
    strip->setPosition({400, 240});
    strip->add(fitted(text(key), {.size = 30, .bold = true, .color = black}, 620), {.at = {400, 80}});
    return strip;
}

Painting::Script opening() {
    constexpr Point corner{0, 480};
    return {
        .page = "zezad_opening/1",
        .at = corner,
        .shots = {{0, 1, corner, {1, 1}, {"zezad_opening1"}},
                  {4.5, 1.3, corner, {1, 1}, {"zezad_opening2"}, "zezad_opening/2"},
                  {4.5, 1.3, corner, {1, 1}, {"zezad_opening3"}, "zezad_opening/3"},
                  {4.5, 1.3, corner, {1, 1}, {"zezad_opening4"}, "zezad_opening/4"},
                  {4.5, 1.3, corner, {1, 1}, {"zezad_opening5"}, "zezad_opening/5"}},
        .lasts = 30.2,
        .caption = caption,
        .captionStays = 3.2,
    };
}

// The title, from the front to the back.
Moment title() {
    Moments moments;
    int z = 10;
    for (const char* part : {"intro/b", "intro/c", "intro/d", "intro/e", "intro/f", "intro/g"}) {
        moments.push_back(shows(part, part, {.z = z, .opacity = 0}));
        moments.push_back(waits(0.5));
        moments.push_back(moves(part, 0.5, {.opacity = 255}));
        --z;
    }
    for (bool isLeft : {true, false}) {
        const char* name = isLeft ? "left hand" : "right hand";
        moments.push_back(shows(
            name, {[isLeft] {
                Sprite* hand = Sprite::frame("intro/g2");
                hand->setFlip(!isLeft, false);
                return hand;
            }},
            {.at = {isLeft ? 0.0f : 800, 240}, .anchor = {isLeft ? 0.0f : 1, 0.5f}, .z = 5, .opacity = 0}));
        moments.push_back(moves(name, 0.5, {.opacity = 255}));
        moments.push_back(moves(name, [] { return forever(moveBy(1.5, {0, 20}), moveBy(1.5, {0, -20})); }));
    }
    moments.push_back(waits(0.5));
    return all(moments);
}

Node* seaTemple() {
    auto moving = Skeleton::create("darov/bgAni.json", "darov/bgAni.atlas");
    if (moving) moving->play(0, "animation", true);
    return moving;
}

// --- the chapters -----------------------------------------------------------------------------------------

// clang-format off
const std::vector<Chapter>& story() {
    static const Moments dungeon{
        ground("w_wh1_dungeon_a.jpg", nullptr, corner),
        shows("night", Color{0, 0, 0, 100}),
    };
    static const std::vector<Chapter> chapters{
        {-1, always, {
            plays("blaze_earth.mp3"),
            ground(black),
            paints(opening()),
            flash(black, 0.3, 1, 0.3, {ground("sea_map_bg.jpg", "BGM_War.mp3")}),
            title(),
            untilTapped,
            end("Worldmap"),
        }},
        {0, always, {
            ground("scenario/dungeon"),
            shows("queen", "scenario/zezad_ruzevi", {.opacity = 0}),
            waits(1),
            moves("queen", 2, {.opacity = 255}),
            waits(2),
            hides("queen"),
            says("zezadScenario0_", 1, {18, 18, 18, 18, 18}),
            end("Worldmap"),
        }},

        // A hunter falls from the sky.
        {1, always, {
            says("zezadScenario1_", 1, {0, 0}),
            shakes(2, 20),
            waits(2),
            illustrates("illust_nelsen.jpg"),
            says("zezadScenario1_", 3, {0}),
            hides("illustration", 0.5),
            says("zezadScenario1_", 4, {13, 0, 11, 11, 11, 0}),
            finds("scenario/piece1", 0.7f, 1),
            says("zezadScenario1_", 10, {10, 0}),
            putsAway(),
            says("zezadScenario1_", 12, {12, 12, 12, 0, 11, 11}),
            sounds("fx_1.mp3"),
            waits(2),
            says("zezadScenario1_", 18, {2, 0, 6, 3, 6, 4, 0, 10, 2, 6, 12}),
            end("Worldmap"),
        }},

        // The second piece, and the third.
        {2, hasSecondPiece, {
            dungeon[0], dungeon[1],
            finds("scenario/piece2", 0.65f, 1.5),
            says("zezadScenario2_", 1, {2, 8, 11}),
            end("Dungeonmap"),
        }},
        {2, hasThirdPiece, {
            dungeon[0], dungeon[1],
            finds("scenario/piece3", 0.65f, 1.5),
            says("zezadScenario2_", 4, {11, 2, 6, 10, 3, 7, 0, 10, 0, 12, 0, 11, 0}),
            end("Dungeonmap"),
        }},
        {2, always, {end("Dungeonmap")}},

        // The girl on the tree stump.
        {3, always, {
            ground("forest1.jpg"),
            says("zezadScenario3_", 1, {0}),
            illustrates("illust_forest.jpg"),
            says("zezadScenario3_", 2, {14, 14, 0, 0}),
            curtain({hides("illustration")}),
            plays("star_and_water.mp3"),
            says("zezadScenario3_", 6, {14, 16, 15, 0, 15, 0, 15, 17, 0, 16, 0, 17, 0, 17, 17}),
            sparks("flame", {400, 150}, 1.3f),
            says("zezadScenario3_", 21, {0}),
            hides("flame", 0.5),
            says("zezadScenario3_", 22, {16, 0, 16, 0, 0}),
            end("Worldmap"),
        }},
        {4, always, {
            says("zezadScenario4_", 1, {4, 0, 8, 4, 6, 4}),
            sounds("fx_1.mp3"),
            waits(2),
            says("zezadScenario4_", 7, {16, 4, 6, 4, 0, 7, 4, 17, 2, 17, 6, 0}),
            end({"Worldmap", 1}),
        }},
        {5, always, {
            ground("beach1.jpg"),
            says("zezadScenario5_", 1, {4, 6, 17}),
            plays("sad.mp3"),
            illustrates("illust_forest2.jpg"),
            says("zezadScenario5_", 4, {0, 0}),
            hides("illustration", 0.5),
            says("zezadScenario5_", 6, {2, 0, 8, 4, 8, 0}),
            shakes(2, 20),
            flash(white, 0.2, 0.1, 0.2),
            waits(1.7),
            says("zezadScenario5_", 12, {4, 8, 4, 6}),
            end("Worldmap"),
        }},

        // The king with the fork.
        {6, always, {
            shows("blood", Color{255, 0, 0, 100}),
            shows("illustration", "illust_renona6.jpg", {.opacity = 0}),
            moves("illustration", 0.2, {.opacity = 255}),
            waits(0.2),
            shakes(3, 15),
            waits(3),
            hides("illustration", 0.2),
            waits(0.2),
            plays("Boss.mp3"),
            says("zezadScenario6_", 1, {19, 4, 6, 0, 25, 2, 20, 6, 22, 4, 23, 19, 0, 2, 0, 19}),
            curtain(),
            says("zezadScenario6_", 17, {2, 9, 23, 0, 20, 23, 4, 8, 22, 20, 22, 6, 4, 20, 0}),
            end("Worldmap"),
        }},
        {7, always, {says("zezadScenario7_", 1, {24, 24, 24}), end("Worldmap", {})}},
        {8, always, {says("zezadScenario11_", 1, {24, 4, 7}), end("UnderDungeonmapScene")}},
        {9, always, {says("zezadScenario8_", 1, {22, 4, 7}), end("Worldmap")}},

        // What a queen turns into.
        {10, always, {
            ground("sea_map_bg.jpg"),
            shows("temple", {seaTemple}),
            shows("blood", Color{255, 0, 0, 100}),
            says("zezadScenario9_", 3, {19}),
            sounds("mon17.mp3"),
            shows("queen", "scenario/zezad_ruzevi2", {.scale = 1.05f}),
            shakes(2, 15),
            waits(1.8),
            flash(white, 0.2, 0.2, 0.2, {hides("queen")}),
            waits(0.3),
            hides("blood", 0.3),
            waits(0.3),
            says("zezadScenario9_", 4, {0, 0}),
            plays("star_and_water.mp3"),
            illustrates("illust_begin.jpg"),
            says("zezadScenario9_", 6, {3, 6, 0, 21, 3, 20, 7, 21, 3, 7, 0, 0, 20}),
            end("Worldmap"),
        }},

        // The lost heart.
        {11, always, {
            says("zezadScenario10_", 1, {4, 4, 4, 4, 4, 6, 0, 7, 4, 8, 0}),
            plays("star_and_water.mp3"),
            says("zezadScenario10_", 12, {15, 0, 0, 0, 13, 13, 13, 17, 10, 10, 0, 0, 0, 4, 15, 10, 6, 6}),
            illustrates("illust_zezad10_1.jpg"),
            says("zezadScenario10_", 30, {0, 13, 16, 0}),
            plays(nullptr),
            curtain({hides("illustration")}),
            says("zezadScenario10_", 34, {2, 6, 6, 4, 7, 7, 3}),
            sounds("fx_2.mp3"),
            waits(2),
            says("zezadScenario10_", 41, {2, 6, 16, 3, 7, 15, 0, 15, 2, 6, 16, 16}),
            plays("the_deep.mp3"),
            illustrates("illust_ending.jpg"),
            says("zezadScenario10_", 53, {15, 2, 6}),
            curtain({hides("illustration")}),
            says("zezadScenario10_", 56, {0, 0, 0}),
            end("Worldmap"),
        }},
    };
    return chapters;
}
// clang-format on

const Piece layer{"ZezadScenarioLayer", [](Layer* hub) {
                      return tellChapter(story(), ScenarioManager::getZezadScenarioStatus(), *hub);
                  }};

}  // namespace
