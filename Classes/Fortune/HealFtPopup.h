#pragma once

#include "Classes/Common/GridTable.h"
#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/Dragon.h"

// All dragons of the player. Those that fights have hurt can be put to bed for gold.
class HealFtPopup : public Popup2 {
public:
    static HealFtPopup* create() { return make<HealFtPopup>(); }
    bool init();

private:
    Node* bedOf(const Dragon& dragon);
    void onClickCureBtn(int dragonTag);

    std::vector<Ref<Dragon>> dragons;
    GridTable* list = nullptr;
};
