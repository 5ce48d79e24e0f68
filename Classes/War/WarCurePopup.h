#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/Dragon.h"

// Cures a dragon that the war has hurt, at once and for diamonds: fewer as its time comes.
class WarCurePopup : public Popup {
public:
    static WarCurePopup* create(Ref<Dragon> dragon) { return make<WarCurePopup>(std::move(dragon)); }
    bool init(Ref<Dragon> dragon);

private:
    void cure();

    Ref<Dragon> dragon;
};
