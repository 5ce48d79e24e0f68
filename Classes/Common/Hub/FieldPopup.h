#pragma once

#include "Classes/Common/Popup.h"

#include <string>

// Asks before a dragon goes into a field, and shows what can be found there.
class FieldPopup : public Popup {
protected:
    struct Finds {
        int count;
        std::function<Node*(int index)> picture;  // a button, or a picture only
    };
    bool setUp(std::string_view title, Finds finds, std::string_view question, MenuItem* go);
};
