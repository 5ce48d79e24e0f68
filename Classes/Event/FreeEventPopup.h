#pragma once

#include "Classes/Common/Popup.h"
#include "engine/ui/tableview.h"

// Other games that bring diamonds once they are installed, each one time.
class FreeEventPopup : public Popup {
public:
    static FreeEventPopup* create() { return make<FreeEventPopup>(); }
    bool init();

private:
    void addOffer(Node* cell, int index);
    MenuItem* choice(int index);
    void claim(int index);
    void fetchPictures();

    TableView* table = nullptr;
};
