#pragma once

#include "Classes/Common/GridTable.h"
#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Item/Item.h"

// What the player has in the bag, by kind. A tap on a thing opens its window, where it is used. What
// hatches or transforms is shown at once: the bag gives way to the cave.
class BagPopup : public ListWindow {
public:
    static BagPopup* create() { return make<BagPopup>(); }
    bool init();

private:
    enum Kind { Food, Gem, Accessory, Egg, Etc, Code };
    void changeBag(Kind to);
    void refresh();
    void requestCodes();
    Node* thing(int index);
    void openItem(MenuItem* button, int index);
    void showInCave(bool hatches);

    Kind kind = Food;
    Item::List items;
    GridTable* list = nullptr;
    Node* nothing = nullptr;
};
