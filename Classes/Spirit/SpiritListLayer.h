#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "engine/ui/tableview.h"

// The spirits that a dragon may carry. The first dragon that takes one along keeps it for good; afterwards
// only another spirit can take its place.
class SpiritListLayer : public Popup {
public:
    static SpiritListLayer* create(int dragonTag) { return make<SpiritListLayer>(dragonTag); }
    bool init(int dragonTag);

private:
    void updateSpiritArr(int element);  // -1: all
    void addSpirit(Node* cell, int index);
    void onClickSpiritBtn(const Spirit& spirit);
    void warn(int keyNo);
    void setEquipAct(int keyNo);

    int dragonTag = 0;
    Spirit::List spirits;
    TableView* list = nullptr;
    Node* empty = nullptr;
};
