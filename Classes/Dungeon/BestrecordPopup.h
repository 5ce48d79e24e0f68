#pragma once

#include "Classes/Common/Popup.h"

// The run below the castle is over: how deep it went, and what that is worth.
class BestrecordPopup : public Popup {
public:
    static BestrecordPopup* create(bool isRecord, int level, int points) {
        return make<BestrecordPopup>(isRecord, level, points);
    }
    bool init(bool isRecord, int level, int points);
};
