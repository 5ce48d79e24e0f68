#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Widgets.h"
#include "engine/scene/layer.h"

// The palace and its rooms: a picture with the way out, which the back key takes too.
class PalaceScreen : public Layer {
public:
    void onBackKey() override;

protected:
    bool setUp(const char* picture, std::function<void()> leave);
    void setTitle(std::string_view key);  // on the plate at the upper edge
    // The story shows what to touch next. The way out stays free: who has no coins must be able to look for
    // some.
    FocusLayer* guideTo(Point middle, Size size);
    FocusLayer* guideTo(const Node* thing);

    Ref<MenuItem> exit;
};

// What one does in the palace of spirits: fills the screen over the palace until its exit is tapped.
class SkyPalaceMenuLayer : public PalaceScreen {
public:
    static constexpr int z = 1000;

protected:
    bool setUp(std::string_view titleKey, bool isPale = true);
};
