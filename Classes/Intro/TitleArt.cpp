#include "Classes/Intro/TitleArt.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/SystemApp.h"
#include "engine/draw/label.h"
#include "engine/draw/skeleton.h"
#include "engine/draw/sprite.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"
#include "engine/scene/scene.h"

TitleArt::Season TitleArt::Season::now() {
    return {settings::get("xmasEvent", 0) != 0, settings::get("newYearEvent", false)};
}

namespace {

struct Look {
    const char* picture = "main.jpg";
    const char* music = "Sky_World_map-2.mp3";
    Place logo{.at = {780, 10}, .anchor = {1, 0}};
    Place rating{.at = {10, 470}, .anchor = {0, 1}};
    Place version{.at = {15, 15}, .anchor = {0, 0}};
    Place credit{.at = {785, 465}, .anchor = {1, 1}};
    TextStyle text{.size = 20, .outline = 2};
};

// What comes later wins where several of these are true.
Look lookOf(TitleArt::Season season, bool isTaiwan) {
    Look look;
    if (season.christmas) {
        look.picture = "main2.jpg";
        look.credit = {.at = {790, 15}, .anchor = {1, 0}};
        look.text = {.size = 20, .color = black, .outline = 2, .outlineColor = white};
    }
    if (season.newYear) {
        look.picture = "main3.jpg";
        look.credit = {.at = {785, 15}, .anchor = {1, 0}};
        look.version = {.at = {15, 465}, .anchor = {0, 1}};
    }
    if (isTaiwan) {
        look.picture = "dragon_lvsd_bg.jpg";
        look.music = "open_bg.mp3";
        look.credit = {.at = {790, 15}, .anchor = {1, 0}};
        look.logo = {.at = {780, 470}, .anchor = {1, 1}};
    }
    if (season.newYear) look.logo = {.at = {20, 10}, .anchor = {0, 0}};
    if (season.christmas) {
        look.logo = {.at = {70, 300}, .anchor = {0, 1}};
        look.music = "carol.mp3";
    }
    if (season.christmas || season.newYear) look.rating = {.at = {790, 470}, .anchor = {1, 1}};
    return look;
}

// Another picture for the title, which comes layer by layer, the front ones first. Nothing shows it yet.
Node* layeredPicture() {
    struct Part {
        const char* picture;
        int z;
        double after;
        Place place{.at = {400, 240}};
        bool isMirrored = false, sways = false;
    };
    static constexpr Part parts[] = {
        {"intro/b", 10, 0.5},
        {"intro/c", 9, 1},
        {"intro/d", 8, 1.5},
        {"intro/e", 7, 2},
        {"intro/f", 6, 2.5},
        {"intro/g", 4, 3},
        {"intro/g2", 5, 3, {.at = {0, 240}, .anchor = {0, 0.5f}}, false, true},
        {"intro/g2", 5, 3, {.at = {800, 240}, .anchor = {1, 0.5f}}, true, true},
        {"intro/h", 10, 3.3},
    };
    Node* all = Node::create();
    for (const Part& part : parts) {
        Sprite* picture = all->add(Sprite::frame(part.picture), part.place);
        picture->setZ(part.z);
        picture->setFlip(part.isMirrored, false);
        picture->setOpacity(0);
        picture->run(sequence(wait(part.after), fadeIn(0.5)));
        if (part.sways) picture->run(forever(moveBy(1.5, {0, 20}), moveBy(1.5, {0, -20})));
    }
    return all;
}
const Piece layered{"IntroAnimation", [](Layer*) { return layeredPicture(); }};

}  // namespace

bool TitleArt::init() {
    const Market& market = Market::current();
    bool isTaiwan = market.isSmall;
    bool isForeign = isTaiwan || market.name == "INDONESIA" || market.name == "POLAND";
    season = Season::now();
    Look look = lookOf(season, isTaiwan);

    SoundManager::getInstance()->playBackgroundMusic(look.music, true);
    addPicture(look.picture);
    if (isTaiwan) addPartnersDragon();
    if (market.name != "POLAND")
        add(Sprite::frame(isTaiwan                     ? "intro/wyrmh_logo_ch"
                          : market.name == "INDONESIA" ? "intro/wyrmh_logo_english"
                                                       : "intro/title_txt"),
            look.logo);

    if (device::language() == device::Korean && !isForeign)
        add(Sprite::frame("intro/grb_all"), look.rating)->run(sequence(hide(), wait(2), show()));

    add(Label::create("v" + SystemApp::getVersionName(), look.text), look.version);
    if (isTaiwan) look.text.size = 19;
    add(Label::create(isTaiwan ? "© Parvolen, with Jadeleaf Studio" : "© Parvolen", look.text), look.credit);
    return true;
}

// One that is wider than the screen wanders from side to side.
void TitleArt::addPicture(const char* file) {
    auto picture = add(Sprite::file(file), {.at = {0, 0}, .anchor = {0, 0}});
    float beyond = picture ? picture->width() - Director::designSize.width : 0;
    if (beyond > 0) picture->run(forever(moveBy(30, {-beyond, 0}), moveBy(30, {beyond, 0})));
}

// It lands on the screen with a flash.
void TitleArt::addPartnersDragon() {
    auto dragon = add(Skeleton::create("intro/bg.json", "intro/bg.atlas"), {.at = {400, 240}});
    if (!dragon) return;
    auto appear = [dragon] {
        SoundManager::getInstance()->playEffect("reverse.mp3");
        dragon->play(0, "action", false);
        dragon->queue(0, "wait", true);
    };
    auto flash = [this] {
        SoundManager::getInstance()->playEffect("hit.mp3");
        add(ColorLayer::create(white), {.at = {0, 0}})->run(sequence(fadeOut(1), removeSelf()));
    };
    dragon->setVisible(false);
    dragon->run(sequence(wait(0.5), show(), call(appear), wait(0.5), call(flash)));
}
