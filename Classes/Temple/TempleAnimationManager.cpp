#include "Classes/Temple/TempleAnimationManager.h"

#include "engine/draw/sprite.h"

bool TempleAnimationManager::init(AnimationType type, Node* picture) {
    if (!setUp(PopupType::None)) return false;
    setIsBlockBg(false);
    if (type == AnimationType::Combine) showCombining(picture);
    else if (type == AnimationType::Enchant)
        showEnchanting(picture, {.at = getContentSize().middle() + Point{0, 18}});
    else if (type == AnimationType::Upgrade)
        showEnchanting(picture, {.at = getContentSize().middle() + Point{0, 65}, .anchor = {0.5f, 0}});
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

void TempleAnimationManager::showEnchanting(Node* picture, const Place& place) {
    Point middle = getContentSize().middle();
    auto appear = [] { return sequence(::hide(), wait(0.4), ::show()); };
    addFlash(black)->run(sequence(fadeTo(0.4, 170), wait(2), fadeTo(0.5, 0)));
    add(Sprite::frame("darov/effect_enchant"), {.at = middle - Point{0, 25}})->run(appear());
    add(Sprite::frame("darov/enchant_e1"), {.at = middle + Point{0, 50}})->run(appear());
    add(picture, place)->run(appear());
    static constexpr const char* sparks[] = {"darov/enchant_e2", "darov/enchant_e3", "darov/enchant_e4",
                                             "darov/enchant_e5"};
    double after = 0.5, between = 0.6;
    Point at = middle;
    for (const char* spark : sparks) {
        at.y += 10;
        add(Sprite::frame(spark), {.at = at})
            ->run(sequence(::hide(), wait(after), ::show(), wait(0.2), ::hide(), wait(between), ::show(),
                           wait(0.2), ::hide()));
        after += 0.2, between = 0.8;
    }
    once(2.3, [this] { hide(); });
}
