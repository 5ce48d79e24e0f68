#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Reward.h"

// One thing that a raid has brought; it comes out of a cloud.
class RaidBonusPopup : public Popup {
public:
    static RaidBonusPopup* create(const Reward& reward) { return make<RaidBonusPopup>(reward); }
    bool init(const Reward& reward);

private:
    void reveal(const Reward& reward);

    Ref<Sprite> box;
    Ref<MenuItem> okButton;
};
