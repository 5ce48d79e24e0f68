#include "Classes/Common/Story/Painting.h"

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Story/Moments.h"

#include <utility>

bool Painting::init(Script toShow) {
    if (!Layer::init()) return false;
    script = std::move(toShow);
    open(script.page, script.at, script.scale);
    auto end = MenuItemCustom::create(script.skip, [this] { skip(); });
    end->setAnchor({1, 1});
    end->setPosition({width() - 15, height() - 15});
    button = add(Menu::of(end), {.z = 1});
    once(script.lasts, [this] { skip(); });
    show(0);
    return true;
}

void Painting::skip() {
    if (!button) return;
    std::exchange(button, {})->remove();
    stopActions();
    cancelTimers();
    page->stopActions();
    if (script.then) script.then();
}

void Painting::open(const char* picture, Point at, float scale) {
    page = add(Picture(picture).create(), {.at = at, .anchor = {0, 1}, .scale = scale});
    page->setCascadeOpacity(true);
}

void Painting::show(size_t number) {
    if (number == script.shots.size()) return;
    const Shot& shot = script.shots[number];
    run(sequence(wait(shot.rest), call([=, this] {
                     const Shot& next = script.shots[number];
                     if (!next.page) {
                         page->run(moveTo(next.seconds, next.to));
                         page->run(scaleTo(next.seconds, next.scale.x, next.scale.y));
                         return;
                     }
                     page->run(sequence(wait(next.seconds), removeSelf()));
                     open(next.page, next.to, next.scale.x);
                     page->setOpacity(0);
                     page->run(fadeIn(next.seconds));
                 }),
                 wait(shot.seconds), call([=, this] {
                     addCaptions(script.shots[number].captions);
                     show(number + 1);
                 })));
}

void Painting::addCaptions(const std::vector<std::string>& names) {
    double later = 0;
    for (const std::string& name : names) {
        Node* caption = script.caption ? page->add(script.caption(name), {.opacity = 0}) : nullptr;
        if (!caption) return;
        caption->setCascadeOpacity(true);
        caption->run(sequence(wait(later), moveBy(1.5, {0, 15})));
        caption->run(
            sequence(wait(later), fadeIn(1.3), wait(script.captionStays), fadeOut(1.5), removeSelf()));
        later += 1;
    }
}
