#include "engine/draw/skeleton.h"

#include "engine/files/files.h"
#include "engine/scene/scene.h"
#include "tests/Draw/screen.h"
#include "tests/support/folder.h"
#include "tests/support/pictures.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

// An arm of three bones, the first pointing upwards. The hand shows a picture of four colours.
constexpr auto skeletonFile = R"({
"skeleton": {"hash": "x", "width": 10},
"bones": [
    {"name": "root"},
    {"name": "upper", "parent": "root", "length": 50, "y": 100, "rotation": 90},
    {"name": "lower", "parent": "upper", "x": 50, "rotation": -90},
    {"name": "hand", "parent": "lower", "x": 40}],
"slots": [
    {"name": "back", "bone": "root", "attachment": "plain", "color": "ff0000ff"},
    {"name": "palm", "bone": "hand", "attachment": "flag"},
    {"name": "light", "bone": "root", "additive": true}],
"skins": {
    "default": {
        "back": {"plain": {"width": 40, "height": 40}},
        "palm": {"flag": {"x": 10, "y": 5, "width": 40, "height": 20}, "empty": {"name": "plain"}},
        "light": {"glow": {"name": "plain", "width": 20, "height": 20, "color": "ffffff80"}}},
    "winter": {"back": {"snow": {"name": "plain", "width": 60, "height": 60}}}},
"events": {"step": {}},
"animations": {
    "turn": {"bones": {"upper": {"rotate": [{"time": 0, "angle": 0}, {"time": 1, "angle": 90}]}}},
    "round": {"bones": {"upper": {"rotate": [{"time": 0, "angle": 170}, {"time": 1, "angle": -170}]}}},
    "slide": {"bones": {"root": {"translate": [
        {"time": 0.5, "x": 10, "curve": "stepped"}, {"time": 1, "x": 20, "y": 8},
        {"time": 2, "x": 40, "y": 8, "curve": [0.5, 0, 0.5, 1]}, {"time": 3, "x": 140, "y": 8}]}}},
    "grow": {"bones": {"lower": {"scale": [{"time": 0, "x": 1, "y": 1}, {"time": 1, "x": 3, "y": 1}]}}},
    "flip": {"bones": {"upper": {"flipY": [{"time": 0, "y": false}, {"time": 1, "y": true}]}}},
    "show": {
        "slots": {
            "back": {"attachment": [{"time": 0, "name": "snow"}, {"time": 1, "name": null}]},
            "light": {"attachment": [{"time": 0, "name": "glow"}],
                      "color": [{"time": 0, "color": "ffffffff"}, {"time": 1, "color": "00ff0000"}]}},
        "draworder": [{"time": 0, "offsets": [{"slot": "back", "offset": 1}]}, {"time": 2}]},
    "walk": {"bones": {"root": {"translate": [{"time": 0}, {"time": 0.5, "x": 100}]}},
             "events": [{"time": 0, "name": "left"}, {"time": 0.3, "name": "right"}]}}
})";

// An arm that reaches for a goal; a flag that is a mesh, and a sail between two bones.
constexpr auto bendingFile = R"({
"bones": [
    {"name": "root"},
    {"name": "upper", "parent": "root", "length": 50},
    {"name": "lower", "parent": "upper", "x": 50, "length": 50},
    {"name": "hand", "parent": "lower", "x": 50},
    {"name": "eye", "parent": "root", "x": 50, "rotation": 30},
    {"name": "seen", "parent": "eye", "x": 10},
    {"name": "goal", "parent": "root", "x": 50, "y": 50}],
"ik": [
    {"name": "arm", "bones": ["upper", "lower"], "target": "goal"},
    {"name": "look", "bones": ["eye"], "target": "goal"}],
"slots": [
    {"name": "cloth", "bone": "goal", "attachment": "flag"},
    {"name": "sail", "bone": "root", "attachment": "plain"}],
"skins": {"default": {
    "cloth": {"flag": {"type": "mesh", "uvs": [0, 0, 1, 0, 1, 1, 0, 1], "triangles": [0, 1, 2, 2, 3, 0],
                       "vertices": [0, 20, 40, 20, 40, 0, 0, 0]}},
    "sail": {"plain": {"type": "skinnedmesh", "uvs": [0, 0, 1, 0, 1, 1], "triangles": [0, 1, 2],
                       "vertices": [1, 0, 0, -40, 1, 2, 0, 0, 0, 0.5, 6, 10, 0, 0.5, 1, 0, 50, -40, 1]}}}},
