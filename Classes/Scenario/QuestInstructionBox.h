#pragma once

#include "Classes/Common/Buttons.h"
#include "engine/draw/clip.h"

#include <string>
#include <vector>

// What the stories wait for the player to do: a button in the hubs' upper left corner, from behind which a
// strip with up to three short texts rolls out and back in. Every hub and every start finds it as the player
// left it.
class QuestInstructionBox : public Layer {
public:
    static QuestInstructionBox* create() { return make<QuestInstructionBox>(); }
    bool init();

    void changeLabel(const std::vector<std::string>& texts);  // but not while the player reads them
    void pressRoll();

private:
    void roll();
    bool isRolling() const { return strip->isRunningActions(); }

    Ref<ClipNode> window;  // through which the strip is seen
    Ref<NineSlice> strip;
    bool isOpen = false;
};
