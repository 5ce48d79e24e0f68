#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Reward.h"

// Shows up to three things that the player has got, below a ribbon.
//     PrizePopup::create(Sprite::frame("language/txt_treasurebox"), rewards,
//     text("infoMessage"))->show(this);
class PrizePopup : public Popup {
public:
    static PrizePopup* create(Node* title, const std::vector<Reward>& prizes, const std::string& words = "") {
        return make<PrizePopup>(title, prizes, words);
    }
    bool init(Node* title, const std::vector<Reward>& prizes, const std::string& words);

    static Label* title(std::string_view text);  // where there is no picture of it
};
