#include "engine/draw/sprite.h"

#include "engine/files/files.h"
#include "engine/scene/scene.h"
#include "engine/ui/progress.h"
#include "tests/Draw/screen.h"
#include "tests/support/folder.h"
#include "tests/support/pictures.h"

namespace {

// A sheet with one picture of 60 x 40 in a frame of 100 x 100, as it is and turned: left half red, right half
// green, the lowest 10 rows blue.
Color cutPicture(int x, int y) {
    return y >= 30 ? Color{0, 0, 255} : x < 30 ? Color{255, 0, 0} : Color{0, 255, 0};
}

constexpr const char* sheetFile = R"(<plist version="1.0"><dict>
<key>frames</key><dict>
  <key>sub/cave/straight</key><dict>
    <key>frame</key><string>{{20,30},{60,40}}</string><key>offset</key><string>{10,-20}</string>
    <key>rotated</key><false/><key>sourceSize</key><string>{100,100}</string></dict>
  <key>sub/cave/turned</key><dict>
    <key>frame</key><string>{{100,10},{60,40}}</string><key>offset</key><string>{10,-20}</string>
    <key>rotated</key><true/><key>sourceSize</key><string>{100,100}</string></dict>
</dict>
<key>metadata</key><dict><key>textureFileName</key><string>cave.png</string><key>size</key><string>{160,80}</string></dict>
</dict></plist>)";

std::string sheetPicture() {
    return makePng(160, 80, [](int x, int y) -> Color {
        if (x >= 20 && x < 80 && y >= 30 && y < 70) return cutPicture(x - 20, y - 30);
        // Turned clockwise, the picture's left column is the upper row, from its lower end on.
        if (x >= 100 && x < 140 && y >= 10 && y < 70) return cutPicture(y - 10, 39 - (x - 100));
        return {0, 0, 0, 0};
    });
}

class SpriteTest : public testing::Test {
protected:
    void SetUp() override {
        files::setSearchPaths({folder.path});
        files::makeFolder(folder.path + "sub");
        files::write(folder.path + "sub/cave.plist", sheetFile);
        files::write(folder.path + "sub/cave.png", sheetPicture());
    }

    TestFolder folder;
    Screen screen;
};

TEST_F(SpriteTest, CutAndTurnedFramesStandAsTheyWere) {
    for (const char* name : {"sub/cave/straight", "sub/cave/turned"}) {
        for (bool flipX : {false, true})
            for (bool flipY : {false, true}) {
                SCOPED_TRACE(testing::Message() << name << flipX << flipY);
                Ref<Sprite> sprite = Sprite::frame(name);
                ASSERT_TRUE(sprite);
                EXPECT_EQ(sprite->getContentSize(), (Size{100, 100}));
                sprite->setFlip(flipX, flipY);
                sprite->setPosition({50, 50});
                screen.show(sprite);
                auto at = [&](float x, float y) {
                    return screen.at({flipX ? 100 - x : x, flipY ? 100 - y : y});
                };
                EXPECT_COLOR(at(35, 45), 255, 0, 0);
                EXPECT_COLOR(at(85, 45), 0, 255, 0);
                EXPECT_COLOR(at(35, 14), 0, 0, 255);
                EXPECT_COLOR(at(85, 14), 0, 0, 255);
                for (Point outside : {Point{23, 30}, Point{97, 30}, Point{60, 2}, Point{60, 57}})
                    EXPECT_COLOR(at(outside.x, outside.y), 0, 0, 0);
            }
    }
}

TEST_F(SpriteTest, WhatIsMissingShowsNothing) {
    for (const char* name : {"sub/cave/nothing", "nowhere/nothing", "nothing"}) {
        EXPECT_FALSE(sheets::find(name));
        screen.show(Sprite::frame(name));
    }
    screen.show(Sprite::file("nothing.png"));
    screen.show(NineSlice::frame("nowhere/nothing", {}, {50, 50}));
    ProgressBar* bar = ProgressBar::frame("nowhere/nothing");
    bar->setPercentage(50);
    screen.show(bar);
    EXPECT_COLOR(screen.at({10, 10}), 0, 0, 0);
    files::write(folder.path + "torn.plist", std::string(sheetFile).substr(0, 500));
    files::write(folder.path + "bare.plist", sheetFile);  // without its picture
    EXPECT_FALSE(sheets::load("torn.plist"));
    EXPECT_FALSE(sheets::load("bare.plist"));
    Ref<Sprite> sprite = Sprite::frame("sub/cave/turned");
    EXPECT_FALSE(sprite->setFrame("sub/cave/nothing"));
    EXPECT_EQ(sprite->getContentSize(), (Size{100, 100}));
}

