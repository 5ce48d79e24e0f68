#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Item/Item.h"

class GridTable;

// What the player can use in the war. What is to be placed in a field closes the bag, and the map asks where:
// WarManager::pendingWarItemNo tells what it is.
class WarBagPopup : public ListWindow {
public:
    static WarBagPopup* create() { return make<WarBagPopup>(); }
    bool init();

private:
    void changeBag();
    Node* thing(int index);
    void itemUsePopup(Item* item);

    Item::List items;
    GridTable* list = nullptr;
    Node* nothing = nullptr;
};
