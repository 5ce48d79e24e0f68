#include "Classes/Common/LoadingLayer.h"

#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

Sprite* loadingIcon() {
    Sprite* icon = Sprite::frame("common/icon_loading");
    icon->run(forever(rotateBy(2, 400)));
    return icon;
}

bool LoadingLayer::init() {
    if (!Layer::init()) return false;
    setTouchEnabled(true);
    setTouchPriority(-99999);
    add(loadingIcon(), {.at = getContentSize().middle()});
    return true;
}

LoadingLayer* LoadingLayer::show() {
    Scene* scene = Director::get().running();
    return scene ? scene->add(create(), {.z = z, .tag = tag}) : nullptr;
}
