#pragma once

#include "Classes/Common/Hub/UserProfile.h"
#include "engine/scene/scene.h"

// The hub of the game: the village, and beside it the fields with their dangers. One half is on the screen at
// a time. Every mode makes a new world map to return to.
class Worldmap : public Layer, public UserProfileDelegate {
public:
    // Where others find things: the map itself, and on it the places to tap and what is written over them.
    enum Tag {
        MapTag = 1,
        StatusTag,
        RaidsTag,
        SpotsTag = 16,
        BossTag,
        ShopsTag = 19,
        LabelsTag,
        NestTag = 100
    };

    static Scene* createScene(int openOnAdventure);  // 0 opens on the village
    static Worldmap* create(int openOnAdventure) { return make<Worldmap>(openOnAdventure); }
    bool init(int openOnAdventure);

    bool isFromFight() const { return fromFight; }  // or from a story there
    Node* getMap() const { return map; }
    Node* getLabels() const { return labels; }
    UserProfile* getUserProfile() const { return status; }

    void moveRight();  // to the fields, at once
    void slide(bool toFields, double seconds);
    void updateLabelVisible() override;  // they hide while the player drags the map

    // --- the places to tap (HotSpots.cpp)
    void onClickFieldBtn(MenuItem* spot);
    void moveDungeonMap();

    // --- the marks (Marks.cpp)
    void updateAdventureState() override;  // another dragon: other fields are open to it
    void checkQuestMark();                 // where the story goes on

    bool onTouchBegan(const Touch& touch) override;
    void onTouchMoved(const Touch& touch) override;
    void onTouchEnded(const Touch& touch) override;
    void onBackKey() override;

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
    void addWarButton();
    void updateWarResult();
    void showTimeBar();

    Node* map = nullptr;  // twice as wide as the screen: all that moves
    Node* labels = nullptr;
    Node* knives = nullptr;
    Menu* spots = nullptr;
    UserProfile* status = nullptr;
    bool fromFight = false;
};
