#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Tower/TowerManager.h"
#include "engine/scene/scene.h"
#include "engine/ui/menu.h"
#include "engine/ui/scrollview.h"

// The tower from outside: five floors, of which each victory opens the next, until all begins anew.
class TowerLobbyScene : public Layer {
public:
    static Scene* createScene() { return Scene::of(create()); }
    static TowerLobbyScene* create() { return make<TowerLobbyScene>(); }
    bool init();
    void onBackKey() override { goBack(); }

private:
    void goBack();
    void addWater();
    void askState();
    void setBtnWidget();
    void addFloor(int floor);
    void chooseFloor(int floor);
    void addBanner();
    void updateFloorBanner(int floor);
    void tellNextOpening();
    void enterFloor(int floor);

    void resetTimer();
    void askReset();
    void payReset();
    void awaitReset();
    void begin(const Reply& state);
    void checkSlayerSealState();

    TowerManager& tower() const { return *TowerManager::getInstance(); }

    Ref<ScrollView> view;
    Ref<Node> picture;  // of the tower, with all that is on it
    Ref<Node> banner, light, clock;
    int64_t resetAt = 0;  // by the device's clock
    bool hasAskedReset = false;
    bool unlocks = false;  // the visit before has found a key
};
