#pragma once

#include "engine/scene/layer.h"

class Sprite;

Sprite* loadingIcon();  // turns while something is awaited

// Shows that the game waits for its server: above everything, and takes every touch.
class LoadingLayer : public Layer {
public:
    static constexpr int z = 2147483647, tag = 9999999;

    static LoadingLayer* create() { return make<LoadingLayer>(); }
    static LoadingLayer* show();  // on the running scene; null without one
    bool init();
    bool onTouchBegan(const Touch&) override { return true; }
};
