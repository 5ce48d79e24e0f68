#pragma once

#include "Classes/Common/Popup.h"

// Greets a new player, who gets a first dragon egg and some things to begin with.
class WelcomePopup : public Popup {
public:
    static WelcomePopup* create() { return make<WelcomePopup>(); }
    bool init();

private:
    void onClickOk();
    void begin();

    Ref<Label> message;
    bool given = false;
};
