#pragma once

#include "engine/scene/scene.h"

class MenuItem;

// The palace of spirits in the castle in the sky: they are summoned, grow and are looked up here.
class SkySpiritPalaceScene : public Layer {
public:
    static Scene* scene() { return Scene::of(create()); }
    static SkySpiritPalaceScene* create() { return make<SkySpiritPalaceScene>(); }
    bool init();

private:
    void guide(const MenuItem* button, const MenuItem* exit);
};

// Its hall, where the story of the castle plays; without one there is only the way back.
class SkyPalaceScene : public Layer {
public:
    static Scene* scene() { return Scene::of(create()); }
    static SkyPalaceScene* create() { return make<SkyPalaceScene>(); }
    bool init();
};
