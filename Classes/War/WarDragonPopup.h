#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Dragon/Dragon.h"

class GridTable;

// The dragons that may fight in the war. Here the player chooses the one that goes, and has hurt ones cured.
class WarDragonPopup : public ListWindow {
public:
    static WarDragonPopup* create() { return make<WarDragonPopup>(); }
    bool init();

private:
    void getDragons();
    Node* card(Ref<Dragon> dragon);
    void addState(Node* card, const Dragon& dragon);
    void addAccessory(Menu* menu, const Dragon& dragon, Point corner);
    void addBottom(Node* card, Menu* menu, Ref<Dragon> dragon);

    std::vector<Ref<Dragon>> dragons;
    GridTable* list = nullptr;
    Node* nothing = nullptr;
};
