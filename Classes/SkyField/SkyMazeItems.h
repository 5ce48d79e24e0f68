#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"

// Sells what tends dragons in the sky maze.
class SkyMazeItemBuyPopup : public Popup {
public:
    static SkyMazeItemBuyPopup* create() { return make<SkyMazeItemBuyPopup>(); }
    bool init();

private:
    void addItems();
    void select(Item* item);
    void selectAgain(Item* item);
    void offer(Item* item);
    void buy(Item* item, int amount);

    Ref<Label> diamonds;
    Ref<Node> items, purchase;
    Ref<Item> selected;
};

// Tends one dragon between two waves.
class SkyMazeItemPopup : public Popup2 {
public:
    static SkyMazeItemPopup* create(Dragon* dragon, int best, std::function<void()> onHealed) {
        return make<SkyMazeItemPopup>(dragon, best, std::move(onHealed));
    }
    bool init(Dragon* dragon, int best, std::function<void()> onHealed);

private:
    void use(Item* item);

    Ref<Dragon> dragon;
    int best = 0;  // its hit points when it is well
    std::function<void()> onHealed;
    Item::List items;
    Ref<TableView> table;
};

namespace mazeItems {

constexpr int bandage = 423, feather = 424;

// What it leaves the dragon with; or why it doesn't help, as a text's key.
struct Effect {
    int hp;
    const char* refusal = nullptr;
};
Effect tend(int item, int hp, int best);

}  // namespace mazeItems
