#include "Classes/SkyField/SkyMazeItems.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window windows[] = {
    {"SkyMazeItemBuyPopup", SkyMazeItemBuyPopup::create},
    {"SkyMazeItemPopup",
     [] { return SkyMazeItemPopup::create(Dragon::getVisibleDragon(), 300, [](const auto&...) {}); }}};

// --- the shop ---------------------------------------------------------------------------------------------

bool SkyMazeItemBuyPopup::init() {
    if (!setUp(PopupType::Plain, {450, 320})) return false;
    Sprite* box = add(Sprite::frame("shop/dia_box"), {.at = {width() / 2, height() - 35}});
    diamonds = box->add(Label::create("", {.size = 20, .bold = true}),
                        {.at = box->getContentSize().middle() + Point{12, 0}});
    addExit("common/exit_1", {width() - 8, height() - 8});
    addItems();
    selectAgain(Item::getItemByNo(mazeItems::bandage));
    return true;
}

void SkyMazeItemBuyPopup::addItems() {
    diamonds->setText(Util::withCommas(UserStatus::getCash()));
    if (items) items->remove();
    Menu* menu = Menu::of();
    items = add(menu, {.at = {0, 0}});
    float x = width() / 2 - 95;
    for (int no : {mazeItems::bandage, mazeItems::feather}) {
        Ref<Item> item = Item::getItemByNo(no);
        if (!item) continue;
        const Item* held = Item::getMazeItemByNo(no);
        NineSlice* cell = NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {170, 130});
        Point middle = cell->getContentSize().middle();
        cell->add(getItemSpriteMedium(*item), {.at = middle + Point{0, 22}, .scale = 0.8f});
        cell->add(countPlate(format("X %d", held ? held->getCount() : 0)),
                  {.at = {cell->width() - 4, 50}, .anchor = {1, 0}});
        Sprite* price = cell->add(Sprite::frame("shop/number_box"), {.at = {middle.x, 24}});
        price->add(Sprite::frame("common/top_dia"), {.at = {18, price->height() / 2}, .scale = 0.8f});
        price->add(PictureLabel::create(std::to_string(item->getPrice()), "fonts/shop_money.fnt"),
                   {.at = price->getContentSize().middle() + Point{10, 0}, .scale = 0.8f});
        menu->add(MenuItemCustom::of(cell, [this, item] { select(item); }), {.at = {x, 200}});
        x += 190;
    }
}

void SkyMazeItemBuyPopup::select(Item* item) {
    if (selected == item) return;
    if (UserStatus::getCash() < item->getPrice()) return offerDiamonds();
    selected = item;
    if (purchase) purchase->remove();
    purchase = add(Node::create());
    purchase->add(fitted(item->getName(), {.size = 18, .bold = true, .color = black}, 300),
                  {.at = {width() / 2, 120}});
    purchase->add(fitted(item->getComment(), {.size = 15, .color = black}, width() - 40),
                  {.at = {width() / 2, 98}});
    int most = UserStatus::getCash() / std::max(1, item->getPrice());
    purchase->add(Sprite::frame("common/top_dia"), {.at = {258, 62}, .scale = 0.8f});
    auto sum = purchase->add(Label::create("", {.size = 20, .bold = true, .color = black}),
                             {.at = {276, 62}, .anchor = {0, 0.5f}});
    auto count = [sum, price = item->getPrice()](int value, int) {
        sum->setText(Util::withCommas(value * price));
    };
    count(1, 0);
    AmountControl* amount = purchase->add(
        AmountControl::create(count, {.value = 1, .least = 1, .most = most}), {.at = {140, 62}});
    auto ask = [this, held = Ref(item), amount] {
        Alert* question = Alert::create("", text("sky_wave_buyItem", held->getName()));
        int count = amount->getValue();
        question->setMenuItems(button("ok",
                                      [=, this] {
                                          question->hide();
                                          buy(held, count);
                                      }),
                               cancelButton(question));
        question->show(this);
    };
    purchase->add(Menu::of(MenuItemCustom::create("language/bt_buy", ask)), {.at = {365, 62}});
}

void SkyMazeItemBuyPopup::buy(Item* item, int amount) {
    if (!deals::buyForMaze(*item, amount)) return notice("systemError");
    std::exchange(purchase, nullptr)->remove();
    selected = nullptr;
    addItems();
    selectAgain(item);
}

// Unasked, as long as there are diamonds for it.
void SkyMazeItemBuyPopup::selectAgain(Item* item) {
    if (item && UserStatus::getCash() >= item->getPrice()) select(item);
}

// --- between two waves ------------------------------------------------------------------------------------

mazeItems::Effect mazeItems::tend(int item, int hp, int best) {
    if (item == feather) return hp > 0 ? Effect{hp, "sky_wave_item_hp"} : Effect{best};
    if (hp <= 0) return {hp, "sky_wave_item_revive"};
    if (hp >= best) return {hp, "sky_wave_hp_full"};
    return {std::min(hp + hp / 2, best)};
}

bool SkyMazeItemPopup::init(Dragon* its, int full, std::function<void()> toTell) {
    if (!its || !Popup2::setUp(2)) return false;
    dragon = its, best = full, onHealed = std::move(toTell);
    setIsBlockBg(false);
    setContentSize({750, 300});
    items = Item::getMazeItem();
    auto cell = [this](Node* row, int index) {
        Item* item = items[static_cast<size_t>(index)];
        Sprite* box = Sprite::frame("common/item_box");
        box->add(getItemSpriteMedium(*item), {.at = {box->width() / 2, 62}, .scale = 0.8f});
        box->add(fitted(item->getName(), {.size = 15, .bold = true, .color = black}, box->width() - 12),
                 {.at = {box->width() / 2, box->height() - 22}});
        box->add(countPlate(format("X %d", item->getCount())),
                 {.at = {box->width() - 4, 4}, .anchor = {1, 0}});
        row->add(Menu::of(MenuItemCustom::of(box, [this, held = Ref(item)] { use(held); })),
                 {.at = row->getContentSize().middle()});
    };
    if (!items.empty()) add(paperMark(250), {.at = {540, height() / 2}});  // beside the two there are
    table = add(TableView::create({690, 250}, {.count = [this] { return static_cast<int>(items.size()); },
                                               .size = {150, 0},
                                               .cell = cell,
                                               .direction = Scroll::Horizontal}),
                {.at = {30, 25}});
    if (items.empty()) add(emptyList("sky_wave_no_items", black), {.at = getContentSize().middle()});
    return true;
}

void SkyMazeItemPopup::use(Item* item) {
    auto [hp, refusal] = mazeItems::tend(item->getNo(), dragon->getHp(), best);
    if (refusal) return notice(refusal);
    Item::updateMazeItem(item->getNo(), -1, true);
    dragon->setHp(hp);
    if (onHealed) onHealed();
    items = Item::getMazeItem();
    table->reload();
}
