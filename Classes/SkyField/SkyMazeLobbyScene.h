#pragma once

#include "Classes/Manager/Reply.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"
#include "engine/ui/menu.h"

// Before the sky maze: the best runs, its shop, and the way in.
class SkyMazeLobbyScene : public Layer {
public:
    static Scene* createScene() { return Scene::of(make<SkyMazeLobbyScene>()); }
    bool init();
    void onBackKey() override { exit->fire(); }

private:
    void requestRanking();
    void showRanking(const Reply& reply);
    void addRow(const Reply& told, int row);
    void start();

    Ref<Sprite> board;
    Ref<MenuItem> exit;
};
