#pragma once

#include "Classes/Common/Hub/HubMap.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/World/WarManager.h"

// The map of the war: its six fields, as either the player's own realm has them or the enemy's. In the own
// ones lie the player's bombs and traps, and the player hides there; those of the enemy are explored.
//
// All waits for what the server tells as the map opens. Once the war is over only its result is left.
class WarWorldmap : public HubMap {
public:
    static Scene* createScene(int openOnEnemy) { return Scene::of(make<WarWorldmap>(openOnEnemy)); }
    bool init(int openOnEnemy);
    void onBackKey() override;

private:
    void getWarData();
    void onWarData();
    void showTimeBar();
    void warEnd();

    void showSide();  // the realm that is shown, with all that stands on it
    void toggleSide();
    void showMarks();
    void addFlag(int place, int item, float shift);
    void addPanel(WarManager::Side side);
    void addPostButton();
    void addBottomRow();
    void onClickFieldBtn(int field);

    // An item from the bag waits for its field.
    void openBag();
    void chooseField(Item* item);
    void stopChoosing();
    void confirm(Ref<Item> item, int field);

    WarManager* war = nullptr;
    bool isAtHome = true;  // the own realm is shown
    Node *realm = nullptr, *marks = nullptr, *bars = nullptr;
    Node* targets = nullptr;  // null unless a field is to be chosen
};
