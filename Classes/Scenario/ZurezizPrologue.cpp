// How the darkness came into the world: the pictures that the fortune teller shows.
#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/Painting.h"
#include "Classes/Manager/Market.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/java/device.h"

namespace {

constexpr float zoom = 1.5f;

// Its words are pictures, in two languages.
Node* caption(const std::string& number) {
    bool isTaiwanese = Market::current().isSmall;
    if (!isTaiwanese && device::language() != device::Korean) return nullptr;
    Sprite* words =
        Sprite::file(format("new_prologue_text%s%s.png", number.c_str(), isTaiwanese ? "_tw" : ""));
    words->setAnchor({0, 0});
    return words;
}

Painting::Script script() {
    return {
        .page = "new_prologue22.jpg",
        .at = {0, 542},
        .scale = zoom,
        .shots = {{0, 0, {0, 542}, {zoom, zoom}, {"1"}},
                  {4, 2, {-492, 615}, {1.5f, 1.5f}, {"2", "3"}},
                  {4, 2, {-33, 1075}, {1.625f, 1.625f}, {"4", "5"}},
                  {4, 2, {-808, 1205}, {1.75f, 1.75f}, {"6", "7", "8"}},
                  {4, 2, {0, 1338}, {1.5f, 1.5f}, {"9", "10"}},
                  {4, 2, {-552, 1470}, {1.5f, 1.5f}, {"11", "12", "13"}},
                  {4, 2, {-2, 2165}, {1.75f, 1.75f}, {"14", "15"}},
                  {4, 2, {-788, 2262}, {1.75f, 1.75f}, {"16", "17", "18"}}},
        .lasts = 46.5,
        .caption = caption,
        .skip = "adventure_Scenario/skip",
        .then = [] { Screens::open("FortuneScene", fade(2)); },
    };
}

const Screen screen{"ZurezizPrologue", [] { return Scene::of(Painting::create(script())); }};

}  // namespace
