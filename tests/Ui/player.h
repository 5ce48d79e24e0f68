#pragma once

#include "engine/base/clock.h"
#include "engine/scene/scene.h"

#include <gtest/gtest.h>

// A scene with a finger on it, which touches what it sees: places are in design units.
class Player : public testing::Test {
protected:
    void SetUp() override {
        Clock::set(1000);
        scene = Scene::of(Layer::create());
        screen = static_cast<Layer*>(scene->firstChild());
        Director::get().replace(scene);
        frame();
    }
    void frame(double seconds = 1.0 / 60) { Director::get().frame(seconds); }
    void wait(double seconds) {
        for (int i = 0; i < seconds * 60; ++i) frame();
    }
    static Point pixel(Point at) { return {at.x, Director::designSize.height - at.y}; }
    void down(Point at) { Director::get().touchBegan(pixel(at)); }
    void move(Point at) { Director::get().touchMoved(pixel(at)); }
    void up(Point at) {
        Director::get().touchEnded(pixel(at));
        frame();
    }
    void tap(Point at) {
        down(at);
        up(at);
    }
    // As a hand does it: in small steps, one a frame, with a rest at the end.
    void drag(Point from, Point to, double rest = 0.5) {
        down(from);
        for (int i = 1; i <= 10; ++i) {
            move(from + (to - from) * (static_cast<float>(i) / 10));
            frame();
        }
        wait(rest);
        up(to);
    }

    Ref<Scene> scene;
    Layer* screen = nullptr;
};
