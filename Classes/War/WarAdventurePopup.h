#pragma once

#include "Classes/Common/Hub/FieldPopup.h"

// Asks before a field of the war is explored, or, in the player's own realm, before the player hides there to
// wait for an opponent.
class WarAdventurePopup : public FieldPopup {
public:
    static WarAdventurePopup* create(int field) { return make<WarAdventurePopup>(field); }
    bool init(int field);

private:
    void go(MenuItem* button, int field);
};
