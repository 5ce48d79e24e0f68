#include "Classes/Common/Fight/FightEffects.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "engine/draw/label.h"

Sprite* glimpse(Node* on, int z, Sprite* picture, float scale, const Glimpse& time) {
    on->add(picture, {.at = on->getContentSize().middle(), .z = z, .scale = scale, .opacity = 0});
    picture->run(
        sequence(wait(time.wait), fadeIn(time.in), wait(time.stay), fadeOut(time.out), removeSelf()));
    return picture;
}

void showSkill(Node* on, int z, const Dragon& dragon, double pace) {
    const char* name = dragon.getCapsule() == 2 ? "/adv_action2" : "/adv_action1";
    Glimpse time = Glimpse{0, 0.3, 0.7, 1} * pace;
    Sprite* skill = glimpse(on, z, Sprite::frame(getEffectUrl(dragon) + name), 6, time);
    double pulse = 0.1 * pace;
    skill->run(
        sequence(scaleTo(time.in, 2), repeat(6, sequence(scaleTo(pulse, 2.05f), scaleTo(pulse, 1.95f)))));
}

void rise(Node* on, const std::string& words, Color color, const Place& place, double delay, ActionPtr end) {
    PictureLabel* number = on->add(PictureLabel::create(words, "fonts/impact.fnt"), place);
    number->setColor(color);
    number->setVisible(false);
    number->run(sequence(wait(delay), show(), std::move(end), removeSelf()));
    number->run(sequence(wait(delay), moveBy(1.3, {0, 45})));
}

void leap(Node* on, const std::string& words, Color color, Place place, double delay, double speed) {
    place.opacity = 0;
    PictureLabel* number = on->add(PictureLabel::create(words, "fonts/impact.fnt"), place);
    number->setColor(color);
    number->run(sequence(wait(delay / speed), fadeIn(0.2 / speed), wait((0.7 - delay) / speed),
                         fadeOut(0.1 / speed), removeSelf()));
    number->run(sequence(wait(0.8 / speed), moveBy(0.2 / speed, {0, 45})));
}

void countUp(Node* label, int sum, std::function<void(int)> show, int shown) {
    show(shown);
    if (shown == sum) {
        label->run(blink(1, 2));
        return;
    }
    int place = 1;
    while (sum / place % 10 == shown / place % 10) place *= 10;
    label->once(0.08, [=] { countUp(label, sum, show, shown + place); });
}
