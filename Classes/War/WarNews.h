#pragma once

#include "Classes/Common/Popup.h"

// Whom the player's bombs and traps have stopped, and which of them the enemy has cleared away. Shown once.
class WarKilledUsersPopup : public Popup {
public:
    static WarKilledUsersPopup* create() { return make<WarKilledUsersPopup>(); }
    bool init();
};

// What a dummy has cleared away.
struct WarDummyResult {
    int bombs, traps;

    int points() const { return (bombs + traps) * 5; }
};
class WarDummyResultPopup : public Popup {
public:
    static WarDummyResultPopup* create(WarDummyResult result) { return make<WarDummyResultPopup>(result); }
    bool init(WarDummyResult result);
};
