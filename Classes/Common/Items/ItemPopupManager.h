#pragma once

#include "Classes/Model/Item/Item.h"
#include "engine/scene/node.h"

// What an item lies in that is to be placed in a field: it closes, and asks where.
class ItemPlacer {
public:
    virtual void place(Item* item) = 0;

protected:
    ~ItemPlacer() = default;
};

// Uses an item of the player's, whatever screen it comes from, and shows what comes of it. What the items do
// to dragons is the matter of ItemUse.
class ItemPopupManager {
public:
    // `over` is what the item lies in. Once it was used, `then` runs there; not when the player was refused
    // or has changed their mind. The place goes into the movement log. An accessory goes by its tag.
    static void useItem(Item* item, Node* over, std::function<void()> then, const std::string& place,
                        int accessoryTag = 0);

    // Buys what is missing, and hatches.
    static void hatchDragon(Item* egg, std::function<void()> then);
};