"animations": {
    "relax": {"ik": {"arm": [{"time": 0, "bendPositive": false}, {"time": 1, "mix": 0}]}},
    "stretch": {"bones": {"goal": {"translate": [{"time": 0, "x": -50, "y": 450}]}}},
    "mirror": {"bones": {"root": {"flipX": [{"time": 0, "x": true}]}}},
    "wave": {"ffd": {"default": {
        "cloth": {"flag": [{"time": 0}, {"time": 1, "offset": 2, "vertices": [20, 0, 20]}]},
        "sail": {"plain": [{"time": 0, "offset": 5, "vertices": [100]}]}}}}}
})";

constexpr auto atlasFile = R"(
page.png
format: RGBA8888
filter: Linear,Linear
repeat: none
plain
  rotate: false
  xy: 8, 0
  size: 4, 4
  orig: 4, 4
  offset: 0, 0
  index: -1
flag
  rotate: true
  xy: 0, 0
  size: 8, 4
  orig: 8, 4
  offset: 0, 0
  index: -1
cut
  rotate: false
  xy: 8, 0
  size: 4, 4
  orig: 8, 8
  offset: 0, 4
  index: -1
)";

// The flag, red and green above blue and white, lies a quarter turn against the clock; beside it, white.
Color page(int x, int y) {
    if (x >= 4) return white;
    if (y < 4) return x < 2 ? Color{0, 255, 0} : white;
    return x < 2 ? Color{255, 0, 0} : Color{0, 0, 255};
}

class SkeletonTest : public testing::Test {
protected:
    void SetUp() override {
        files::setPackage(folder.path);
        put("figures/page.png", makePng(12, 8, page));
        put("figures/arm.json", skeletonFile);
        put("figures/bending.json", bendingFile);
        put("figures/arm.atlas", atlasFile);
        scene = Scene::create();
        Director::get().replace(scene);
        frame(0);
    }
    void put(const std::string& name, std::string_view content) {
        ASSERT_TRUE(files::makeFolder(folder.path + name.substr(0, name.rfind('/'))));
        ASSERT_TRUE(files::write(folder.path + name, content));
    }
    Skeleton* load(float scale = 1) {
        return Skeleton::create("figures/arm.json", "figures/arm.atlas", scale);
    }
    Skeleton* arm(float scale = 1) { return scene->add(load(scale)); }
    static void frame(double seconds) { Director::get().frame(seconds); }

    static void expectAt(Skeleton* figure, std::string_view name, float x, float y) {
        auto place = figure->find(name);
        ASSERT_TRUE(place) << name;
        EXPECT_NEAR(place->x, x, 0.01) << name;
        EXPECT_NEAR(place->y, y, 0.01) << name;
    }
    // Where parts of a figure are at moments of its animations.
    struct Case {
        const char* animation;
        double time;
        const char* name;
        float x, y;
    };
    void expectPlaces(const std::string& file, std::span<const Case> cases) {
        for (auto& [animation, time, name, x, y] : cases) {
            SCOPED_TRACE(std::string(animation) + " at " + std::to_string(time));
            Skeleton* figure = scene->add(Skeleton::create("figures/" + file + ".json", "figures/arm.atlas"));
            EXPECT_EQ(figure->play(0, animation, false), *animation != 0);
            frame(0);
            frame(time);
            expectAt(figure, name, x, y);
        }
    }

    TestFolder folder;
    Ref<Scene> scene;
};

TEST_F(SkeletonTest, BonesStandWhereTheAnimationPutsThem) {
    const Case cases[] = {
        {"", 0, "lower", 0, 150},
        {"", 0, "hand", 40, 150},
        {"", 0, "palm", 50, 155},
        {"turn", 0.5, "lower", -35.355f, 135.355f},
        {"turn", 0.5, "hand", -7.071f, 163.640f},
        {"turn", 5, "lower", -50, 100},
        {"round", 0.5, "lower", 0, 50},  // not the long way over the top
        {"round", 0.25, "lower", -4.358f, 50.190f},
        {"slide", 0.4, "root", 0, 0},
        {"slide", 0.9, "root", 10, 0},
        {"slide", 1.25, "root", 25, 8},
        {"slide", 2.5, "root", 90, 8},
        {"slide", 2.125, "root", 42.34f, 8},
        {"grow", 0.5, "hand", 80, 150},
        {"flip", 0.9, "hand", 40, 150},
        {"flip", 1, "hand", 40, 50},
    };
    expectPlaces("arm", cases);
    Skeleton* large = arm(2);
    expectAt(large, "palm", 100, 310);
    EXPECT_EQ(large->getBounds(), (Rect{-40, -40, 180, 370}));
    EXPECT_FALSE(large->find("nose"));
}