TEST_F(SpriteTest, WildNumbersInASheetDoNoHarm) {
    auto sheet = [](const std::string& frame) {
        return "<plist><dict><key>frames</key><dict><key>wild/one</key><dict><key>frame</key><string>" +
               frame +
               "</string><key>rotated</key><true/><key>sourceSize</key><string>{10,-3}</string></dict></dict>"
               "<key>metadata</key><dict><key>textureFileName</key><string>sub/cave.png</string></dict></"
               "dict></plist>";
    };
    for (const char* frame :
         {"", "{{,}}", "{{-50,9999},{1e9,-4}}", "{{500,500},{20,20}}", "{{0,0},{-1,-1}}"}) {
        SCOPED_TRACE(frame);
        files::write(folder.path + "wild.plist", sheet(frame));
        {
            Ref<Node> node = Node::create();
            node->add(Sprite::frame("wild/one"));
            node->add(NineSlice::frame("wild/one", {5, 5, 100, 0}, {50, 50}));
            EXPECT_EQ(node->children().size(), 2u);
            screen.show(node);
        }
        endFrameObjects();
        sheets::dropUnused();
    }
}

TEST_F(SpriteTest, PicturesStayForTheWayBackUpToABudget) {
    for (const char* name : {"first.png", "second.png", "third.png"}) {
        files::write(folder.path + name, makePng(100, 100, [](int, int) { return white; }));
        Texture::load(name);
    }
    endFrameObjects();
    WeakRef<Texture> second = Texture::load("second.png"), first = Texture::load("first.png"),
                     third = Texture::load("third.png");
    Ref<Texture> shown = second.get();
    endFrameObjects();
    constexpr size_t each = 100 * 100 * 4;
    auto kept = [&] { return std::vector{bool(first), bool(second), bool(third)}; };
    Texture::dropUnused(3 * each);
    EXPECT_EQ(kept(), (std::vector{true, true, true}));
    Texture::dropUnused(2 * each);
    EXPECT_EQ(kept(), (std::vector{false, true, true})) << "what was used longest ago goes first";
    Texture::dropUnused(0);
    EXPECT_EQ(kept(), (std::vector{false, true, false})) << "what is shown stays";

    sheets::forgetFiles();
    EXPECT_NE(Texture::load("second.png"), shown) << "the file may be another one now";
}

TEST_F(SpriteTest, OnlyUnusedSheetsAreDropped) {
    sheets::budget = 0;
    Ref<Sprite> sprite = Sprite::frame("sub/cave/turned");
    endFrameObjects();
    WeakRef<Texture> texture = sprite->getTexture();
    sheets::dropUnused();
    EXPECT_EQ(sheets::names("sub/cave.plist"),
              (std::vector<std::string>{"sub/cave/straight", "sub/cave/turned"}));
    EXPECT_EQ(sheets::find("sub/cave/straight")->texture, texture.get());
    sprite = nullptr;
    sheets::dropUnused();
    EXPECT_FALSE(texture);
    EXPECT_TRUE(sheets::find("sub/cave/straight")) << "it comes back";
}

TEST_F(SpriteTest, SheetsGoWithTheSceneThatShowedThem) {
    sheets::budget = 0;
    Scene* scene = Scene::create();
    WeakRef<Texture> texture = scene->add(Sprite::frame("sub/cave/turned"))->getTexture();
    Director::get().replace(scene);
    for (int i = 0; i < 3; ++i) Director::get().frame(0.1);
    EXPECT_TRUE(texture);
    Director::get().replace(Scene::create(), fade(0.2));
    Director::get().frame(0.1);
    EXPECT_TRUE(texture);
    for (int i = 0; i < 3; ++i) Director::get().frame(0.1);
    EXPECT_FALSE(texture);
}

// Nine fields of 10 x 10, each of its own colour, within a strip of magenta.
constexpr Color fields[3][3] = {{{255, 0, 0}, {0, 255, 0}, {0, 0, 255}},
                                {{255, 255, 0}, {0, 255, 255}, {255, 255, 255}},
                                {{128, 0, 0}, {0, 128, 0}, {0, 0, 128}}};

Texture* fieldsTexture() {
    std::vector<uint8_t> pixels;
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 40; ++x) {
            bool inside = x >= 5 && x < 35 && y >= 5 && y < 35;
            Color c = inside ? fields[(y - 5) / 10][(x - 5) / 10] : Color{255, 0, 255};
            pixels.insert(pixels.end(), {c.r, c.g, c.b, c.a});
        }
    return Texture::ofPixels(40, 40, pixels);
}

