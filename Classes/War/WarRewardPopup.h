#pragma once

#include "Classes/Common/Popup.h"

// Who has won a realm war takes one of three eggs. Only that leads on.
class WarRewardPopup : public Popup {
public:
    static WarRewardPopup* create() { return make<WarRewardPopup>(); }
    bool init();

private:
    void giveReward();
};

// Shows whose egg it is, and leaves the war.
class WarRewardReceivePopup : public Popup {
public:
    static WarRewardReceivePopup* create(int dragon, bool raisedHonor) {
        return make<WarRewardReceivePopup>(dragon, raisedHonor);
    }
    bool init(int dragon, bool raisedHonor);
};
