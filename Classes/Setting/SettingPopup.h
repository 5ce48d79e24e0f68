#pragma once

#include "Classes/Common/Hub/Place.h"
#include "Classes/Common/Popup.h"

// The player's options: four switches, and buttons that save the game and log out. It opens on a hub, whose
// music comes back with the sound.
class SettingPopup : public Popup {
public:
    static SettingPopup* create(PlaceAtSeeStatus place) { return make<SettingPopup>(place); }
    bool init(PlaceAtSeeStatus place);

private:
    void onClickSoundBtn(MenuItem* button);
    void onClickVibrateBtn(MenuItem* button);
    void onClickPushBtn(MenuItem* button);
    void onClickScreenBtn(MenuItem* button);
    void onClickSaveBtn();
    void onClickLogoutBtn();

    PlaceAtSeeStatus place = PlaceAtSeeStatus::Worldmap;
};
