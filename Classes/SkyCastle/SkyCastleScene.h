#pragma once

#include "Classes/Common/Hub/HubMap.h"
#include "Classes/Manager/Reply.h"

// The castle in the sky, a map above the valley. Its story opens one place after the other.
class SkyCastleScene : public HubMap {
public:
    static Scene* scene(int arrival) { return Scene::of(make<SkyCastleScene>(arrival)); }
    bool init(int arrival);

    void clickFieldBtn(MenuItem* spot);

private:
    struct Building;
    static const Building buildings[];

    void addScenery();
    void addBirds();
    void checkQuestMark();
    void askTower(bool says);
    void hearOfTower(const Reply& reply);
    void open(const Building& building);
};
