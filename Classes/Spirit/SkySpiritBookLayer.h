#pragma once

#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Spirit/SkyPalaceMenuLayer.h"

// All kinds of spirits, by element. Those that the player doesn't have now are only shadows.
class SkySpiritBookLayer : public SkyPalaceMenuLayer {
public:
    static SkySpiritBookLayer* create() { return make<SkySpiritBookLayer>(); }
    bool init();

private:
    void setInfo(int element);
    void choose(const Spirit& species, MenuItem* card);

    Sprite* book = nullptr;
    Node *cards = nullptr, *details = nullptr;
    Ref<Node> selection;
};
