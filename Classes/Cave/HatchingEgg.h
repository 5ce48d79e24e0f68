#pragma once

#include "engine/scene/node.h"

class Dragon;

// An egg that wobbles, cracks and bursts, while its dragon waits behind it: for the moment in which the cave
// is white.
class HatchingEgg : public Node {
public:
    static constexpr double untilOpen = 0.7, seconds = 1.4;

    static HatchingEgg* create(const Dragon& dragon) { return make<HatchingEgg>(dragon); }
    bool init(const Dragon& dragon);

private:
    void showShell(const std::string& name);
    void burst();

    std::string pictures;
    Ref<Node> egg;
};
