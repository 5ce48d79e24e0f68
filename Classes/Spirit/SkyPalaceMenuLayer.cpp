#include "Classes/Spirit/SkyPalaceMenuLayer.h"

#include "Classes/Manager/CSVManager.h"

void addPalaceTitle(Layer* screen, std::string_view key) {
    Sprite* plate = screen->add(Sprite::frame("skypalace/top_title"),
                                {.at = {screen->width() / 2, screen->height()}, .anchor = {0.5f, 1}, .z = 2});
    plate->add(Label::create(text(key), {.size = 24, .bold = true}),
               {.at = plate->getContentSize().middle()});
}

MenuItem* addPalaceExit(Layer* screen, std::function<void()> leave) {
    MenuItem* exit = MenuItemCustom::create("skypalace/exit_1", std::move(leave));
    screen->add(Menu::of(exit), {.at = {screen->width() - 33, screen->height() - 33}, .z = 2});
    return exit;
}

bool SkyPalaceMenuLayer::setUp(std::string_view titleKey, bool isPale) {
    if (!Layer::init()) return false;
    setModal(true);
    setBackKeyEnabled(true);
    add(Sprite::file("bg_castle.jpg"), {.at = getContentSize().middle()});
    if (isPale) add(ColorLayer::create({255, 255, 255, 80}));
    addPalaceTitle(this, titleKey);
    exit = addPalaceExit(this, [this] { remove(); });
    return true;
}

void SkyPalaceMenuLayer::onBackKey() {
    if (exit->isVisible()) exit->fire();
}
