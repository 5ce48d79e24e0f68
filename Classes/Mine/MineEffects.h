#pragma once

#include "engine/scene/layer.h"

#include <functional>

class Sprite;

// A dark band across the screen, with stripes that run along its edges and a picture that comes and goes: a
// giant is here. Its place is that of its middle.
class MineWarning : public Node {
public:
    static MineWarning* create(Size size) { return make<MineWarning>(size); }
    bool init(Size size);
};

// Every few seconds the ground shakes, and stones fall: in front of what else is in its parent, and behind
// it.
class StoneEffect : public Node {
public:
    static StoneEffect* create() { return make<StoneEffect>(); }
    bool init();

private:
    void fall();
    void createStone();
};

// A puff of dust where a child of this node is.
void dustEffect(Node* around, const Node& thing, float scale);
