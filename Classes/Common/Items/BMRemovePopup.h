#pragma once

#include "Classes/Common/Popup.h"

// Offers to wash a spell off a dragon with ghost water. Who opens it lifts the spell and takes the water.
class BMRemovePopup : public Popup {
public:
    // The spell is "R", "O", "Y", "G" or "B": its colour.
    static BMRemovePopup* create(Node* over, std::string_view spell, std::function<void()> then) {
        return make<BMRemovePopup>(over, spell, std::move(then));
    }
    bool init(Node* over, std::string_view spell, std::function<void()> then);
};
