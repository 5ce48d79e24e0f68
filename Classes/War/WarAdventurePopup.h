#pragma once

#include "Classes/Common/Hub/FieldPopup.h"

// Asks before a field of the war is explored, or, in the player's own realm, before the player hides there to
// wait for an opponent.
class WarAdventurePopup : public FieldPopup {
public:
    static WarAdventurePopup* create(int field, bool isAtHome) {
        return make<WarAdventurePopup>(field, isAtHome);
    }
    bool init(int field, bool isAtHome);

private:
    static void go(MenuItem* button, int field, bool isAtHome);
};
