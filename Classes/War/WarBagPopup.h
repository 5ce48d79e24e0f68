#pragma once

#include "Classes/Common/Items/ItemPopupManager.h"
#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Item/Item.h"

// What the player can use in the war, on the map of the own realm or of the enemy's. What is to be placed in
// a field closes the bag, and the map asks where.
class WarBagPopup : public GridWindow, public ItemPlacer {
public:
    using Placing = std::function<void(Ref<Item>)>;
    static WarBagPopup* create(bool isAtHome, Placing placing) {
        return make<WarBagPopup>(isAtHome, std::move(placing));
    }
    bool init(bool isAtHome, Placing placing);
    void place(Item* item) override;

private:
    void changeBag();
    int countThings() const override { return static_cast<int>(items.size()); }
    Node* thing(int index) override;
    void itemUsePopup(Item* item);

    Item::List items;
    bool isAtHome = true;
    Placing placing;
};
