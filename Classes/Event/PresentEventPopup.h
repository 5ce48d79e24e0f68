#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Event/GiftDraw.h"
#include "engine/draw/skeleton.h"

#include <array>

// The gauge that fights fill, and the way to the draw that it pays for.
class PresentEventPopup : public Popup {
public:
    static PresentEventPopup* create() { return make<PresentEventPopup>(); }
    bool init();
};

// Five eggs, one of which the player may open.
class PresentChoisePopup : public Popup {
public:
    static PresentChoisePopup* create() { return make<PresentChoisePopup>(); }
    bool init();

private:
    void onClickEgg(int egg);
    void reveal(const GiftDraw& draw);
    void showPrize(const Reward& prize);

    std::array<Skeleton*, 5> eggs{};
    Menu* menu = nullptr;
    Label* question = nullptr;
};
