#include "Classes/Breed/BreedLayer.h"

#include "Classes/Breed/BreedSuccessPopup.h"
#include "Classes/Breed/Breeding.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/Util.h"
#include "Classes/Session/Request.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"

static const Piece piece{"BreedLayer", [](Layer*) { return BreedLayer::create(); }};

bool BreedLayer::init() {
    if (!Layer::init()) return false;
    hearts = add(Node::create(), {.at = {width() - 100, 246}});
    Sprite* flying = hearts->add(Sprite::frame("breed/ani_breeding1"));
    flying->run(forever(animate("breed/ani_breeding%d", 1, 3, 0.2)));
    countdown = Label::create("", {.size = 18, .bold = true, .color = black});
    Sprite* box = hearts->add(Sprite::frame("breed/box_timer"), {.at = {0, 84}});
    box->add(countdown, {.at = box->getContentSize().middle() + Point{10, 0}});
    follow(this, [this] { heartAnimation(); });
    every(1, [this] { BreedTime(); });
    events::listen(this, "dragon_nest_tapped", [this] { onClickDragonNest(); });
    return true;
}

void BreedLayer::heartAnimation() {
    breed = getDragonBreed();
    hearts->setVisible(breed);
    BreedTime();
}

void BreedLayer::BreedTime() {
    if (!breed) return;
    int64_t left = breeding::left(*breed);
    countdown->setText(left < 0 ? "SUCCESS" : Util::hoursLeft(left));
}

void BreedLayer::onClickDragonNest() {
    if (!breed || breeding::left(*breed) >= 0) {
        Screens::openWindow("BreedPopup");
        return;
    }
    request(this, breeding::checkPath, breeding::checkParams(*breed),
            [this](const Reply& reply) { ResponseTimeCheck(reply.integer("result"), reply.big("time")); });
}

// The server has the right time; the device's clock may be two minutes off.
void BreedLayer::ResponseTimeCheck(int64_t result, int64_t time) {
    bool isThere = result == 1 || (result == -1 && Clock::seconds() - time < breeding::tolerance);
    if (isThere) BreedSuccessPopup::finish();
    else notice("breedTimeError");
}
