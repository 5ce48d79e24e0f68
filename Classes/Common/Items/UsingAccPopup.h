#pragma once

#include "Classes/Common/Popup.h"

// Puts an accessory on the main dragon, after telling who wears it, or takes it off.
class UsingAccPopup : public Popup {
public:
    static UsingAccPopup* create(int accessoryTag, Node* over, std::function<void()> then) {
        return make<UsingAccPopup>(accessoryTag, over, std::move(then));
    }
    bool init(int accessoryTag, Node* over, std::function<void()> then);  // null without a main dragon
};
