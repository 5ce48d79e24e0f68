#include "Classes/Spirit/SpiritListLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/TabGroup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Spirit/Growing.h"
#include "Classes/Spirit/SpiritPieces.h"
#include "engine/base/text.h"

static const Window window{"SpiritListLayer",
                           [](int dragonTag) { return SpiritListLayer::create(dragonTag); }};

// Of the main dragon, for its status window.
static const Piece spiritFigure{"SpiritFigure", [](Layer*) -> Node* {
                                    Dragon* dragon = Dragon::getVisibleDragon();
                                    auto spirit = dragon ? Spirit::getSpiritAtTaggedDragon(dragon->getTag())
                                                         : std::nullopt;
                                    Node* figure = spirit ? pieces::figure(*spirit, {63, 85}, 0.6f) : nullptr;
                                    if (figure) figure->setScaleX(-1);  // towards the dragon
                                    return figure;
                                }};

bool SpiritListLayer::init(int tag) {
    if (!setUp(PopupType::ThickTitle, {720, 316}, {207, 58, 0})) return false;
    dragonTag = tag;
    setTitle("spirit_list_title");
    Sprite* back =
        add(Sprite::frame("skypalace/bg_equip_select_bg"), {.at = {width() / 2, 25}, .anchor = {0.5f, 0}});
    Point middle = back->getContentSize().middle();
    list =
        back->add(TableView::create({665, 198}, {.count = [this] { return static_cast<int>(spirits.size()); },
                                                 .size = {151, 0},
                                                 .cell = [this](Node* cell, int i) { addSpirit(cell, i); },
                                                 .direction = Scroll::Horizontal}),
                  {.at = middle - Point{332.5f, 112}});

    std::vector<Tab> tabs;
    for (int element = -1; element < 6; ++element) {
        Node* usual = pieces::elementIcon(element, 38);
        usual->setCascadeOpacity(true);
        usual->setOpacity(100);
        tabs.push_back({usual, pieces::elementIcon(element, 38)});
    }
    Sprite* strip = back->add(Sprite::frame("skypalace/equip_element_tap_bg"),
                              {.at = {middle.x, back->height() - 5}, .z = 1});
    strip
        ->add(TabGroup::create(std::move(tabs), 39, [this](int tab) { updateSpiritArr(tab - 1); }),
              {.at = strip->getContentSize().middle()})
        ->choose(0);
    addExit("skypalace/spirit_equip_select_exit", {width() + 10, height() + 10})->setAnchor({1, 1});
    return true;
}

void SpiritListLayer::updateSpiritArr(int element) {
    spirits = Spirit::getSpiritArrFor(dragonTag);
    std::erase_if(spirits, std::not_fn(growing::isFree));
    if (element >= 0) std::erase_if(spirits, [=](const Spirit& s) { return s.element != element; });
    list->reload();
    list->toStart();
    if (empty) std::exchange(empty, nullptr)->remove();
    if (spirits.empty())
        empty = add(Label::create(text(element < 0 ? "spirit_none_free" : "profile_no_spirit"),
                                  {.size = 18, .bold = true, .box = {400, 0}}),
                    {.at = {width() / 2, 120}});
}

void SpiritListLayer::addSpirit(Node* cell, int index) {
    const Spirit& spirit = spirits[static_cast<size_t>(index)];
    MenuItem* card =
        MenuItemCustom::create("skypalace/box_spirit_equip", [=, this] { onClickSpiritBtn(spirit); });
    cell->add(Menu::of(card), {.at = cell->getContentSize().middle()});
    Point middle = card->getContentSize().middle();
    card->add(pieces::figure(spirit, {126, 108}, 0.85f), {.at = {middle.x, 98}});
    card->add(pieces::stars(spirit.degree), {.at = {middle.x, 174}});
    card->add(Label::create(format("LV.%d", spirit.level), {.size = 15, .bold = true, .color = {0, 0, 200}}),
              {.at = {middle.x, 34}});
    card->add(fitted(spirit.name, {.size = 15, .bold = true, .color = black}, 116), {.at = {middle.x, 17}});
    if (!spirit.isDragonTag) return;
    card->add(shadeOf("skypalace/box_spirit_equip", 100), {.at = middle});
    card->add(Sprite::frame("skypalace/spirit_equip_check"), {.at = middle});
}

void SpiritListLayer::onClickSpiritBtn(const Spirit& spirit) {
    if (spirit.isDragonTag) return;
    bool isFree = spirit.dragonTag < 0;
    auto take = whileAlive(this, [=, this, key = spirit.keyNo] { isFree ? warn(key) : setEquipAct(key); });
    SpiritInfoPopup::create(spirit, SpiritInfoPopup::ToComeAlong, take)->show(this, false);
}

void SpiritListLayer::warn(int keyNo) {
    auto spirit = Spirit::getSpiritAtKeyNo(keyNo);
    Dragon* dragon = Dragon::getMyDragonByTag(dragonTag);
    if (!spirit || !dragon) return;
    ask(text("warning_equip_spirit", spirit->name, dragon->getName()),
        whileAlive(this, [=, this] { setEquipAct(keyNo); }));
}

void SpiritListLayer::setEquipAct(int keyNo) {
    afterSave(this, [=, this] {
        if (!Spirit::equip(keyNo, dragonTag)) return notice("systemError");
        hide();
        LoginManager::save();
    });
}
