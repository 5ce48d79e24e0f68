#pragma once

#include "Classes/Model/Dragon/LevelChange.h"
#include "Classes/Model/Item/Item.h"

class Dragon;

// What comes of using an item of the player's. What needs no window has happened once this is known; what
// does is told by `next`, for the windows to go on with.
//     ItemUse use = ItemUse::begin(item);
struct ItemUse {
    enum class Next {
        Nothing,  // the item has no use, or lacks the dragon for it
        Refused,  // nothing has changed; the message says why
        Done,     // where there is no message, the change is plain to see
        // What goes on in a window or on a screen:
        ChangeLevel,
        SwapDrink,  // asks first: another one still works
        SwapAccessory,
        Ascend,
        Rename,
        ChangeCapsule,
        EnterPortal,
        OpenBox,
        CallRaid,
        GoShopping,
        PlaceInWar,
        Hatch,
    };

    Next next = Next::Nothing;
    std::string message = {};
    LevelType level = LevelType::SureGrowth;
    int honor = 0;                   // counts once the player has read the message
    void (*afterwards)() = nullptr;  // what follows in any case, once the next window is there

    static bool isFor(const Item& item);  // else it has no use of its own
    // Accessories go by their tag.
    static ItemUse begin(Item& item, int accessoryTag = 0);
    // The way under the castle: refused, or open and the message asks whether to go.
    static ItemUse openPortal(Item& item, Dragon& dragon);
};

// What a food adds; 100 fills up.
int mealOf(int food);

// Puts an accessory on the main dragon, also from another that wears it. What it wore before is free again.
[[nodiscard]] bool wearAccessory(int tag);
[[nodiscard]] bool takeOffAccessory(const Dragon& dragon);
std::string effectOf(const Item& accessory);  // "Dodge +3"
