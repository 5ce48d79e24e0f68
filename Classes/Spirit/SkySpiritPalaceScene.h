#pragma once

#include "Classes/Spirit/SkyPalaceMenuLayer.h"
#include "engine/scene/scene.h"

// The palace of spirits in the castle in the sky: they are summoned, grow and are looked up here.
class SkySpiritPalaceScene : public PalaceScreen {
public:
    static Scene* scene() { return Scene::of(create()); }
    static SkySpiritPalaceScene* create() { return make<SkySpiritPalaceScene>(); }
    bool init();
};

// Its hall, where the story of the castle plays; without one there is only the way back.
class SkyPalaceScene : public PalaceScreen {
public:
    static Scene* scene() { return Scene::of(create()); }
    static SkyPalaceScene* create() { return make<SkyPalaceScene>(); }
    bool init();
};
