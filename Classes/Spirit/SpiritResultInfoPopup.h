#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/Spirit.h"

// How a spirit has changed: by others that were used up for it, or by what it has learned in fights.
class SpiritResultInfoPopup : public Popup {
public:
    enum ResultType { Enhanced = 1, LevelUp = 3 };

    static SpiritResultInfoPopup* create(const Spirit& after, const Spirit& before, ResultType type) {
        return make<SpiritResultInfoPopup>(after, before, type);
    }
    bool init(const Spirit& after, const Spirit& before, ResultType type);

    // Where the middle of the window about an enhancement is: its spirit's card has room beside it.
    static constexpr float aside = 126;

private:
    void addEnhancement(const Spirit& after, const Spirit& before);
    void addPassives(Node* on, const Spirit& after, const Spirit& before);
};
