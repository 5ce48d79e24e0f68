#pragma once

#include "Classes/Common/Popup.h"

class MenuItemRounded;

// Tells that an honor has reached a new level. Its button closes it, or does what the caller gives it.
class AchievementCompletePopup : public Popup {
public:
    // After a match of the arena, its button leads to the lobby.
    static AchievementCompletePopup* create(int honor, bool returnToArena = false) {
        return make<AchievementCompletePopup>(honor, returnToArena);
    }
    bool init(int honor, bool returnToArena);

    void setCallback(std::function<void()> to);  // closes the window itself

private:
    Ref<MenuItemRounded> okButton;
};
