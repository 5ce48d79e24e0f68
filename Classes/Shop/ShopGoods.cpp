// The goods in the shop: what they cost, and buying and selling them.
#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Shop/Shop.h"
#include "engine/base/text.h"

#include <algorithm>

Item::List Shop::listGoods() { return isSelling ? goods::owned(*current) : goods::offered(*current); }

int Shop::getSaleProb(const Item& item) const {
    bool isOnSale = current->kind == Department::Food && !isSelling && item.getNo() == sale.no;
    return isOnSale ? goods::discountOf(sale) : 0;
}

int64_t Shop::unitPrice(const Item& item) const {
    return std::max<int64_t>(1, int64_t{100 - getSaleProb(item)} * item.getPrice() / 100);
}

int64_t Shop::priceOf(const Item& item, int count) {
    int64_t price = unitPrice(item) * count;
    return isSelling ? UserStatus::gainOf(price) : price;
}

// What is cheap today is only for who could pay the full price.
Amount Shop::amountOf(const Item& item) {
    int64_t possible = item.getCount();
    if (!isSelling) {
        int balance = Purse::payingFor(item, *current).balance();
        possible = balance >= item.getPrice() ? balance / unitPrice(item) : 0;
    }
    return {.most = static_cast<int>(std::min<int64_t>(trade::mostAtOnce, possible))};
}

// --- how they look ----------------------------------------------------------------------------------------

static const char* typeIcon(const Item& item) {
    static constexpr std::pair<std::string_view, const char*> icons[] = {
        {"E", "common/icon_elemen1"}, {"W", "common/icon_elemen2"}, {"F", "common/icon_elemen3"},
        {"w", "common/icon_elemen4"}, {"L", "common/icon_elemen5"}, {"D", "common/icon_elemen6"},
        {"D_ATT", "common/icon_atk"}, {"D_DEF", "common/icon_def"}, {"D_HP", "common/icon_hp"}};
    const std::string& kind = item.getTypeStr() == "G" ? item.getStatus() : item.getTypeStr();
    for (auto [name, icon] : icons)
        if (name == kind) return icon;
    return nullptr;
}

Node* Shop::pictureOf(const Item& item) {
    Sprite* box = getItemSpriteWithBox(item, current->kind == Department::Food);
    if (item.getNo() == needed)
        box->add(Sprite::frame("shop/item_box_glow"), {.at = box->getContentSize().middle()});
    return box;
}

Node* Shop::coinOf(const Item& item) {
    switch (Purse::payingFor(item, *current).kind) {
    case Purse::Stones: return Sprite::frame(format("common/elemen_s_%d", -item.getNo()));
    case Purse::Balls: return Sprite::frame("shop/icon_ball");
    case Purse::Diamonds: return Sprite::frame("shop/icon_dia");
    default: return Sprite::frame("shop/icon_gold");
    }
}

void Shop::decorate(Node* cell, const Item& item) {
    if (const char* icon = typeIcon(item)) cell->add(Sprite::frame(icon), {.at = {19, cell->height() - 55}});
    if (int off = getSaleProb(item))
        cell->add(Sprite::frame(off == 50 ? "language/sale2" : "language/sale"), {.at = {44, 102}});
}

// --- buying and selling ------------------------------------------------------------------------------------

void Shop::trade(const Item& item, int count) {
    if (isSelling) sell(item, count);
    else buy(item, count);
}

void Shop::buy(const Item& good, int count) {
    static constexpr const char* tooDear[] = {"itemShopCommentNotMoney", "itemShopCommentNotDiamond",
                                              "itemShopCommentNotStone", "itemShopCommentNotSoccer"};
    Purse purse = Purse::payingFor(good, *current);
    if (priceOf(good, count) > purse.balance()) {
        noticeText(text(tooDear[purse.kind], good.getName()));
        return;
    }
    auto bought = trade::buy(good, count, unitPrice(good), purse);
    if (!bought) return;
    hasBought = true;
    say(text("shopItemBuyDone", *bought), {255, 150, 140});
}

void Shop::sell(const Item& owned, int count) {
    if (trade::sell(*current, owned.getNo(), count)) say(text("shopItemSellDone", owned.getName()));
    else notice("shopNpcMsg4");
}
