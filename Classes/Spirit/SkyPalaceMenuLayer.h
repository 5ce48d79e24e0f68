#pragma once

#include "Classes/Common/Buttons.h"
#include "engine/scene/layer.h"

// What one does in the palace of spirits: fills the screen over the palace until its exit is tapped.
class SkyPalaceMenuLayer : public Layer {
public:
    static constexpr int z = 1000;

    void onBackKey() override;

protected:
    bool setUp(std::string_view titleKey, bool isPale = true);

    Ref<MenuItem> exit;
};

// The palace's plate with a screen's name, at the upper edge, and the way out beside it.
void addPalaceTitle(Layer* screen, std::string_view key);
MenuItem* addPalaceExit(Layer* screen, std::function<void()> leave);
