#include "Classes/Intro/PrologueScene.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SoundManager.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/java/device.h"

static const Screen screen{"PrologueScene", PrologueScene::createScene};

bool PrologueScene::init() {
    SoundManager::getInstance()->stopBackgroundMusic();
    EventManager::closeEventBanner();
    if (!Painting::init({.page = "prologue.jpg",
                         .at = {-50, 497},
                         .shots = {{2, 0.5, {-565, 615}},
                                   {3, 0.5, {8.5f, 1150}},
                                   {0, 4, {8.5f, 915}},
                                   {0, 2, {8.5f, 1150}},
                                   {1, 1, {-580, 1383}},
                                   {0, 5, {-580, 1150}},
                                   {0, 1.6, {-580, 1250}},
                                   {1, 0.5, {8.5f, 1750}},
                                   {2, 0.5, {-540, 1890}}},
                         .lasts = 27,
                         .then = [] { Screens::open("Worldmap", fade(1)); }}))
        return false;
    setTextPositions();
    return true;
}

// The texts are pictures: which set depends on the store edition, else on the device.
static const char* textSet() {
    const Market& market = Market::current();
    device::Language language = device::language();
    if (market.name == "INDONESIA") return "ind";
    if (market.name == "POLAND" || language == device::Polish) return "pol";
    if (market.isSmall) return "tw";
    switch (language) {
    case device::Chinese: return "ch";
    case device::TraditionalChinese: return "tw";
    case device::Japanese: return "jp";
    case device::Korean: return "kr";
    default: return "en";  // as all other texts
    }
}

void PrologueScene::setTextPositions() {
    static constexpr Point places[] = {{95, 1830}, {835, 1700}, {55, 1100}, {650, 950}};
    int number = 0;
    for (Point at : places)
        getPage()->add(Sprite::file(format("prologue_text_%s%d.png", textSet(), ++number)),
                       {.at = at, .anchor = {0, 0}});
}
