#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Item.h"
#include "engine/ui/tableview.h"

class Dragon;

// The main dragon's strengths and what it wears. Beside it the items that are used often, and the other
// dragons of the player. Slides in from the left; a tap on the free side of the screen closes it.
class StatPopup : public Popup {
public:
    // In the castle in the sky dragons fight with their spirits.
    static StatPopup* create(bool withSpirit) { return make<StatPopup>(withSpirit); }
    bool init(bool withSpirit);

    void show(Node* parent, bool animated = true) override;
    bool onTouchBegan(const Touch& touch) override;

private:
    void updateTotalState();
    void addFigure(const Dragon& dragon);
    void addSpirit(int dragonTag);
    void addValues(Dragon& dragon);
    void addGems(const Dragon& dragon);
    void addAccessory(const Dragon& dragon);
    void addQuickItem(Node* cell, int index);

    bool withSpirit = false;
    Sprite* panel = nullptr;
    TableView* quickMenu = nullptr;
    Node* hint = nullptr;  // what the quick menu is for, while it is empty
    Item::List quickItems;
};
