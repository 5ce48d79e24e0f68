#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Mine/MineFloor.h"

class ParchmentPaper;

// What the player has earned in the mine, on a scroll that spins in and unrolls. The player has it as soon as
// the window is there.
class MineRewardPopup : public Popup {
public:
    static MineRewardPopup* create(const std::vector<mine::Prize>& prizes) {
        return make<MineRewardPopup>(prizes);
    }
    bool init(const std::vector<mine::Prize>& prizes);

    bool onTouchBegan(const Touch& touch) override;
    void onBackKey() override;

private:
    Node* createContents(const std::vector<mine::Prize>& prizes);
    void paperOpen();

    Ref<ParchmentPaper> scroll;
    Ref<Node> contents;
    float stretch = 1;  // of the scroll, for a long list
    bool isSpinning = true;
};
