#pragma once

#include "engine/scene/scene.h"

// The title: the first thing a player sees.
class Intro : public Layer {
public:
    static Scene* createScene() { return Scene::of(create()); }
    static Intro* create() { return make<Intro>(); }
    bool init();
};
