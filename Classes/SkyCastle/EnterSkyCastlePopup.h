#pragma once

#include "Classes/Common/Popup.h"

// Hector at the gate of the castle in the sky. Who is let in, the map behind is told ("enter_sky_castle").
class EnterSkyCastlePopup : public Popup {
public:
    static EnterSkyCastlePopup* create() { return make<EnterSkyCastlePopup>(); }
    bool init();

private:
    void showHint(MenuItem* ticket);
};
