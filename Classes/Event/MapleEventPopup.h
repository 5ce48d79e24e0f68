#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Reward.h"

// Maple leaves that fights bring are traded for twelve presents, each once.
class MapleEventPopup : public Popup {
public:
    static MapleEventPopup* create() { return make<MapleEventPopup>(); }
    bool init();

private:
    void addCount();
    void refresh();
    void addReward(Node* panel, Menu* menu, int slot);
    void onClickReward(int slot);

    Ref<Node> presents;
    Label* leaves = nullptr;
};

// Asks whether to trade. Slots count from 0.
class MapleTradePopup : public Popup {
public:
    static MapleTradePopup* create(int slot) { return make<MapleTradePopup>(slot); }
    bool init(int slot);
};
