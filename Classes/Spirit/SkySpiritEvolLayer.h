#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Spirit/EnhanceMaterialSelect.h"
#include "Classes/Spirit/SkyPalaceMenuLayer.h"
#include "Classes/Spirit/SpiritBench.h"

#include <array>

// Two fully grown spirits of one kind become a greater one.
class SkySpiritEvolLayer : public SkyPalaceMenuLayer {
public:
    static SkySpiritEvolLayer* create() { return make<SkySpiritEvolLayer>(); }
    bool init();

private:
    void show();
    bool isReady() const { return slots[0] && slots[1]; }
    bool isChosen(const Spirit& spirit) const;
    const char* badgeOf(const Spirit& spirit) const;
    void choose(const Spirit& spirit);
    void addTarget(const Spirit& spirit);
    void removeTarget(int keyNo);
    void pressEvolBtn();
    void evolutionComplete(const Spirit& first, const Spirit& second, const Spirit& result);

    std::array<std::optional<Spirit>, 2> slots;
    SpiritBench* bench = nullptr;
    EnhanceMaterialSelect* choice = nullptr;
};
