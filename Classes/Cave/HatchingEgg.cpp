#include "Classes/Cave/HatchingEgg.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"

static constexpr Size shell{180, 220};

bool HatchingEgg::init(const Dragon& dragon) {
    pictures = format("dragon/%d/hatch/", getSpriteNo(dragon));
    setCascadeOpacity(true);
    Sprite* rays =
        add(Sprite::frame(format("added/rays%d", static_cast<int>(dragon.getType()))), {.scale = 0.3f});
    rays->run(scaleTo(seconds, 2));
    rays->run(rotateBy(seconds, 50));
    egg = add(Node::create(), {.anchor = {0.5f, 0.05f}});
    egg->setContentSize(shell);
    egg->setPosition({0, -shell.height / 2});
    egg->setCascadeOpacity(true);
    egg->add(Sprite::file(format("egg/%d.png", getSpriteNo(dragon))), {.at = shell.middle()});

    auto wobble = [](double time, float degrees) {
        return sequence(rotateTo(time, degrees), rotateTo(time, -degrees));
    };
    egg->run(sequence(wobble(0.08, 5), call([this] { showShell("cracked"); }), wobble(0.08, 9),
                      rotateTo(0.05, 0), call([this] { showShell("open"); }), jumpBy(0.2, {}, 16, 2)));
    run(sequence(wait(untilOpen), call([this] { burst(); }), fadeOut(seconds - untilOpen)));
    return true;
}

// A set of pictures without broken shells keeps the whole egg.
void HatchingEgg::showShell(const std::string& name) {
    if (!sheets::find(pictures + name)) return;
    egg->removeChildren();
    egg->add(Sprite::frame(pictures + name), {.at = shell.middle()});
}

// The upper half flies off, and pieces to all sides.
void HatchingEgg::burst() {
    struct Flight {
        const char* part;
        Point way;
        float height, degrees;
    };
    constexpr Flight flights[] = {{"top", {30, 120}, 60, 40},
                                  {"piece1", {190, -40}, 130, 300},
                                  {"piece2", {150, -90}, 60, -260},
                                  {"piece3", {-200, -60}, 110, -320}};
    showShell("bottom");
    for (const Flight& flight : flights) {
        Sprite* part = egg->add(Sprite::frame(pictures + flight.part), {.at = shell.middle()});
        if (!part) continue;
        part->run(jumpBy(seconds - untilOpen, flight.way, flight.height, 1));
        part->run(rotateBy(seconds - untilOpen, flight.degrees));
    }
}
