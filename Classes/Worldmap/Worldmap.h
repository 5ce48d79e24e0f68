#pragma once

#include "Classes/Common/Hub/Arrival.h"
#include "Classes/Common/Hub/HubMap.h"
#include "engine/scene/scene.h"

// The hub of the game: the village, and beside it the fields with their dangers. One half is on the screen at
// a time. Every mode makes a new world map to return to.
class Worldmap : public HubMap {
public:
    enum { RaidsTag = 3, BossTag = 17, ShopsTag = 19, NestTag = 100 };

    static Scene* createScene(int openOnAdventure, int arrival);  // 0 opens on the village
    static Worldmap* create(int openOnAdventure, int arrival = 0) {
        return make<Worldmap>(openOnAdventure, arrival);
    }
    bool init(int openOnAdventure, int arrival);

    bool isFromFight() const { return fromFight; }  // or from a story there
    bool takeNews(Arrival what);                    // true: it is so, and nobody has told yet

    void moveRight();  // to the fields, at once
    void slide(bool toFields, double seconds);

    // --- the places to tap (HotSpots.cpp)
    void onClickFieldBtn(MenuItem* spot);
    void moveDungeonMap();

    // --- the marks (Marks.cpp)
    void updateAdventureState() override;  // another dragon: other fields are open to it
    void checkQuestMark();                 // where the story goes on

    bool onTouchBegan(const Touch& touch) override;
    void onTouchEnded(const Touch& touch) override;

    // The castle in the sky is not in every edition; it is new until somebody has entered or paid for it.
    static bool hasSkyCastle();
    static bool isSkyCastleNew();

private:
    void begin();
    void completeBook();
    void addHotSpots();
    void addNight();
    void addNeighbours();
    void warInfo();
    void showWar();
    void addWarButton();
    void updateWarResult();
    void showTimeBar();

    Node* knives = nullptr;
    bool fromFight = false;
};
