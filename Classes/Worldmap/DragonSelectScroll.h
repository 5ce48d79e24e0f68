#pragma once

#include "Classes/Model/Dragon.h"
#include "engine/ui/tableview.h"

// The player's dragons in a column, the main one framed. A tap makes another one the main dragon, unless it
// is busy: who needs to know follows the player's data.
class DragonSelectScroll : public TableView {
public:
    static DragonSelectScroll* create(Size view) { return make<DragonSelectScroll>(view); }
    bool init(Size view);

private:
    void updateDragonState();
    void addCell(Node* cell, int index) const;
    void choose(int index);
    bool isBreeding(const Dragon& dragon) const;

    std::vector<Ref<Dragon>> dragons;
    Ref<Breed> breed;
    int underCastle = 0;  // the tag of the dragon on its run
};
