#include "Classes/Common/TapMark.h"

#include "engine/draw/sprite.h"

bool TapMark::init(std::function<bool()> isWaiting) {
    Sprite* arrow = add(Sprite::frame("added/tap"));
    arrow->run(forever(fadeTo(0.4, 60), fadeTo(0.4, 255)));
    setVisible(isWaiting());
    eachFrame([this, isWaiting = std::move(isWaiting)](double) { setVisible(isWaiting()); });
    return true;
}
