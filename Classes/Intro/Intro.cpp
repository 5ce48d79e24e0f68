#include "Classes/Intro/Intro.h"

#include "Classes/Manager/SystemApp.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"

// Fades between faint and full for ever.
static void pulse(Node* node, double seconds, int faint) {
    if (node) node->run(forever(easeSineInOut(fadeTo(seconds, faint)), easeSineInOut(fadeTo(seconds, 255))));
}

bool Intro::init() {
    Layer::init();
    add(Sprite::file("main.jpg"), {.at = {0, 0}, .anchor = {0, 0}});

    // Stars twinkle on both sides of the castle.
    pulse(add(Sprite::frame("intro/h"), {.at = {200, 360}, .scale = 0.5}), 1.3, 20);
    pulse(add(Sprite::frame("intro/h"), {.at = {500, 380}, .scale = 0.4}), 2.1, 0);

    if (auto moth = add(Sprite::frame("intro/f"), {.at = {480, 190}, .scale = 0.6}))
        moth->run(forever(easeSineInOut(moveBy(1.9, {24, 16})), easeSineInOut(moveBy(1.9, {-24, -16}))));

    add(Sprite::frame("intro/title_txt"), {.at = {780, 10}, .anchor = {1, 0}});

    add(Label::create("v" + SystemApp::getVersionName(), {.size = 14, .outline = 2}),
        {.at = {785, 465}, .anchor = {1, 0.5}});
    return true;
}
