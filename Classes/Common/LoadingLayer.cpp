#include "Classes/Common/LoadingLayer.h"

#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

bool LoadingLayer::init() {
    if (!Layer::init()) return false;
    setTouchEnabled(true);
    setTouchPriority(-99999);
    Sprite* icon = add(Sprite::frame("common/icon_loading"), {.at = getContentSize().middle()});
    if (icon) icon->run(forever(rotateBy(2, 400)));
    return true;
}

LoadingLayer* LoadingLayer::show() {
    Scene* scene = Director::get().running();
    return scene ? scene->add(create(), {.z = z, .tag = tag}) : nullptr;
}
