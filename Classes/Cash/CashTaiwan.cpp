#include "Classes/Cash/CashTaiwan.h"

#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Session/MyCard.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"

#include <algorithm>

static const Screen screen{"CashTaiwan", [](int friendNo) { return CashTaiwan::createScene(friendNo); }};

bool CashTaiwan::init(int friendTo) {
    if (!Cash::init(friendTo)) return false;
    InAppPurchase::settle();  // what no answer has come for yet
    return true;
}

int CashTaiwan::diamondsOf(int pack) const {
    const MyCardPack& its = myCardPacks.at(static_cast<size_t>(pack));
    return isEvent ? its.eventDiamonds : its.diamonds;
}

void CashTaiwan::addPacks(Menu* menu) {
    constexpr int columns = 6;
    if (!boxes) boxes = menu->add(Menu::of(), {.at = {0, 0}});
    boxes->removeChildren();
    for (int i = 0; const MyCardPack& pack : myCardPacks) {
        MenuItem* box =
            boxes->add(MenuItemCustom::create("taiwanshop/item_box", [=, this] { onClickCashItem(i); }));
        float wide = box->width(), high = box->height();
        box->setPosition({400 + (static_cast<float>(i % columns) - 2.5f) * (wide + 12),
                          311 - static_cast<float>(i / columns) * (high + 17)});
        box->add(Sprite::frame(format("taiwanshop/cash_%d", i + 1)), {.at = {wide / 2 - 4, high / 2 - 2}});
        Node* plate = box->add(Sprite::frame("shop/number_box"), {.at = {wide / 2, 20}});
        Node* unit = plate->add(Sprite::frame("language/icon_ntmoney"), {.at = {0, 19}, .anchor = {0, 0.5f}});
        Node* price = plate->add(PictureLabel::create(Util::withCommas(pack.price), "fonts/shop_money.fnt"),
                                 {.at = {unit->width() + 2, 19}, .anchor = {0, 0.5f}});
        price->setScale(std::min(0.8f, (plate->width() - unit->width() - 10) / price->width()));
        box->add(Label::create(Util::withCommas(diamondsOf(i)), {.size = 20, .bold = true, .color = black}),
                 {.at = {wide / 2, high - 16}});
        if (pack.gold && !friendNo) box->add(goldMark(pack.gold), {.at = {27, 42}, .anchor = {0, 0.5f}});
        if (isEvent && pack.balls && !friendNo) {
            Node* badge = box->add(Sprite::frame("shop/cash_cross"),
                                   {.at = {wide + 10, high - 50}, .anchor = {1, 0.5f}, .z = 1});
            badge->add(fitted(std::to_string(pack.balls), {.size = 18, .bold = true, .color = black}, 34),
                       {.at = badge->getContentSize().middle() + Point{13, -2}});
        }
        ++i;
    }
}

void CashTaiwan::readEvents(const Reply& reply) {
    if (isEvent == (reply.integer("event2") != 0)) return;
    isEvent = !isEvent;
    addPacks(boxes);
}

std::string CashTaiwan::questionFor(int pack) const { return text("askTaiwanPurchase1", diamondsOf(pack)); }

bool CashTaiwan::pay(int pack) { return InAppPurchase::buyTaiwanCashItem(pack, friendNo, isEvent); }

std::string CashTaiwan::wordFor(const char* key) const {
    return StringManager::getInstance()->getString(key);
}
