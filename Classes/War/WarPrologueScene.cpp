// What a player sees before the first look at the war's map.
#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/Painting.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/files/files.h"
#include "engine/java/device.h"

// Some editions come with the first two sets only.
static std::string words() {
    const Market& market = Market::current();
    device::Language language = device::language();
    const char* set = market.name == "POLAND" || language == device::Polish ? "pol"
                    : market.isSmall || language == device::Chinese || language == device::TraditionalChinese
                        ? "ch"
                    : language == device::Korean   ? "kr"
                    : language == device::Japanese ? "jp"
                                                   : "en";
    std::string file = format("plologue_war_%s.png", set);
    return files::exists(file) ? file : "plologue_war_kr.png";
}

static Scene* createScene() {
    Dragon::changeVisible();
    SoundManager::getInstance()->playBackgroundMusic("BGM_War.mp3", true);
    constexpr const char* page = "plologue_war.jpg";
    float wide = Sprite::file(page)->width();
    constexpr Point large{1.2f, 1.2f};
    Painting* painting = Painting::create({.page = page,
                                           .at = {0, 480},
                                           .scale = 1.2f,
                                           .shots = {{2, 0.5, {-wide / 2, 480}, large},
                                                     {2, 0.5, {0, 1530}, large},
                                                     {0, 4, {0, 825}, large},
                                                     {0, 2, {0, 915}, large},
                                                     {1, 1, {-wide / 2, 915}, large},
                                                     {0, 2, {-wide / 2, 960}, large},
                                                     {0, 3, {-wide / 2, 915}, large},
                                                     {0, 1.6, {0, 1380}, large},
                                                     {2, 1, {136 - wide / 2.4f, 1155}},
                                                     {2, 0.5, {0, 1830}, {0.7f, 1.2f}}},
                                           .lasts = 27,
                                           .then = [] { Screens::open("WarWorldmap", fade(1)); }});
    Node* page_ = painting->getPage();
    page_->add(Sprite::file(words()), {.at = page_->getContentSize().middle()});
    return Scene::of(painting);
}

static const Screen screen{"WarPrologueScene", createScene};
