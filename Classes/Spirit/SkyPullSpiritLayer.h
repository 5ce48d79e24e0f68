#pragma once

#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Spirit/SkyPalaceMenuLayer.h"

struct Summoning;

// Here spirits are called. Each visit brings one, which is then revealed.
class SkyPullSpiritLayer : public SkyPalaceMenuLayer {
public:
    static SkyPullSpiritLayer* create() { return make<SkyPullSpiritLayer>(); }
    bool init();

private:
    void addCard(const Summoning& summoning, float side);
    void pressPullBtn(const Summoning& summoning, MenuItem* card);
    void parseNewSpiritList(const Exchange::End& end, MenuItem* card);
    void setEffectAct(const Spirit& spirit, MenuItem* card);
    void spin(MenuItem* card);
    void finish();

    Menu* cards = nullptr;
    Node* counters = nullptr;
    Ref<Node> focus;
};
