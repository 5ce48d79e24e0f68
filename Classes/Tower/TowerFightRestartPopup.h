#pragma once

#include "Classes/Common/Popup.h"

// All three dragons have fallen: for diamonds they get up again.
class TowerFightRestartPopup : public Popup {
public:
    static TowerFightRestartPopup* create(std::function<void()> restart, std::function<void()> end) {
        return make<TowerFightRestartPopup>(std::move(restart), std::move(end));
    }
    bool init(std::function<void()> restart, std::function<void()> end);

    static void payBack();  // when the fight that was paid for never came

private:
    void onClickOk();

    std::function<void()> restart;
};
