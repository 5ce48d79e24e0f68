// The first story, of the song of the five stones and the darkness that sleeps below them.
#include "Classes/Common/SmallActions.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Scenario/Chapter.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite.h"

#include <vector>

namespace {

// --- where and when ----------------------------------------------------------------------------------------

bool always(const Layer&) { return true; }
bool onMap(const Layer& hub) { return hub.getTag() == Hub::Worldmap; }
bool atDungeons(const Layer& hub) { return hub.getTag() == Hub::Dungeons; }

// The fight of a chapter lies between its two halves.
const StoryFights* fightsOf(const Layer& hub) { return dynamic_cast<const StoryFights*>(&hub); }
bool isWon(const Layer& hub) { return fightsOf(hub) && fightsOf(hub)->chapter.isWon; }
bool isBeforeFight(const Layer& hub) { return fightsOf(hub) && !isWon(hub); }
// There are four of them at the altar.
bool isAltarWon(const Layer& hub) { return fightsOf(hub) && fightsOf(hub)->chapter.isAltarWon; }
template<int stage> bool isStage(const Layer& hub) {
    return isBeforeFight(hub) && fightsOf(hub)->chapter.stage == stage;
}

// --- what is said ------------------------------------------------------------------------------------------

Moment says(std::vector<Saying> lines) { return ::says("scenario", std::move(lines)); }
Moment end(ScreenName next, Transition how = fade(1)) { return ends(ScenarioType::Zureziz, next, how); }

// A monster, larger than in the fight.
Moment comes(int who, float above) { return enters(monster(who), {.at = {400, 240 + above}, .scale = 1.5f}); }

Moment trembles(double seconds = 1.5, float strength = 5) {
    return all({shakes(seconds, strength), waits(seconds)});
}

// A flash of light takes a picture away.
Moment vanishes(const char* name) {
    return all({flash(white, 0.5, 0, 0.5, {hides(name), shows("shade", shade())}), waits(0.5)});
}

// What the darkness does to the temple of the wind, and to all who sing in it.
Moment drowns(const char* field) {
    return all({ground(field), shows("temple", "windTempleScenario2.jpg"),
                moves("temple", [] { return forever(Shake::create(1.5, 5), wait(1)); }), waits(1.5)});
}

// Its flowers stay where they are when the view comes closer.
Node* garden() {
    Sprite* temple = Sprite::file("windTempleScenario3.jpg");
    temple->add(Particles::create("Particle/flower.plist"), {.at = {170, 400}, .z = 5, .scale = 1.7f});
    temple->add(Particles::create("Particle/flower2.plist"), {.at = {500, 430}, .z = 5, .scale = 1.7f});
    return temple;
}

void wakeDragon() {
    Dragon* dragon = Dragon::getVisibleDragon();
    if (dragon && dragon->getStun()) dragon->updateDStun(0);
}

// The fortune teller in his house. Older apps don't have his picture.
Moment seesTeller(const char* light = nullptr) {
    return [=](StoryPlayer& story) {
        bool isKnown = SystemApp::getVersionCode() > 400;
        if (isKnown) story.insert({shows("teller", "fortune2_1.png")});
        if (isKnown && light) story.insert({shows("light", light)});
        story.goOn();
    };
}

const ScreenName fields{"Worldmap", 1};

// clang-format off
const std::vector<Chapter>& story() {
    static const Moments onTheWay{
        either({says({{2, 82}, {6, 83}})}, {says({{2, 84}, {6, 85}})}),
        end(fields),
    };
    static const Moments beforeDeepDungeon{
        says({{4, 261}, {8, 262}, {6, 263}, {2, 264}, {6, 265}}),
        blackEffect,
    };
    static const Moment house = all({ground("fortune1_bg.jpg"), seesTeller("fortune_scenario1_bg.png")});

    static const std::vector<Chapter> chapters{
        // The dragon hums in its sleep.
        {-2, always, {says({{8, 165}, {2, 166}, {8, 167}, {2, 168}, {2, 169}, {3, 170}}), end("Worldmap", {})}},
        {-1, always, {says({{2, 171}}), end("Worldmap")}},
        {1, always, {says({{2, 1}, {2, 2}, {6, 77}, {6, 78}, {7, 117}, {3, 118}}), end("FortuneScene")}},
        {2, always, {
            house,
            says({{0, 119}, {0, 120}, {0, 121}}),
            sparks("aura", {400, 130}),
            shakes(2.5, 5),
            waits(3.5),
            says({{0, 122}, {0, 123}, {0, 124}}),
            hides("aura", 0.5),
            says({{0, 125}, {0, 126}}),
            end("Worldmap"),
        }},
        {3, always, {says({{2, 79}, {6, 80}, {6, 81}}), end("Worldmap")}},

        // The forest stone.
        {4, isBeforeFight, {
            skippable("ZUREZIZ_FOREST"),
            ground("forestScenario1.jpg"),
            sparks("leafFall", {500, 480}, 1.3f),
            trembles(3.5, 10),
            says({{0, 4}}),
            comes(25, 20),
            says({{0, 5}}),
            hides("entered", 0.1),
            waits(0.3),
            says({{0, 6}}),
            hides("shade"),
            shows("lightning", "adventure_Scenario/forestScenario2"),
            moves("ground", 0.8, {.at = {550, 190}, .scale = 1.6f}),
            moves("lightning", 0.8, {.at = {550, 190}, .scale = 1.6f}),
            waits(0.2),
            flash(white, 0.2, 0.2, 0.2),
            waits(1.4),
            says({{0, 7}, {0, 8}}),
            seen("ZUREZIZ_FOREST"),
            fights({.monster = 25}),
        }},
        {4, isWon, {
            ground("forest1.jpg"),
            shows("stone", "forestScenario2.jpg"),
            trembles(1.5, 2),
            says({{0, 9}}),
            trembles(1.5, 2),
            says({{0, 10}}),
            vanishes("stone"),
            says({{4, 11}, {0, 12}, {0, 144}}),
            end(fields),
        }},
        {5, always, onTheWay},

        // The temple of the wind.
        {6, isBeforeFight, {
            skippable("ZUREZIZ_SKY"),
            ground("windTempleScenario1.jpg", nullptr, corner),
            waits(1),
            moves("ground", 0.5, {.at = {-400, -150}, .scale = 2.5f}),
            waits(0.5),
            says({{0, 13}, {0, 100}}),
            moves("ground", 0.5, {.at = {0, -50}, .scale = 1.7f}),
            waits(0.5),
            trembles(),
            says({{0, 14}}),
            trembles(),
            says({{0, 101}, {0, 102}}),
            moves("ground", 0.5, {.at = {0, 0}, .scale = 1}),
            waits(1.5),
            says({{0, 76}}),
            moves("ground", 0.5, {.at = {-550, -150}, .scale = 1.7f}),
            waits(0.5),
            says({{0, 15}}),
            comes(29, 60),
            says({{0, 16}}),
            seen("ZUREZIZ_SKY"),
            fights({.monster = 29}),
        }},
        {6, isWon, {
            drowns("skycastle1.jpg"),
            says({{0, 17}, {0, 18}, {0, 19}, {0, 20}}),
            vanishes("temple"),
            says({{0, 21}, {0, 22}, {4, 23}, {8, 24}}),
            end(fields),
        }},
        {7, always, onTheWay},

        // The stone in the fire.
        {8, isBeforeFight, {
            skippable("ZUREZIZ_FIRE"),
            ground("firem1.jpg"),
            says({{4, 25}, {8, 26}, {0, 66}}),
            shows("crater", "fireMtScenario1.jpg", {.at = {200, 165}, .scale = 1.8f}),
            sparks("charge", {375, 200}, 1.3f),
            waits(2),
            says({{0, 67}}),
            moves("crater", 0.3, {.at = {400, 240}, .scale = 1}),
            waits(0.3),
            shakes(1.5, 5),
            says({{0, 103}}),
            flash(white, 0.3, 0, 0.3, {shows("phoenix", "adventure_Scenario/fireMtScenario2", {.at = {400, 297}})}),
            says({{0, 27}}),
            hides("phoenix", 0.5),
            waits(0.5),
            says({{0, 28}}),
            moves("crater", 0.3, {.at = {200, 165}, .scale = 1.8f}),
            waits(0.3),
            shakes(1.5, 5),
            says({{0, 68}, {2, 29}}),
            flash(white, 0.3, 0, 0.3, {hides("crater"), hides("charge"), shows("shade", shade())}),
            says({{0, 127}, {0, 104}}),
            trembles(),
            says({{0, 69}, {0, 30}}),
            comes(29, 60),
            waits(1),
            seen("ZUREZIZ_FIRE"),
            fights({.monster = 29}),
        }},
        {8, isWon, {
            drowns("firem1.jpg"),
            says({{0, 31}}),
            vanishes("temple"),
            says({{0, 70}, {0, 32}, {0, 71}}),
            end(fields),
        }},
        {9, always, {says({{2, 88}, {6, 89}}), end("FortuneScene")}},
        {10, always, {house, says({{0, 128}, {0, 129}, {0, 130}}), end("ZurezizPrologue")}},
        {11, always, {
            house,
            says({{0, 183}, {0, 131}, {0, 132}, {0, 133}, {0, 145}, {0, 146}}),
            ends(ScenarioType::Zureziz),
            blackEffect,
        }},

        // The concert at the beach.
        {12, isBeforeFight, {
            skippable("ZUREZIZ_BEACH"),
            flash(white, 0.3, 0, 0.3, {ground("beachScenario1.jpg")}),
            says({{0, 33}, {0, 105}, {0, 106}, {0, 107}, {0, 108}}),
            moves("ground", 0.5, {.at = {310, 180}, .scale = 1.7f}),
            waits(0.5),
            trembles(),
            says({{0, 109}}),
            moves("ground", 0.5, {.at = {390, 150}}),
            waits(0.5),
            shakes(1.5, 5),
            says({{0, 34}}),
            moves("ground", 0.5, {.at = {400, 240}, .scale = 1.35f}),
            waits(1.5),
            moves("ground", 0.5, {.at = {680, 300}, .scale = 1.7f}),
            waits(0.5),
            says({{0, 35}, {0, 36}, {0, 73}}),
            seen("ZUREZIZ_BEACH"),
            fights({.monster = 39, .superior = "earth"}),
        }},
        {12, isWon, {
            ground("beach1.jpg"),
            comes(39, 20),
            says({{0, 37}}),
            hides("entered", 0.5),
            hides("shade", 0.5),
            says({{8, 38}, {2, 110}}),
            shows("storm", "beachScenario2.jpg", {.opacity = 0}),
            moves("storm", 0.5, {.opacity = 255}),
            waits(0.5),
            trembles(),
            says({{0, 72}}),
            shows("night", black, {.opacity = 0}),
            moves("night", 2, {.opacity = 200}),
            waits(2),
            says({{0, 39}}),
            moves("night", 0.8, {.opacity = 255}),
            waits(0.8),
            says({{0, 40}, {8, 41}, {0, 111}}),
            flash(white, 0.3, 0, 0.3, {hides("night"), hides("storm")}),
            says({{0, 42}}),
            end(fields),
        }},
        {13, always, onTheWay},

        // A garden in the snow.
        {14, isBeforeFight, {
            skippable("ZUREZIZ_WIND"),
            ground("snowm1.jpg"),
            says({{0, 43}}),
            flash(white, 0.3, 0, 0.3, {ground({garden}, nullptr, corner)}),
            says({{0, 112}, {0, 113}, {0, 114}, {0, 115}, {0, 116}, {0, 74}}),
            moves("ground", 0.5, {.at = {0, -280}, .scale = 1.7f}),
            waits(0.5),
            trembles(),
            says({{0, 75}}),
            moves("ground", 0.5, {.at = {-200, -180}}),
            waits(0.5),
            trembles(),
            says({{0, 44}}),
            shows("night", black, {.opacity = 0}),
            moves("night", 1, {.opacity = 200}),
            waits(1),
            says({{9, 45}, {4, 46}}),
            seen("ZUREZIZ_WIND"),
            fights({.monster = 38, .superior = "fire"}),
        }},
        {14, isWon, {
            ground("snowm1.jpg"),
            comes(38, 70),
            says({{0, 47}, {0, 48}}),
            hides("entered", 0.7),
            hides("shade", 0.7),
            says({{0, 49}, {2, 50}, {8, 51}}),
            end(fields),
        }},
        {15, onMap, {
            says({{6, 134}, {2, 135}, {6, 136}, {2, 137}, {5, 138}, {4, 139}, {6, 140}}),
            ends(ScenarioType::Zureziz),
            blackEffect,
        }},

        {15, atDungeons, {
            says({{2, 185}, {6, 186}, {3, 187}, {6, 188}, {2, 189}, {2, 190}, {2, 191}, {2, 192}}),
            blackEffect,
        }},

        // The queen at the door, and who fights for her.
        {16, isAltarWon, {
            ground("dungeon/dungeon_bg1.jpg"),
            waits(0.5),
            trembles(),
            says({{0, 55}}),
            trembles(),
            says({{0, 92}}),
            enters("adventure_Scenario/dungeonScenario3"),
            says({{0, 98}, {0, 56}}),
            shows("night", black, {.opacity = 0}),
            moves("night", 2, {.opacity = 255}),
            waits(2),
            says({{4, 57}}),
            end("Dungeonmap"),
        }},
        {16, isWon, {
            ground("dungeon/dungeon_bg1.jpg"),
            shows("queen", "adventure_Scenario/dungeonScenario2", {.at = {400, 250}, .opacity = 0}),
            moves("queen", 0.5, {.opacity = 255}),
            says({{0, 54}}),
            shakes(1.5, 5),
            says({{0, 99}}),
            fights({.monster = 46, .startsAfter = 1.5}),
        }},
        {16, isStage<2>, {shows("night", black), fights({.monster = 34, .words = "dungeonComment4", .startsAfter = 1.5})}},
        {16, isStage<3>, {shows("night", black), fights({.monster = 27, .words = "dungeonComment4", .startsAfter = 1.5})}},
        {16, isBeforeFight, {
            ground("dungeonScenario1.jpg"),
            says({{0, 53}}),
            fights({.monster = 39, .words = "dungeonComment4", .startsAfter = 1.5}),
        }},
        {17, always, {says({{2, 151}, {8, 152}, {2, 153}}), end("Dungeonmap")}},

        // Zureziz.
        {18, onMap, beforeDeepDungeon},
        {18, isWon, {
            ground("underDungeon1.jpg"),
            shows("zureziz", monster(67)),
            shows("night", black, {.opacity = 0}),
            moves("night", 1.5, {.opacity = 200}),
            hides("zureziz", 1.5),
            waits(1.5),
            says({{5, 95}, {8, 96}, {6, 97}}),
            then(wakeDragon),
            end("FortuneScene"),
        }},
        {18, isBeforeFight, {
            ground("dungeonScenario4.jpg", nullptr, corner),
            waits(1),
            moves("ground", 0.5, {.at = {-400, -150}, .scale = 2.5f}),
            waits(0.5),
            says({{0, 93}}),
            moves("ground", 1, {.at = {0, 0}, .scale = 1}),
            waits(1.3),
            enters("adventure_Scenario/dungeonScenario4", {.at = {400, 270}}),
            sparks("flame", {400, 220}, 1.3f),
            says({{0, 148}, {0, 94}, {0, 149}}),
            trembles(1.5, 10),
            says({{0, 150}}),
            plays("fightBoss.mp3"),
            fights({.monster = 67, .startsAfter = 1, .att = 2000, .def = 1000}),
        }},
        {19, always, {
            ground("fortune2_bg.jpg"),
            seesTeller(),
            says({{0, 58}}),
            flash(white, 0.5, 0, 0.5, {shows("ball", "adventure_Scenario/fortune_scenario2_bg")}),
            says({{0, 59}, {0, 60}, {0, 61}, {0, 62}}),
            flash(white, 0.5, 0, 0.5, {shows("ball", "adventure_Scenario/fortune_scenario4_bg")}),
            says({{0, 63}, {0, 64}, {0, 65}, {0, 162}, {0, 154}, {0, 155}, {0, 156}}),
            flash(white, 0.5, 0, 0.5, {shows("ball", "adventure_Scenario/fortune_scenario3_bg")}),
            says({{0, 157}, {0, 158}}),
            end("FortuneScene"),
        }},
        {20, onMap, beforeDeepDungeon},
        // The film of the victory, which counts from its beginning.
        {20, isWon, {
            ends(ScenarioType::Zureziz),
            ground("senario_ending2.jpg", nullptr, corner),
            shakes(1.3, 16),
            flash(white, 0, 0.1, 0), waits(0.1),
            flash(white, 0, 0.1, 0), waits(0.1),
            flash(white, 0, 0.1, 0),
            moves("ground", 0.5, {.at = {0, -255}, .scale = 1.6f}),
            waits(1.5),
            moves("ground", 0.2, {.at = {-467, 0}}),
            waits(1.2),
            moves("ground", 0.2, {.at = {0, 0}, .scale = 1}),
            waits(0.2),
            shows("night", black, {.opacity = 0}),
            moves("night", 0.2, {.opacity = 150}),
            shows("day", "adventure_Scenario/senario_ending2_1", {.at = {-400, 720}}),
            shows("dark", "adventure_Scenario/senario_ending2_2", {.at = {1200, -240}}),
            moves("day", 0.2, {.at = {400, 240}}),
            moves("dark", 0.2, {.at = {400, 240}}),
            waits(1.7),
            moves("day", 0.2, {.at = {1200, -240}, .opacity = 0}),
            moves("dark", 0.2, {.at = {-400, 720}, .opacity = 0}),
            waits(0.2),
            crossBars(210, 2),
            waits(0.5),
            shows("light", "adventure_Scenario/senario_ending2_3", {.at = {387, 195}, .scale = 1.3f}),
            waits(0.2),
            flash(white, 3, 4, 0.5, {ground("senario_ending3.jpg")}),
            waits(2.5),
            leaveFor("Worldmap"),
        }},
        {20, isBeforeFight, {
            ground("underDungeon1.jpg"),
            ::says("undercastleIntro", 0),
            fights({.monster = 67, .hp = 2100, .att = 460, .def = 96, .hero = 1}),
        }},

        // The feast.
        {21, onMap, {
            ground("senario_ending3.jpg"),
            says({{0, 234}}),
            flash(black, 0.5, 0.5, 0.5, {clears()}),
            says({{3, 235}, {8, 236}, {0, 237}, {0, 238}, {0, 239}, {2, 240}, {2, 241}, {3, 242}, {8, 243},
                  {7, 244}, {7, 245}, {6, 246}, {6, 247}, {2, 248}, {2, 249}, {7, 250}, {3, 251}, {3, 252},
                  {3, 253}, {6, 254}, {4, 255}, {3, 256}, {0, 257}, {0, 258}, {0, 259}, {0, 260}}),
            end("Worldmap"),
        }},

        // Zureziz wakes up now and then.
        {Chapter::any, isBeforeFight, {
            ::says("undercastleIntro", 0),
            fights({.monster = 67, .hp = 2100, .att = 460, .def = 96, .hero = 1}),
        }},
    };
    return chapters;
}
// clang-format on

const Piece layer{"ZurezizScenarioLayer", [](Layer* hub) {
                      return tellChapter(story(), ScenarioManager::getMyScenarioStatus(), *hub);
                  }};

}  // namespace
