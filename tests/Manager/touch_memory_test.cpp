#include "Classes/Manager/TouchMemory.h"

#include "engine/scene/scene.h"

#include <gtest/gtest.h>

namespace {

// Counts the touches that reach the game.
class Screen : public Layer {
public:
    static Screen* create() { return make<Screen>(); }
    bool init() {
        setTouchEnabled(true);
        setTouchPriority(-999);
        return Layer::init();
    }
    bool onTouchBegan(const Touch&) override { return ++touches; }

    int touches = 0;
};

class TouchMemoryTest : public testing::Test {
protected:
    void SetUp() override {
        screen = Screen::create();
        Director::get().replace(Scene::of(screen.get()));
        Director::get().frame(0.02);
        TouchMemory::getInstance()->start();
    }
    void TearDown() override { TouchMemory::Destroy(); }

    // How many of so many taps reach the game.
    int tap(Point pixel, int times = 1) {
        int before = screen->touches;
        for (int i = 0; i < times; ++i) Director::get().touchBegan(pixel), Director::get().touchEnded(pixel);
        return screen->touches - before;
    }

    Ref<Screen> screen;
};

TEST_F(TouchMemoryTest, PointIsRefusedAtItsThirdStrike) {
    // Five touches are a detection, four more each further one; four detections are a strike.
    constexpr int untilRefused = 1 + 3 * 4 * 4;
    Point point{100.5f, 200};
    EXPECT_EQ(tap(point, 100), untilRefused - 1);
    EXPECT_EQ(tap({101, 200}), 1);

    TouchMemory::getInstance()->stop();
    EXPECT_EQ(tap(point), 0);
    EXPECT_EQ(tap({5, 5}, 100), 100);

    TouchMemory::getInstance()->start();
    EXPECT_EQ(tap(point), 1);
    TouchMemory::Destroy();
    EXPECT_EQ(tap(point, 100), 100);
}

TEST_F(TouchMemoryTest, PlayerWhoMovesIsLeftAlone) {
    for (int round = 0; round < 20; ++round)
        for (float x = 0; x < 60; ++x) EXPECT_EQ(tap({x, static_cast<float>(round)}), 1);
}

TEST_F(TouchMemoryTest, ManyPointsMakeItForgetThoseTouchedOnce) {
    constexpr Point often{500, 100}, once{500, 200};
    for (auto [point, untilRefused] : {std::pair(often, 48 - 4), std::pair(once, 48)}) {
        TouchMemory::Destroy();
        TouchMemory::getInstance()->start();
        tap(often, 4);
        tap(once);
        for (float x = 0; x < 50; ++x) tap({x, 1});
        EXPECT_EQ(tap(point, 100), untilRefused);
    }
}

}  // namespace
