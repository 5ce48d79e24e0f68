#pragma once

#include "engine/scene/node.h"

// The small arrow that blinks in the corner of a text box while the game waits there for a tap.
class TapMark : public Node {
public:
    static TapMark* create(std::function<bool()> isWaiting) { return make<TapMark>(std::move(isWaiting)); }
    bool init(std::function<bool()> isWaiting);
};
