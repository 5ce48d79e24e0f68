#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Dragon/Dragon.h"

// The dragons that may fight in the war. Here the player chooses the one that goes, and has hurt ones cured.
class WarDragonPopup : public GridWindow {
public:
    static WarDragonPopup* create() { return make<WarDragonPopup>(); }
    bool init();

private:
    void getDragons();
    int countThings() const override { return static_cast<int>(dragons.size()); }
    Node* thing(int index) override;
    void addState(Node* card, const Dragon& dragon);
    void addAccessory(Menu* menu, const Dragon& dragon, Point corner);
    void addBottom(Node* card, Menu* menu, Ref<Dragon> dragon);

    std::vector<Ref<Dragon>> dragons;
};