TEST_F(SpriteTest, NineSliceKeepsItsCorners) {
    struct Case {
        Rect cap;
        Size size;
        std::array<float, 4> x, y;  // where the picture's fields begin and end, y from the top
    } cases[] = {
        {{10, 10, 10, 10}, {100, 60}, {0, 10, 90, 100}, {0, 10, 50, 60}},
        {{}, {100, 60}, {0, 10, 90, 100}, {0, 10, 50, 60}},
        {{10, 10, 10, 10}, {10, 40}, {0, 5, 5, 10}, {0, 10, 30, 40}},    // narrower than its corners
        {{10, 10, 10, 10}, {20, 20}, {0, 10, 10, 20}, {0, 10, 10, 20}},  // no room for a middle
        {{15, 5, 0, 0},
         {130, 70},
         {0, 10, 120, 130},
         {0, 50, 60, 70}},  // the line between two pixels is stretched
        {{0, 0.2f, 30, 0.6f}, {30, 70}, {0, 10, 20, 30}, {0, 50, 60, 70}},
        {{0, 29.4f, 30, 0.6f}, {30, 70}, {0, 10, 20, 30}, {0, 10, 20, 70}},
    };
    Ref<Texture> texture = fieldsTexture();
    for (auto& [cap, size, xs, ys] : cases) {
        SCOPED_TRACE(testing::Message() << cap.x << "," << cap.y << " " << size.width << "x" << size.height);
        Ref<NineSlice> slice = make<NineSlice>(Frame::part(texture, {5, 5, 30, 30}), cap, size);
        slice->setAnchor({0, 0});
        slice->setPosition({100, 100});
        EXPECT_EQ(slice->getContentSize(), size);
        screen.show(slice);
        for (size_t row = 0; row < 3; ++row)
            for (size_t column = 0; column < 3; ++column) {
                if (xs[column + 1] - xs[column] < 4 || ys[row + 1] - ys[row] < 4) continue;
                // One and a half pixels within each corner of the field, and its middle.
                for (float part : {0.0f, 0.5f, 1.0f}) {
                    float x = xs[column] + 1.5f + part * (xs[column + 1] - xs[column] - 3);
                    float y = ys[row] + 1.5f + part * (ys[row + 1] - ys[row] - 3);
                    Color expected = fields[row][column];
                    EXPECT_COLOR(screen.at({100 + x, 100 + size.height - y}), expected) << x << "," << y;
                }
            }
        // Nothing of the neighbours on the sheet, not even in the outermost pixels.
        for (float y = 0.5f; y < size.height; ++y)
            for (float x : {0.5f, size.width - 0.5f}) {
                Color c = screen.at({100 + x, 100 + y});
                EXPECT_FALSE(c.r > 200 && c.g < 55 && c.b > 200) << x << "," << y;
            }
    }
}

TEST_F(SpriteTest, NineSliceHasNoSeams) {
    Ref<Texture> texture = Texture::ofPixels(9, 9, [] {
        std::vector<uint8_t> pixels;
        for (int i = 0; i < 81; ++i) pixels.insert(pixels.end(), {200, 150, 100, 128});
        return pixels;
    }());
    // Half transparent, so that both a gap and a double line would show.
    for (float scale : {0.61f, 1.0f, 1.6f, 2.37f})
        for (float width : {40.0f, 77.3f, 123.45f}) {
            Ref<NineSlice> slice = NineSlice::of(texture, {}, {width, 51.7f});
            slice->setScale(scale);
            slice->setPosition({300.3f, 200.8f});
            screen.show(slice);
            Rect box = slice->getBoundingBox();
            for (float y = box.y + 1; y < box.top() - 1; ++y)
                for (float x = box.x + 1; x < box.right() - 1; ++x)
                    if (Color c = screen.at({x, y}); !isNear(c, {100, 75, 50}))
                        FAIL() << testing::PrintToString(c) << " at " << x << "," << y << ", scale " << scale;
        }
}

TEST_F(SpriteTest, CutAndTurnedNineSliceIsWhole) {
    for (const char* name : {"sub/cave/straight", "sub/cave/turned"}) {
        SCOPED_TRACE(name);
        // The cap lies in the picture's left part: the empty border of 30 units stays, red grows by 90.
        Ref<NineSlice> slice = NineSlice::frame(name, {40, 60, 10, 10}, {190, 100});
        slice->setAnchor({0, 0});
        screen.show(slice);
        EXPECT_COLOR(screen.at({20, 30}), 0, 0, 0);
        EXPECT_COLOR(screen.at({40, 40}), 255, 0, 0);
        EXPECT_COLOR(screen.at({145, 40}), 255, 0, 0);
        EXPECT_COLOR(screen.at({155, 40}), 0, 255, 0);
        EXPECT_COLOR(screen.at({185, 40}), 0, 0, 0);
        EXPECT_COLOR(screen.at({100, 14}), 0, 0, 255);
    }
}

TEST_F(SpriteTest, AnimationShowsEachPictureInItsTime) {
    Ref<Texture> texture = fieldsTexture();
    Scene* scene = Scene::create();
    Director::get().replace(scene);
    Director::get().frame(0);
    auto widthAfter = [&](Sprite* sprite, double seconds) {
        Director::get().frame(seconds);
        return sprite->width();
    };
    std::vector<Rect> parts{{0, 0, 1, 5}, {0, 0, 2, 5}, {0, 0, 3, 5}};
    Sprite* sprite = scene->add(Sprite::of(texture));
    sprite->run(
        sequence(animate(texture, parts, 0.1), wait(0.1), animate({"sub/cave/turned", "no/such"}, 0.1)));
    Director::get().frame(0);
    float expected[] = {1, 1, 2, 2, 3, 3, 3, 3, 100, 100};
    for (size_t i = 0; i < std::size(expected); ++i)
        EXPECT_EQ(widthAfter(sprite, i ? 0.05 : 0.025), expected[i]) << i;
    EXPECT_EQ(sprite->getFrame().size, (Size{100, 100}));
}

}  // namespace
