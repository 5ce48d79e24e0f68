#include "Classes/Spirit/SkySpiritBookLayer.h"

#include "Classes/Common/TabGroup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Spirit/SpiritPieces.h"

#include <algorithm>

static constexpr int elements = 6;

bool SkySpiritBookLayer::init() {
    if (!setUp("sky_palace_btn_book")) return false;
    book = add(Sprite::frame("skypalace/book_bg"), {.at = {width() / 2, 210}});
    cards = book->add(Node::create(), {.at = {82, 16}, .z = 3});
    details = book->add(Node::create(), {.z = 3});

    std::vector<MenuToggle*> tabs;
    Menu* menu = book->add(Menu::of(), {.at = {0, 0}, .z = 1});
    for (int element = 0; element < elements; ++element) {
        Node* usual = Node::create();
        usual->setContentSize({78, 54});
        Point at{41, 339.25f - 60.05f * static_cast<float>(element)};
        tabs.push_back(menu->add(MenuToggle::of(usual, Sprite::frame("skypalace/book_tap")), {.at = at}));
        book->add(pieces::elementIcon(element, 42), {.at = at, .z = 2});
    }
    for (int element = 0; element < elements; ++element)
        tabs[static_cast<size_t>(element)]->setOnTap([=, this](MenuItem* tapped) {
            for (MenuToggle* tab : tabs) tab->setOn(tab == tapped);
            setInfo(element);
        });
    tabs.front()->setOn(true);
    setInfo(0);
    return true;
}

static bool isOwned(const Spirit& species) {
    auto isOne = [&](const Spirit& spirit) { return spirit.spiritNo == species.spiritNo; };
    return std::ranges::any_of(Spirit::getSpiritArr(), isOne);
}

void SkySpiritBookLayer::setInfo(int element) {
    constexpr size_t shown = 4;
    selection = nullptr;
    cards->removeChildren();
    details->removeChildren();
    Menu* menu = cards->add(Menu::of(), {.at = {0, 0}});
    Spirit::List all = Spirit::getSpiritForBookAtElement(element);
    std::vector<MenuItem*> buttons;
    for (size_t i = 0; i < std::min(all.size(), shown); ++i) {
        const Spirit& species = all[i];
        MenuItem* card = MenuItemCustom::of(pieces::portrait(species, isOwned(species)),
                                            [=, this](MenuItem* item) { choose(species, item); });
        buttons.push_back(menu->add(card, {.at = {56 + 100 * static_cast<float>(i), 264}}));
    }
    for (float x : {456, 556})
        for (float y : {264, 154, 44}) {
            auto nothing = [this] {
                details->removeChildren();
                if (selection) std::exchange(selection, nullptr)->remove();
            };
            menu->add(MenuItemCustom::create("skypalace/box_book_lock", nothing), {.at = {x, y}});
        }
    if (!buttons.empty()) choose(all.front(), buttons.front());
}

void SkySpiritBookLayer::choose(const Spirit& species, MenuItem* card) {
    details->removeChildren();
    if (selection) selection->remove();
    selection =
        card->add(Sprite::frame("skypalace/box_select_book"), {.at = card->getContentSize().middle()});
    selection->run(forever(fadeIn(0.5), fadeOut(0.5)));

    if (Node* figure = pieces::figure(species, {160, 160})) {
        details->add(figure, {.at = {172, 128}});
        figure->setScaleX(-1);
        if (!isOwned(species))
            for (const Ref<Node>& part : figure->children()) part->setColor(black);
    }
    constexpr float room = 220;
    details->add(fitted(species.name, {.size = 20, .bold = true, .color = {255, 220, 120}}, room),
                 {.at = {332, 160}});
    details->add(Label::create(species.comment, {.size = 15, .bold = true, .box = {room, 0}}),
                 {.at = {332, 100}});
}
