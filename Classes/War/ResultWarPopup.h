#pragma once

#include "Classes/Common/Popup.h"

// How the war has ended: the only way on is to take part in its end, for an egg or without.
class ResultWarPopup : public Popup {
public:
    static ResultWarPopup* create() { return make<ResultWarPopup>(); }
    bool init();

private:
    void addSide(int side, int winner);
    void addLight();
    void goOn();
};
