#pragma once

#include "Classes/Common/Hub/HubMap.h"

struct Dungeon;

// The dungeons, left of the village.
class Dungeonmap : public HubMap {
public:
    static Scene* createScene(int arrival) { return Scene::of(make<Dungeonmap>(arrival)); }
    bool init(int arrival);

    void onClickFieldBtn(MenuItem* spot);
    void moveWorldMap();
    void onTouchEnded(const Touch& touch) override;  // a swipe leads to the village

private:
    void addScenery();
    void open(const Dungeon& dungeon);
    void onClickDungeonStunPopup();
};
