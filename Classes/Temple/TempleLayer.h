#pragma once

#include "engine/scene/scene.h"

// The temple below the sea, and its keeper with his four services.
class TempleLayer : public Layer {
public:
    static Scene* createScene() { return Scene::of(make<TempleLayer>()); }
    bool init();
    void onBackKey() override;

private:
    void onClickBackBtn();
};
