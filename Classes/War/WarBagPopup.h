#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Item/Item.h"

// What the player can use in the war. What is to be placed in a field closes the bag, and the map asks where:
// WarManager::pendingWarItemNo tells what it is.
class WarBagPopup : public GridWindow {
public:
    static WarBagPopup* create() { return make<WarBagPopup>(); }
    bool init();

private:
    void changeBag();
    int countThings() const override { return static_cast<int>(items.size()); }
    Node* thing(int index) override;
    void itemUsePopup(Item* item);

    Item::List items;
};
