#include "Classes/Spirit/SkyPalaceMenuLayer.h"

#include "Classes/Manager/CSVManager.h"

bool PalaceScreen::setUp(const char* picture, std::function<void()> leave) {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    add(Sprite::file(picture), {.at = getContentSize().middle()});
    exit = MenuItemCustom::create("skypalace/exit_1", std::move(leave));
    add(Menu::of(exit.get()), {.at = {width() - 10, height() - 10}, .z = 2});
    exit->setAnchor({1, 1});
    return true;
}

void PalaceScreen::setTitle(std::string_view key) {
    Sprite* plate = add(Sprite::frame("skypalace/top_title"),
                        {.at = {width() / 2, height()}, .anchor = {0.5f, 1}, .z = 2});
    plate->add(Label::create(text(key), {.size = 24, .bold = true}),
               {.at = plate->getContentSize().middle()});
}

static Point middleOf(const Node* thing) { return thing->toScreen(thing->getContentSize().middle()); }

FocusLayer* PalaceScreen::guideTo(Point middle, Size size) {
    FocusLayer* light = add(FocusLayer::create(middle, size), {.z = 100});
    light->addRect(middleOf(exit), exit->getContentSize());
    return light;
}

FocusLayer* PalaceScreen::guideTo(const Node* thing) {
    return guideTo(middleOf(thing), thing->getContentSize());
}

void PalaceScreen::onBackKey() {
    if (exit->isVisible()) exit->fire();
}

bool SkyPalaceMenuLayer::setUp(std::string_view titleKey, bool isPale) {
    if (!PalaceScreen::setUp("bg_castle.jpg", [this] { remove(); })) return false;
    setModal(true);
    if (isPale) add(ColorLayer::create({255, 255, 255, 80}));
    setTitle(titleKey);
    return true;
}
