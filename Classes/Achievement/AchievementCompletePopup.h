#pragma once

#include "Classes/Common/Popup.h"

class MenuItemRounded;

// Tells that an honor has reached a new level. Its button closes it, or does what the caller gives it.
class AchievementCompletePopup : public Popup {
public:
    static AchievementCompletePopup* create(int honor) { return make<AchievementCompletePopup>(honor); }
    bool init(int honor);

    void setCallback(std::function<void()> to);  // closes the window itself

private:
    Ref<MenuItemRounded> okButton;
};
