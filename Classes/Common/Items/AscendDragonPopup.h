#pragma once

#include "Classes/Common/Popup.h"

// Asks whether the main dragon shall go up to the sky. When it has, a second window of this class shows what
// it has left behind.
//     AscendDragonPopup* window = AscendDragonPopup::create();
//     window->initWithDragon(this, [this] { refresh(); });
//     window->show(this);
class AscendDragonPopup : public Popup {
public:
    static AscendDragonPopup* create() { return make<AscendDragonPopup>(); }
    bool init();

    void initWithDragon(Node* over, std::function<void()> then);
    bool initReward(Node* over, std::function<void()> then);  // false: no dragon has gone
};
