#include "Classes/Temple/TempleAnimationManager.h"

#include "engine/draw/sprite.h"

bool TempleAnimationManager::init(AnimationType type, Node* picture) {
    if (!setUp(PopupType::None)) return false;
    setIsBlockBg(false);
    if (type == AnimationType::Combine) showCombining(picture);
    else
        addFlash(white)->run(sequence(fadeTo(0.5, 255), wait(0.4), fadeTo(0.4, 0), call([this] { hide(); })));
    return true;
}

ColorLayer* TempleAnimationManager::addFlash(Color color) {
    ColorLayer* layer = add(ColorLayer::create(color));
    layer->setOpacity(0);
    return layer;
}

void TempleAnimationManager::showCombining(Node* egg) {
    Point middle = getContentSize().middle();
    addFlash(black)->run(sequence(fadeTo(0.4, 170), wait(1.2), fadeTo(0.4, 0)));
    constexpr double seconds = 2.4;
    add(Sprite::frame("darov/effect_combine1"), {.at = middle + Point{0, 5}})->run(blink(seconds, 6));
    add(Sprite::frame("darov/effect_combine2"), {.at = middle + Point{-5, 20}})
        ->run(sequence(wait(0.2), blink(seconds, 6)));
    add(egg, {.at = middle + Point{0, 35}})
        ->run(sequence(wait(1.2), together(scaleTo(0.5, 2.5f), fadeOut(0.5)), call([this] { hide(); })));
    addFlash(white)->run(sequence(wait(1.2), fadeTo(0.4, 255), wait(0.3), fadeTo(0.4, 0)));
}
