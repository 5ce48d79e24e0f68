#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Player/Title.h"
#include "engine/ui/tableview.h"

// The titles that honors earn: a tap on one that was got wears it. A tap beside the panel
// or on its lowest strip closes it.
class SelectTitlePopup : public Popup {
public:
    static SelectTitlePopup* create() { return make<SelectTitlePopup>(); }
    bool init();

    bool onTouchBegan(const Touch& touch) override;

private:
    void addTitle(Node* cell, int index);

    Title::List titles;
    TableView* list = nullptr;
};
