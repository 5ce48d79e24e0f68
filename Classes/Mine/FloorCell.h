#pragma once

#include "Classes/Mine/MineFloor.h"
#include "engine/scene/node.h"

class Sprite;

// A floor in the mine's lobby: what goes on there.
class FloorCell : public Node {
public:
    static FloorCell* create(const mine::Floor& floor, Size size, bool isRallyPoint) {
        return make<FloorCell>(floor, size, isRallyPoint);
    }
    bool init(const mine::Floor& floor, Size size, bool isRallyPoint);

private:
    void showBuilding();
    void showRaid(const mine::Boss& boss);
    void showOre(const mine::Floor& floor);
    void addPickaxe(bool swings);

    Ref<Sprite> bar;
};
