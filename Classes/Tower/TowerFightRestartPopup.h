#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Manager/NetworkManager.h"

// All three dragons have fallen: for diamonds they get up again. What is paid for is the fight that follows,
// so the offer stays open until the server has told of it.
class TowerFightRestartPopup : public Popup {
public:
    using OnFight = std::function<void(const Reply& fight)>;
    static TowerFightRestartPopup* create(Params request, OnFight restart, std::function<void()> end) {
        return make<TowerFightRestartPopup>(std::move(request), std::move(restart), std::move(end));
    }
    bool init(Params request, OnFight restart, std::function<void()> end);

private:
    void onClickOk();

    Params request;  // for the fight
    OnFight restart;
};
