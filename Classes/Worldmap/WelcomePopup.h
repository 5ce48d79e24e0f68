#pragma once

#include "Classes/Common/Popup.h"

#include <array>

class Dragon;

// Greets a new player, who gets a first dragon egg and some things to begin with.
class WelcomePopup : public Popup {
public:
    static constexpr std::array firstDragons{3, 5, 11, 15};

    static WelcomePopup* create() { return make<WelcomePopup>(); }
    bool init();

private:
    void onClickOk();
    bool giveGifts(const Dragon& dragon);
    void begin();

    Ref<Label> message;
    bool given = false;
};
