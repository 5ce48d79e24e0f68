#pragma once

#include "Classes/Common/Popup.h"

// Sells boxes that hold a surprise.
class PersionEventPopup : public Popup {
public:
    static PersionEventPopup* create() { return make<PersionEventPopup>(); }
    bool init();

private:
    void openBox();
};
