#include "Classes/Shop/GoodsScreen.h"

#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/GoodsShade.h"
#include "Classes/Common/GridTable.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"

#include <algorithm>

static constexpr auto font = "fonts/shop_money.fnt";
static constexpr int columns = 3;

// --- what stands around the goods -------------------------------------------------------------------------

bool GoodsScreen::setUp(const char* ground, const char* name, ScreenName next) {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("BGM/shop.mp3", true);
    add(Sprite::file(ground), {.at = getContentSize().middle()});
    Node* panel = add(Sprite::frame("shop/main_bg"), {.at = {width() - 8, 14}, .anchor = {1, 0}, .z = 1});
    add(Sprite::frame(name), {.at = {width() - 8 - panel->width() / 2, 14 + panel->height() + 12}, .z = 1});
    exit = MenuItemCustom::create("common/exit_2", [next] { Screens::open(next, fade(0.3)); });
    add(Menu::of(), {.at = {0, 0}, .z = 1})
        ->add(exit.get(), {.at = {width() - 5, height() - 5}, .anchor = {1, 1}});
    addKeeper();
    addGrid();
    return true;
}

PictureLabel* GoodsScreen::addBalanceBox(const char* frame, float left) {
    Node* box = add(Sprite::frame(frame), {.at = {left, height() - 27}, .anchor = {0, 0.5f}, .z = 1});
    return addBalance(box, {box->width() - 15, box->height() / 2});
}

void GoodsScreen::addKeeper() {
    TextStyle style{.size = 16, .bold = true, .box = {272, 77}, .vertical = VerticalAlign::Center};
    npcLabel = add(AnimatedLabel::create("", style, 0, 0.03), {.at = {22, 14}, .anchor = {0, 0}, .z = 1});
}

void GoodsScreen::say(std::string_view text, Color color) {
    npcLabel->setColor(color);
    npcLabel->setString(text, 0);
}

PictureLabel* GoodsScreen::addBalance(Node* box, Point at) {
    return box->add(PictureLabel::create("", font), {.at = at, .anchor = {1, 0.5f}, .scale = 0.8f});
}

void GoodsScreen::showBalance(PictureLabel* balance, int amount) {
    constexpr float coin = 38;
    balance->setText(Util::withCommas(amount));
    balance->setScale(std::min(0.8f, (balance->getPosition().x - coin) / balance->width()));
}

// --- the grid ---------------------------------------------------------------------------------------------

void GoodsScreen::addGrid() {
    constexpr Size view{459, 380};
    Point at{width() - 11 - view.width, 29};
    Size box = Sprite::frame("common/item_box")->getContentSize();
    nothing = add(emptyList("shopNothingToSell"), {.at = at + view.middle(), .z = 1});
    grid = add(GridTable::create(view, {.count = [this] { return static_cast<int>(items.size()); },
                                        .columns = columns,
                                        .step = {box.width + 15, box.height + 13},
                                        .thing = [this](int index) { return makeCell(index); },
                                        .inset = 8,
                                        .isOnPaper = true}),
               {.at = at, .z = 1});
    follow(this, [this] { offerAgain(); });
}

void GoodsScreen::showItems(bool keepOffset) {
    chosen = -1;
    items = listGoods();
    nothing->setVisible(items.empty());
    grid->reload();
    if (!keepOffset) grid->toStart();
}

void GoodsScreen::scrollTo(int no) {
    auto place = std::ranges::find(items, no, &Item::getNo);
    if (place != items.end())
        grid->reveal(grid->cellRect(static_cast<int>(place - items.begin()) / columns), 0);
}

Node* GoodsScreen::makeCell(int index) {
    const Item& item = *items[static_cast<size_t>(index)];
    bool isChosen = index == chosen;
    MenuItem* cell = MenuItemCustom::of(pictureOf(item), [=, this] { onClickItem(index); });

    Node* box = cell->add(Sprite::frame("shop/number_box"), {.z = 1});
    box->setPosition({cell->width() / 2, box->height() / 2 + 8});
    box->add(coinOf(item), {.at = {14, box->height() / 2}});
    int least = amountOf(item).least;
    int64_t price = priceOf(item, isChosen ? std::max<int>(chosenCount, least) : least);
    box->add(PictureLabel::create(Util::withCommas(price), font),
             {.at = {box->width() - 8, box->height() / 2}, .anchor = {1, 0.5f}, .scale = 0.6f});
    if (isSelling)
        cell->add(PictureLabel::create("x" + std::to_string(item.getCount()), font),
                  {.at = {120, 38}, .anchor = {1, 0}, .scale = 0.6f});
    decorate(cell, item);
    if (isChosen && isOffered(item))
        cell->add(GoodsShade::create(
            cell,
            isSelling ? GoodsLook{"shop/sell_arrow", "language/bt_sell"}
                      : GoodsLook{"shop/buy_arrow", "language/bt_buy"},
            chosenCount, [this](int steps) { onClickAddcntBtn(steps); }, [this] { onClickDealBtn(); }));
    return cell;
}

// --- buying and selling ------------------------------------------------------------------------------------

void GoodsScreen::onClickItem(int index) {
    const Item& item = *items[static_cast<size_t>(index)];
    chosen = index;
    Amount amount = amountOf(item);
    bool isPossible = amount.most >= amount.least;
    chosenCount = isPossible ? amount.least : 0;
    onChosen(item, isPossible);
    grid->reload();
    grid->reveal(grid->cellRect(index / columns), 0.2);
}

// Who couldn't pay for the good that is chosen may have got diamonds for it since.
void GoodsScreen::offerAgain() {
    if (chosen < 0 || chosenCount > 0) return;
    Amount amount = amountOf(*items[static_cast<size_t>(chosen)]);
    if (amount.most >= amount.least) onClickItem(chosen);
}

// Beyond either end it begins from the other.
void GoodsScreen::onClickAddcntBtn(int step) {
    if (chosenCount == 0) return;
    Amount amount = amountOf(*items[static_cast<size_t>(chosen)]);
    amount.value = chosenCount;
    amount.wraps = true;
    amount.change(step);
    chosenCount = amount.value;
    grid->reload();
}

void GoodsScreen::onClickDealBtn() {
    if (chosenCount == 0) return say(text(isSelling ? "shopNpcMsg4" : "shopNpcMsg3"));
    Ref<Item> item = items[static_cast<size_t>(chosen)];
    trade(*item, chosenCount);
    showItems(true);
}
