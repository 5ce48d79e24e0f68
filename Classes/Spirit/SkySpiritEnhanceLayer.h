#pragma once

#include "Classes/Spirit/EnhanceMaterialSelect.h"
#include "Classes/Spirit/SkyPalaceMenuLayer.h"
#include "Classes/Spirit/SpiritBench.h"

// One spirit grows by up to four others, which are used up.
class SkySpiritEnhanceLayer : public SkyPalaceMenuLayer {
public:
    static SkySpiritEnhanceLayer* create() { return make<SkySpiritEnhanceLayer>(); }
    bool init();

private:
    void setTarget(std::optional<Spirit> spirit);
    void show();
    void showTarget();
    void showMaterials();
    void addEmptyBox(Point at);
    void guide();
    const char* badgeOf(const Spirit& spirit) const;
    void choose(const Spirit& spirit);
    void addMaterial(const Spirit& spirit);
    void removeMaterial(int keyNo);
    bool isMaterial(const Spirit& spirit) const;
    void pressEnhanceBtn();
    void setEnhance();
    void enhanceComplete(const Spirit& before, size_t used);
    void showGrown();
    void showResult(const Spirit& before);
    void enhanceActEnded();

    std::optional<Spirit> target;
    Spirit::List materials;
    SpiritBench* bench = nullptr;
    EnhanceMaterialSelect* choice = nullptr;
    Node* boxes = nullptr;
    Ref<Node> focus;
    Ref<Layer> stage;  // while one grows
    Node* grown = nullptr;
};
