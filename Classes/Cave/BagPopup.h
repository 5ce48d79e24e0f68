#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Item/Item.h"

// What the player has in the bag, by kind. A tap on a thing opens its window, where it is used. What
// hatches or transforms is shown at once: the bag gives way to the cave.
class BagPopup : public GridWindow {
public:
    static BagPopup* create() { return make<BagPopup>(); }
    bool init();

private:
    enum Kind { Food, Gem, Accessory, Egg, Etc, Code };
    void changeBag(Kind to);
    void refresh();
    void requestCodes();
    int countThings() const override { return static_cast<int>(items.size()); }
    Node* thing(int index) override;
    void openItem(MenuItem* button, int index);
    void showInCave(bool hatches);

    Kind kind = Food;
    Item::List items;
};
