#pragma once

#include "engine/scene/scene.h"
#include "engine/ui/menu.h"

// The house of the fortune teller, in the village. She combines, enchants and heals, and her crystal ball
// gives a hint now and then.
class FortuneScene : public Layer {
public:
    static Scene* createScene() { return Scene::of(create()); }
    static FortuneScene* create() { return make<FortuneScene>(); }
    bool init();
    void onBackKey() override { exit->fire(); }

private:
    void addHouse();
    void addServices();
    void onClickBallBtn(const char* window);
    void showTipMsg();

    MenuItem* exit = nullptr;
    Node* tip = nullptr;
};