TEST_F(SkeletonTest, ArmsReachAndMeshesBend) {
    const Case cases[] = {
        {"", 0, "lower", 50, 0},
        {"", 0, "hand", 50, 50},
        {"", 0, "seen", 50, 10},
        {"relax", 0, "lower", 0, 50},
        {"relax", 0, "hand", 50, 50},
        {"relax", 0.5, "lower", 35.355f, 35.355f},
        {"relax", 0.5, "hand", 85.355f, 35.355f},
        {"relax", 1, "hand", 100, 0},
        {"stretch", 0, "hand", 0, 100},
        {"mirror", 0, "lower", -50, 0},
        {"mirror", 0, "hand", -50, 50},
        {"", 0, "cloth", 70, 60},
        {"wave", 0.5, "cloth", 75, 60},
        {"wave", 1, "cloth", 80, 60},
        {"", 0, "sail", 25, -7.5f},
        {"wave", 0, "sail", 25, 17.5f},
    };
    expectPlaces("bending", cases);
}

TEST_F(SkeletonTest, MovesOnlyWhileItsSceneRunsAndItIsNotPaused) {
    Ref<Skeleton> figure = load();
    figure->play(0, "walk", false);
    frame(0.1);
    expectAt(figure, "root", 0, 0);
    scene->add(figure.get());
    frame(0);
    figure->setTimeScale(0.5);
    frame(0.2);
    expectAt(figure, "root", 20, 0);
    figure->pause();
    frame(0.2);
    expectAt(figure, "root", 20, 0);
    figure->resume();
    figure->remove();
    frame(0.2);
    scene->add(figure.get());
    frame(0);
    frame(0.2);
    expectAt(figure, "root", 40, 0);
}

TEST_F(SkeletonTest, LoopsAndQueuesKeepTheirTimeInLongFrames) {
    Skeleton* figure = arm();
    std::vector<std::string> heard;
    auto note = [&](const char* what) { return [&heard, what] { heard.push_back(what); }; };
    frame(0);

    figure->play(0, "walk", true, note("end"));
    frame(1.1);
    EXPECT_THAT(heard, ElementsAre("end", "end"));
    expectAt(figure, "root", 20, 0);

    heard.clear();
    figure->queue(0, "walk", false, 0, note("once"));  // after the loop that is under way
    figure->queue(0, "turn", false, 0.75);             // a quarter of a second after the end
    figure->queue(0, "walk", true);
    frame(0.45);
    EXPECT_THAT(heard, ElementsAre("end"));
    expectAt(figure, "root", 10, 0);
    frame(1.2);
    EXPECT_THAT(heard, ElementsAre("end", "once"));
    EXPECT_EQ(figure->playing(0), "turn");
    expectAt(figure, "root", 0, 0);
    expectAt(figure, "lower", -35.355f, 135.355f);
    frame(0.6);
    EXPECT_EQ(figure->playing(0), "walk");
    expectAt(figure, "root", 20, 0);

    EXPECT_FALSE(figure->play(0, "fly", true));
    EXPECT_FALSE(figure->queue(0, "fly", true));
    EXPECT_EQ(figure->playing(0), "walk");
    EXPECT_EQ(figure->duration("fly"), 0);
    EXPECT_FLOAT_EQ(figure->duration("walk"), 0.5f);
    EXPECT_THAT(figure->animations(), ElementsAre("turn", "round", "slide", "grow", "flip", "show", "walk"));
}

TEST_F(SkeletonTest, CallbacksMayChangeEverything) {
    Ref<Skeleton> figure = arm();
    figure->play(0, "turn", false, [&] {
        figure->play(0, "walk", false, [&] {
            figure->remove();
            figure->clear(0);
            figure = nullptr;
        });
    });
    frame(0);
    frame(1);
    EXPECT_EQ(figure->playing(0), "walk");
    frame(1);
    EXPECT_FALSE(figure);
    frame(1);
    EXPECT_TRUE(scene->children().empty());
}

TEST_F(SkeletonTest, TracksLieOverEachOther) {
    Skeleton* figure = arm();
    figure->play(0, "walk", true);
    frame(0);
    frame(0.05);
    expectAt(figure, "root", 10, 0);
    expectAt(figure, "lower", 10, 150);
    figure->play(1, "turn", false);
    frame(0.5);
    expectAt(figure, "root", 10, 0);
    expectAt(figure, "lower", 10 - 35.355f, 135.355f);
    figure->clear(1);
    expectAt(figure, "lower", 10, 150);
}

