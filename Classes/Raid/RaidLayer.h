#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Manager/Reply.h"
#include "engine/scene/node.h"

// The corner of the village with the giants that the player fights: a button, and what it folds out along the
// upper edge.
class RaidLayer : public Layer {
public:
    static RaidLayer* create() { return make<RaidLayer>(); }
    bool init();

private:
    void onclickRaidBtn();
    void showList(double seconds);
    void hideList(double seconds);
    void onclickMonsterBtn(int raid);
    void onCompleteLoadData(const Reply& reply);

    Ref<MenuItem> raidButton;
    Ref<Node> list;  // while it is open
};
