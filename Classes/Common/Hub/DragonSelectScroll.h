#pragma once

#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "engine/ui/tableview.h"

// Dragons in a column, one of them framed. Of the player's own it is the main dragon, and a tap makes another
// one that, unless it is busy: who needs to know follows the player's data. Somebody else's are looked at.
class DragonSelectScroll : public TableView {
public:
    using Dragons = std::vector<Ref<Dragon>>;
    using Chosen = std::function<void(Dragon* dragon)>;

    static DragonSelectScroll* create(Size view, float rowHeight = 100) {
        return make<DragonSelectScroll>(view, rowHeight);
    }
    static DragonSelectScroll* create(Size view, float rowHeight, Dragons others, Chosen chosen) {
        return make<DragonSelectScroll>(view, rowHeight, std::move(others), std::move(chosen));
    }
    bool init(Size view, float rowHeight);
    bool init(Size view, float rowHeight, Dragons others, Chosen chosen);

private:
    void updateDragonState();
    void showDragons();
    void addCell(Node* cell, int index) const;
    void choose(int index);
    bool isBreeding(const Dragon& dragon) const;

    Dragons dragons;
    Ref<Dragon> framed;
    Chosen chosen;
    Ref<Breed> breed;
    int underCastle = -1;  // the tag of the dragon on its run
};
