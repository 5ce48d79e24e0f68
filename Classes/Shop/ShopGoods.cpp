// The goods in the shop: how they are shown, chosen and dealt with.
#include "Classes/Common/Alert.h"
#include "Classes/Common/DealShade.h"
#include "Classes/Common/GridTable.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Shop/Shop.h"
#include "engine/base/text.h"

#include <algorithm>

static constexpr auto font = "fonts/shop_money.fnt";
static constexpr int columns = 3;

int Shop::getSaleProb(const Item& item) const {
    bool isOnSale = current->kind == Department::Food && !isSelling && item.getNo() == sale.no;
    return isOnSale ? goods::discountOf(sale) : 0;
}

int64_t Shop::unitPrice(const Item& item) const {
    return std::max<int64_t>(1, int64_t{100 - getSaleProb(item)} * item.getPrice() / 100);
}

// --- the grid -----------------------------------------------------------------------------------------

void Shop::addGrid() {
    constexpr Size view{459, 380};
    Point at{width() - 11 - view.width, 29};
    nothing = add(emptyList("shopNothingToSell"), {.at = at + view.middle(), .z = 1});
    grid = add(GridTable::create(view, {.count = [this] { return static_cast<int>(items.size()); },
                                        .columns = columns,
                                        .step = {149, 179},
                                        .thing = [this](int index) { return makeCell(index); },
                                        .inset = 8}),
               {.at = at, .z = 1});
}

void Shop::showItems(bool keepOffset) {
    chosen = -1;
    items = isSelling ? goods::owned(*current) : goods::offered(*current);
    nothing->setVisible(items.empty());
    grid->reload();
    if (!keepOffset) grid->toStart();
}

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

static std::string currencyIcon(const Purse& purse, const Item& good) {
    switch (purse.kind) {
    case Purse::Stones: return format("common/elemen_s_%d", -good.getNo());
    case Purse::Balls: return "shop/icon_ball";
    case Purse::Diamonds: return "shop/icon_dia";
    default: return "shop/icon_gold";
    }
}

Node* Shop::makeCell(int index) {
    const Item& item = *items[static_cast<size_t>(index)];
    bool isChosen = index == chosen;
    MenuItem* cell = MenuItemCustom::of(item.getItemSpriteWithBox(current->kind == Department::Food),
                                        [=, this] { onClickItem(index); });
    if (const char* icon = typeIcon(item)) cell->add(Sprite::frame(icon), {.at = {19, cell->height() - 55}});

    Node* box = cell->add(Sprite::frame("shop/number_box"), {.z = 1});
    box->setPosition({cell->width() / 2, box->height() / 2 + 8});
    box->add(Sprite::frame(currencyIcon(Purse::payingFor(item, *current), item)),
             {.at = {14, box->height() / 2}});
    int64_t price = unitPrice(item) * (isChosen ? std::max<int>(dealCount, 1) : 1);
    box->add(PictureLabel::create(Util::withCommas(price), font),
             {.at = {box->width() - 8, box->height() / 2}, .anchor = {1, 0.5f}, .scale = 0.6f});

    if (isSelling)
        cell->add(PictureLabel::create("x" + std::to_string(item.getCount()), font),
                  {.at = {120, 38}, .anchor = {1, 0}, .scale = 0.6f});
    if (int off = getSaleProb(item))
        cell->add(Sprite::frame(off == 50 ? "language/sale2" : "language/sale"),
                  {.at = {cell->width() - 26, cell->height() - 62}});
    if (isChosen)
        cell->add(DealShade::create(
            cell,
            isSelling ? DealLook{"shop/sell_arrow", "language/bt_sell"}
                      : DealLook{"shop/buy_arrow", "language/bt_buy"},
            dealCount, [this](int steps) { onClickAddcntBtn(steps); }, [this] { onClickDealBtn(); }));
    return cell;
}

// --- choosing -----------------------------------------------------------------------------------------

void Shop::onClickItem(int index) {
    const Item& item = *items[static_cast<size_t>(index)];
    chosen = index;
    dealCount = isSelling || Purse::payingFor(item, *current).balance() >= item.getPrice();
    say(item.getComment());
    grid->reload();
    grid->reveal(grid->cellRect(index / columns), 0.2);
}

int Shop::mostPossible() const {
    const Item& item = *items[static_cast<size_t>(chosen)];
    if (isSelling) return item.getCount();
    int64_t affordable = Purse::payingFor(item, *current).balance() / unitPrice(item);
    return static_cast<int>(std::min<int64_t>(trade::mostAtOnce, affordable));
}

// Beyond either end it begins from the other.
void Shop::onClickAddcntBtn(int step) {
    if (dealCount == 0) return;
    Amount amount{.value = dealCount, .most = std::min(mostPossible(), trade::mostAtOnce), .wraps = true};
    amount.change(step);
    dealCount = amount.value;
    grid->reload();
}

// --- the deal -----------------------------------------------------------------------------------------

void Shop::onClickDealBtn() {
    if (dealCount == 0) return;
    Ref<Item> item = items[static_cast<size_t>(chosen)];
    if (isSelling) sell(*item);
    else buy(*item);
    showItems(true);
}

void Shop::buy(const Item& good) {
    static constexpr const char* tooDear[] = {"itemShopCommentNotMoney", "itemShopCommentNotDiamond",
                                              "itemShopCommentNotStone", "itemShopCommentNotSoccer"};
    Purse purse = Purse::payingFor(good, *current);
    if (unitPrice(good) * dealCount > purse.balance()) {
        noticeText(text(tooDear[purse.kind], good.getName()));
        return;
    }
    auto bought = trade::buy(good, dealCount, unitPrice(good), purse);
    if (!bought) return;
    hasBought = true;
    say(text("shopItemBuyDone", *bought), {255, 150, 140});
}

void Shop::sell(const Item& owned) {
    if (trade::sell(*current, owned.getNo(), dealCount)) say(text("shopItemSellDone", owned.getName()));
    else notice("shopNpcMsg4");
}
