#include "Classes/Intro/PrologueScene.h"

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "engine/base/text.h"
#include "engine/java/device.h"

static const Screen screen{"PrologueScene", PrologueScene::createScene};

// How the page moves below the view: its upper left corner rests, and then goes to the next place.
struct Step {
    double rest, seconds;
    Point to;
};
static constexpr Step steps[] = {
    {2, 0.5, {-565, 615}},  {3, 0.5, {8.5f, 1150}}, {0, 4, {8.5f, 915}},
    {0, 2, {8.5f, 1150}},   {1, 1, {-580, 1383}},   {0, 5, {-580, 1150}},
    {0, 1.6, {-580, 1250}}, {1, 0.5, {8.5f, 1750}}, {2, 0.5, {-540, 1890}},
};
static constexpr double lastsSeconds = 27;

bool PrologueScene::init() {
    if (!Layer::init()) return false;
    SoundManager::getInstance()->stopBackgroundMusic();
    EventManager::closeEventBanner();

    auto page = add(Sprite::file("prologue.jpg"), {.at = {-50, height() + 17}, .anchor = {0, 1}});
    std::vector<ActionPtr> moves;
    for (const Step& step : steps) moves.push_back(sequence(wait(step.rest), moveTo(step.seconds, step.to)));
    page->run(sequenceOf(std::move(moves)));
    setTextPositions(page);
    auto button = MenuItemCustom::create("intro/skip", [this] { skip(); });
    button->setAnchor({1, 1});
    button->setPosition({width() - 15, height() - 15});
    add(Menu::of(button));
    once(lastsSeconds, [this] { skip(); });
    return true;
}

void PrologueScene::skip() {
    if (std::exchange(skipped, true)) return;
    Screens::open("Worldmap", fade(1));
}

// The texts are pictures: which set depends on the store edition, else on the device.
static const char* textSet() {
    GameManager* game = GameManager::getInstance();
    device::Language language = device::language();
    if (game->market == "INDONESIA") return "ind";
    if (game->market == "POLAND" || language == device::Polish) return "pol";
    if (game->isSmallEdition()) return "tw";
    switch (language) {
    case device::Chinese: return "ch";
    case device::English: return "en";
    case device::Japanese: return "jp";
    default: return "kr";
    }
}

void PrologueScene::setTextPositions(Node* page) {
    static constexpr Point places[] = {{95, 1830}, {835, 1700}, {55, 1100}, {650, 950}};
    int number = 0;
    for (Point at : places)
        page->add(Sprite::file(format("prologue_text_%s%d.png", textSet(), ++number)),
                  {.at = at, .anchor = {0, 0}});
}
