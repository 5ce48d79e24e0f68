#pragma once

#include "Classes/Common/Popup.h"

class Dragon;

// Shows whose egg lay in the nest.
class BreedSuccessPopup : public Popup {
public:
    // Ends the breeding that is running, for a price in diamonds or none, and shows the egg. False: there is
    // no egg, nothing was paid, and the player was told.
    static bool finish(int price = 0);

    static BreedSuccessPopup* create(const Dragon* child) { return make<BreedSuccessPopup>(child); }
    bool init(const Dragon* child);
};
