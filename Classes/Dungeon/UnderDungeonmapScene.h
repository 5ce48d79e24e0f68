#pragma once

#include "Classes/Common/Hub/HubMap.h"

// The sea: a temple, three reefs to explore, and somebody who fights for diamonds.
class UnderDungeonmapScene : public HubMap {
public:
    static Scene* createScene(int arrival) { return Scene::of(make<UnderDungeonmapScene>(arrival)); }
    bool init(int arrival);

    void onClickFieldBtn(MenuItem* spot);

private:
    struct Reef;
    static const Reef reefs[];

    void addScenery();
    void openTemple();
    void explore(const Reef& reef);
    void onClickRUzevi();
};
