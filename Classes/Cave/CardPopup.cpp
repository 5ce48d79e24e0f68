#include "Classes/Cave/CardPopup.h"

#include "Classes/Common/NewMark.h"
#include "Classes/Common/Screens.h"
#include "engine/base/text.h"

static const Window window{"CardPopup", [] { return CardPopup::create(); }};

static constexpr int columns = 6;

bool CardPopup::init(const Card::List* friends) {
    if (!setUp(2)) return false;
    isOwn = !friends;
    cards = friends ? *friends : Card::getAllCards();
    list = setList(GridTable::create(listSize(), {.count = [this] { return static_cast<int>(shown.size()); },
                                                  .columns = columns,
                                                  .step = {125, 177},
                                                  .thing = [this](int index) { return thing(index); },
                                                  .inset = inset}));
    count = add(Label::create("", {.size = 20, .bold = true}),
                {.at = {width() - 40, height() - 40}, .anchor = {1, 0.5f}, .z = 1});
    constexpr float tabStep = 65;
    float stand = tabsAt().x - 3 * tabStep;
    std::vector<Tab> tabs;
    for (int element : {7, 1, 2, 3, 4, 5, 6}) {  // 7: all of them
        std::string picture = format("common/elemen_%d", element);
        Sprite* chosen = Sprite::frame("common/elemen_select");
        chosen->add(Sprite::frame(picture), {.at = chosen->getContentSize().middle()});
        tabs.push_back({Sprite::frame(picture), chosen});
        add(Sprite::frame("common/elemental_bot"), {.at = {stand, height() - 65}, .z = 1});
        stand += tabStep;
    }
    auto change = [this](int tab) { changeCardType(tab); };
    add(TabGroup::create(std::move(tabs), tabStep, change), {.at = tabsAt(), .z = 1})->choose(0);
    return true;
}

void CardPopup::changeCardType(int element) {
    shown.clear();
    int owned = 0;
    for (auto& card : cards) {
        if (element && !card->containsDragonType(static_cast<DragonType>(element))) continue;
        shown.push_back(card);
        owned += card->count > 0;
    }
    count->setText(format("%d/%zu", owned, shown.size()));
    list->reload();
    list->toStart();
}

static std::string pictureOf(const Card& card) { return format("card/%d.jpg", card.no); }

Node* CardPopup::thing(int index) {
    const Card& card = *shown[index];
    if (card.count < 1) return Sprite::frame("cave/card_back");
    MenuItem* picture =
        MenuItemCustom::of(Sprite::file(pictureOf(card)), [=, this](MenuItem* item) { zoom(item, index); });
    picture->setScale(0.7f);
    Sprite* plate =
        picture->add(Sprite::frame("common/item_number"), {.at = {picture->width(), 3}, .anchor = {1, 0}});
    plate->add(PictureLabel::create(format("x%d", card.count), "fonts/itemCnt.fnt"),
               {.at = {plate->width() - 10, plate->height() / 2 + 2}, .anchor = {1, 0.5f}});
    if (isOwn)
        addNewMark(picture, format("c%d", card.no), picture->getContentSize().middle() + Point{-45, 68});
    return picture;
}

// --- a card comes near ------------------------------------------------------------------------------------

// Turns a card about its vertical axis until its front is seen again.
static void spin(Sprite* front, Sprite* back, double seconds, float direction) {
    double quarter = seconds / 4;
    float side = 90 * direction;
    back->setVisible(false);
    front->run(
        sequence(turnTo(quarter, 0, side), hide(), wait(2 * quarter), show(), turnTo(quarter, -side, 0)));
    back->run(sequence(wait(quarter), show(), turnTo(quarter, -side, 0), turnTo(quarter, 0, side), hide()));
}

void CardPopup::zoom(MenuItem* card, int index) {
    constexpr double time = 0.5;
    const Card& data = *shown[index];
    if (isOwn) clearNewMark(card, format("c%d", data.no));
    Popup* around = Popup::create(PopupType::None);
    around->setIsBlockBg(true);
    around->show(this, false);
    card->setVisible(false);
    around->setOnClosed(whileAlive(card, [card] { card->setVisible(true); }));
    around->add(Menu::of(MenuItem::area(around->getContentSize(), [around] { around->hide(); })),
                {.at = around->getContentSize().middle()});

    Point from = around->fromScreen(card->toScreen(card->getContentSize().middle()));
    Point to = around->getContentSize().middle() + Point{0, 20};
    Sprite* front = around->add(Sprite::file(pictureOf(data)), {.at = from, .scale = 0.7f});
    Sprite* back = around->add(Sprite::frame("cave/card_back"), {.at = from});
    back->setScale(front->width() * 0.7f / back->width());
    for (Sprite* side : {front, back}) {
        side->run(easeIn(scaleTo(time, side->getScale() * 1.5f / 0.7f), 3));
        side->run(easeOut(moveBy(time, {to.x - from.x, 0}), 0.5f));
        side->run(moveBy(time, {0, to.y - from.y}));
    }
    spin(front, back, time, index % columns < columns / 2 ? -1 : 1);
    around->add(Label::create(Card::getCardName(data.no), {.size = 22, .bold = true}), {.at = {to.x, 50}});
}