TEST_F(SkeletonTest, IsDrawnAsTheFilesSay) {
    Screen screen;
    Skeleton* figure = arm();
    figure->setPosition({400, 100});
    auto expect = [&](Point place, int red, int green, int blue) {
        SCOPED_TRACE(testing::PrintToString(place.x) + ", " + testing::PrintToString(place.y));
        EXPECT_COLOR(screen.at(place), static_cast<uint8_t>(red), static_cast<uint8_t>(green),
                     static_cast<uint8_t>(blue));
    };
    screen.show(scene);  // the flag, 40 x 20 about (450, 255), and the red square
    expect({435, 262}, 255, 0, 0);
    expect({465, 262}, 0, 255, 0);
    expect({435, 248}, 0, 0, 255);
    expect({465, 248}, 255, 255, 255);
    expect({415, 115}, 255, 0, 0);
    expect({425, 115}, 0, 0, 0);

    figure->setScaleX(-1);  // mirrored, tinted and faded
    figure->setColor({255, 255, 0});
    figure->setOpacity(128);
    screen.show(scene);
    expect({365, 262}, 128, 0, 0);
    expect({335, 262}, 0, 128, 0);
    expect({335, 248}, 128, 128, 0);

    figure->setScaleX(1);
    figure->setColor(white);
    figure->setOpacity(255);
    figure->play(0, "show", false);
    frame(0);
    screen.show(scene);  // half of the light goes on top of the red square, now larger
    expect({400, 100}, 255, 128, 128);
    expect({425, 125}, 255, 0, 0);
    frame(0.5);
    screen.show(scene);
    expect({400, 100}, 255, 64, 32);
    frame(0.5);
    screen.show(scene);
    expect({400, 100}, 0, 0, 0);

    figure->remove();
    figure = scene->add(Skeleton::create("figures/bending.json", "figures/arm.atlas"));
    figure->setPosition({400, 100});
    screen.show(scene);  // the flag from (450, 150) on, and the sail's three corners
    expect({460, 165}, 255, 0, 0);
    expect({480, 165}, 0, 255, 0);
    expect({460, 155}, 0, 0, 255);
    expect({480, 155}, 255, 255, 255);
    expect({425, 80}, 255, 255, 255);
    expect({410, 110}, 0, 0, 0);
}

TEST_F(SkeletonTest, WhatItDoesNotKnowIsLeftOut) {
    std::string file(skeletonFile);
    auto put = [&](const char* before, const char* text) { file.insert(file.find(before), text); };
    put("\"events\": {\"step\"", "\"ik\": [{\"name\": \"reach\"}], ");
    put("\"plain\": {\"width\"", "\"net\": {\"type\": \"mesh\", \"uvs\": []}, \"gone\": {\"width\": 5}, ");
    put("\"turn\":",
        "\"odd\": {\"ffd\": {}, \"bones\": {\"tail\": {\"rotate\": [{}]}, \"hand\": {\"rotate\": []}}}, ");
    this->put("figures/arm.json", file);
    Skeleton* figure = arm();
    ASSERT_TRUE(figure);
    EXPECT_EQ(figure->duration("odd"), 0);
    EXPECT_TRUE(figure->play(0, "odd", true));
    frame(0);
    frame(1);
    expectAt(figure, "hand", 40, 150);
}

TEST_F(SkeletonTest, MissingAndDamagedFilesGiveNone) {
    EXPECT_FALSE(Skeleton::create("figures/none.json", "figures/arm.atlas"));
    EXPECT_FALSE(Skeleton::create("figures/arm.json", "figures/none.atlas"));
    std::pair<const char*, const char*> damages[] = {
        {"\"bones\"", "\"bone\""},
        {"\"parent\": \"lower\"", "\"parent\": \"hand\""},
        {"\"bone\": \"hand\"", ""},
        {"{", "["},
        {"\"bones\": [", "\"bones\": 7, \"b\": ["},
    };
    for (auto [before, after] : damages) {
        std::string file(skeletonFile);
        put("figures/arm.json", file.replace(file.find(before), strlen(before), after));
        EXPECT_FALSE(load()) << after;
    }
    put("figures/arm.json", skeletonFile);
    put("figures/arm.atlas", "page.png\n");
    EXPECT_FALSE(load());
    put("figures/arm.atlas", "none.png\nplain\n  xy: 0, 0\n  size: 4, 4\n");
    EXPECT_FALSE(load());
}

// Whatever a broken download holds, it gives a figure or none.
TEST_F(SkeletonTest, NoDamageBreaksTheGame) {
    uint32_t random = 1;
    auto any = [&](size_t below) { return (random = random * 1664525 + 1013904223) / 65536 % below; };
    constexpr char bytes[] = "0987,:\"{}[]-.e \n\xff";
    for (int i = 0; i < 400; ++i) {
        std::string skeleton(i % 2 ? skeletonFile : bendingFile), atlas(atlasFile);
        std::string& file = i % 4 ? skeleton : atlas;
        for (int j = 0; j < 3; ++j) file[any(file.size())] = bytes[any(sizeof bytes)];
        if (i % 10 == 0) file.resize(any(file.size()));
        put("figures/arm.json", skeleton);
        put("figures/arm.atlas", atlas);
        if (Skeleton* figure = arm()) {
            for (auto& name : figure->animations()) {
                figure->play(0, name, true);
                frame(0);
                frame(0.7);
                figure->getBounds();
            }
            figure->remove();
        }
        frame(0);
    }
}

}  // namespace
