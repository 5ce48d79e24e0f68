#pragma once

#include "Classes/Colosseum/CapsuleWar.h"
#include "Classes/Common/Popup.h"

// The hall of the capsule war: what there is to win, and what helps in it.
class CapsuleWarLobbyScene : public Layer {
public:
    static Scene* createScene() { return Scene::of(make<CapsuleWarLobbyScene>()); }
    bool init();
    void onBackKey() override { leave->fire(); }

private:
    void showRewardItems();
    void showItems();
    void sayAboveItems(const std::string& words);
    void onClickItem(MenuItem* item, int slot);
    void onClickFight();

    capsulewar::Buffs chosen;
    Ref<MenuItem> leave;
    Ref<Sprite> panel;  // of the banners
    Ref<Label> line;    // above them
};

// Asks whether to pay for the entry. The server decides on it in the wait room.
class CapsuleWarPopup : public Popup {
public:
    static CapsuleWarPopup* create(const capsulewar::Buffs& chosen) { return make<CapsuleWarPopup>(chosen); }
    bool init(const capsulewar::Buffs& chosen);
};
