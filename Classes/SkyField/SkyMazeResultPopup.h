#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Item.h"

// The end of a run through the sky maze: what it has brought, which the player has at once.
class SkyMazeResultPopup : public Popup {
public:
    static SkyMazeResultPopup* create(int wave, int damage) { return make<SkyMazeResultPopup>(wave, damage); }
    bool init(int wave, int damage);

private:
    struct Prize {
        Ref<Item> item;
        int amount;
    };
    static std::vector<Prize> draw(int wave);
    void showPrizes(const std::vector<Prize>& prizes);
    void save();
};
