#pragma once

#include "engine/draw/sprite.h"

// Where and on whom the effect of an arena skill plays.
class EffectObject : public Object {
public:
    static EffectObject* create() { return make<EffectObject>(); }
    bool init() { return true; }

    char kind = 0;
    Ref<Sprite> target;
    float x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    std::array<float, 6> distances{};
};
