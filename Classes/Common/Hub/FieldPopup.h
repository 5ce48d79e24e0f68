#pragma once

#include "Classes/Common/Popup.h"

#include <string>

// Asks before a dragon goes into a field, and shows what can be found there.
class FieldPopup : public Popup {
protected:
    struct Find {
        Sprite* picture;
        std::function<void()> explain = {};  // when it is tapped
    };
    struct Finds {
        int count;
        std::function<Find(int index)> at;
    };
    bool setUp(std::string_view title, Finds finds, std::string_view question, MenuItem* go);
};
