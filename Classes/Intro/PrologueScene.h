#pragma once

#include "Classes/Common/Story/Painting.h"
#include "engine/scene/scene.h"

// How it all began: one large page of pictures, over which the view wanders. A new player sees it once, and
// then enters the world map.
class PrologueScene : public Painting {
public:
    static Scene* createScene() { return Scene::of(create()); }
    static PrologueScene* create() { return make<PrologueScene>(); }
    bool init();

private:
    void setTextPositions();
};
