#pragma once

#include "Classes/Common/Popup.h"

// Night falls while the map changes from one realm to the other.
class WarSideSwitchPopup : public Popup {
public:
    static WarSideSwitchPopup* create(const std::string& picture, std::function<void()> change) {
        return make<WarSideSwitchPopup>(picture, std::move(change));
    }
    bool init(const std::string& picture, std::function<void()> change);
};
