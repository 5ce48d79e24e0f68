#pragma once

#include "Classes/Model/Dragon/Breed.h"
#include "engine/draw/label.h"
#include "engine/scene/layer.h"

// The dragons' nest on the world map. While two dragons are in it, hearts fly, and a clock tells when the egg
// will be there. A tap on the nest ("dragon_nest_tapped") then fetches it, and else opens the window for
// breeding.
class BreedLayer : public Layer {
public:
    static BreedLayer* create() { return make<BreedLayer>(); }
    bool init();

private:
    void heartAnimation();
    void BreedTime();
    void onClickDragonNest();
    void ResponseTimeCheck(int64_t result, int64_t time);

    Ref<Breed> breed;  // null while the nest is empty
    Node* hearts = nullptr;
    Label* countdown = nullptr;
};
