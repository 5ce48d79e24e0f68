#include "Classes/Event/MapleEventPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Event/MapleRewards.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/GiftPoint.h"

static const Window windows[] = {{"MapleEventPopup", [] { return MapleEventPopup::create(); }},
                                 {"MapleTradePopup", [](int slot) { return MapleTradePopup::create(slot); }}};

static constexpr Color wine{165, 34, 10};

static std::string pictureOf(const MapleReward& reward) {
    if (reward.isRandomGem) return "present/rand_gem";
    if (reward.prize.kind == Reward::Diamonds) return "item/medium/dia";
    const Item* item = Item::getItemByNo(reward.prize.no);
    return "item/medium/" + (item ? item->getPhotoUrl() : "0");
}

// A panel with a coloured strip along its upper edge, and a title on that.
static Node* addPanel(Node* to, Size size, Point at, std::string_view title, float titleX) {
    Node* panel = to->add(NineSlice::frame("scale9/pop_bg", {16, 16, 12, 12}, size), {.at = at});
    NineSlice* head = panel->add(NineSlice::frame("scale9/pop_head_thick", {16, 16, 12, 1}),
                                 {.at = {size.width / 2, size.height}, .anchor = {0.5f, 1}});
    head->setContentSize({size.width, head->height()});
    head->setColor(wine);
    panel->add(Label::create(text(title), {.size = 20, .bold = true, .color = yellow}),
               {.at = {titleX, size.height - head->height() / 2}, .z = 1});
    return panel;
}

bool MapleEventPopup::init() {
    if (!setUp(PopupType::None)) return false;
    addCount();
    addExit("common/exit_2", {730, 440});
    follow(this, [this] { refresh(); });
    return true;
}

void MapleEventPopup::addCount() {
    constexpr Size size{250, 400};
    Node* panel = addPanel(this, size, {190, 240}, "maple_text1", 145);
    panel->add(Sprite::frame("present/danpung_1"), {.at = {14, 392}, .z = 2});
    panel->add(
        Label::create(text("maple_text3"), {.size = 18, .bold = true, .color = black, .box = {230, 0}}),
        {.at = {125, 340}, .anchor = {0.5f, 1}});
    panel->add(Label::create(text("maple_text4"), {.size = 17, .bold = true, .color = red, .box = {230, 0}}),
               {.at = {125, 230}});
    Node* how = panel->add(Sprite::frame("present/danpung_textbox"), {.at = {125, 175}, .anchor = {0.5f, 1}});
    Point inBox = how->getContentSize().middle();
    how->add(Sprite::frame("present/danpung_2"), {.at = {22, inBox.y}});
    how->add(Label::create(text("maple_text10"), {.size = 16, .bold = true, .color = black}),
             {.at = inBox + Point{13, 0}});
    Node* box = panel->add(NineSlice::frame("present/danpung_backbox", {15, 15, 5, 5}, {size.width - 40, 80}),
                           {.at = {125, 90}});
    leaves = box->add(Label::create("", {.size = 45, .bold = true, .color = yellow, .outline = 3}),
                      {.at = {105, 40}});
}

void MapleEventPopup::refresh() {
    leaves->setText(Util::withCommas(GiftPoint::getMapleCount()));
    if (presents) presents->remove();
    presents = addPanel(this, {400, 420}, {540, 240}, "maple_text2", 200);
    presents->add(Label::create(text("maple_text5"), {.size = 16, .bold = true, .color = black}),
                  {.at = {200, 362}});
    Menu* menu = presents->add(Menu::of(), {.at = {0, 0}});
    for (int slot = 0; slot < GiftPoint::rewards; ++slot) addReward(presents, menu, slot);
}

void MapleEventPopup::addReward(Node* panel, Menu* menu, int slot) {
    const MapleReward& reward = mapleRewards().at(static_cast<size_t>(slot));
    bool isTaken = GiftPoint::getMapleCheck()[static_cast<size_t>(slot)];
    Sprite* box = getEventItemSpriteWithBox(pictureOf(reward), reward.prize.amount, reward.price, isTaken);
    if (GiftPoint::getMapleCount() < reward.price) box->setColor({166, 166, 166});
    MenuItem* item = menu->add(MenuItemCustom::of(box, [=, this] { onClickReward(slot); }));
    item->setScale(0.63f);
    item->setPosition({59 + static_cast<float>(slot % 4) * 94, 290 - static_cast<float>(slot / 4) * 113});
}

void MapleEventPopup::onClickReward(int slot) {
    bool isTaken = GiftPoint::getMapleCheck()[static_cast<size_t>(slot)];
    if (!isTaken && GiftPoint::getMapleCount() >= mapleRewards().at(static_cast<size_t>(slot)).price)
        MapleTradePopup::create(slot)->show(this);
}

bool MapleTradePopup::init(int slot) {
    if (!setUp(PopupType::ThickTitle, {380, 280}, wine)) return false;
    setTitle("maple_text8", 20);
    add(Sprite::frame(pictureOf(mapleRewards().at(static_cast<size_t>(slot)))), {.at = {190, 180}});
    add(Label::create(text("maple_text9"), {.size = 20, .bold = true, .color = black, .box = {350, 0}}),
        {.at = {190, 100}});
    auto trade = [this, slot] {
        Node* parent = getParent();
        hide();
        auto prize = tradeLeaves(slot);
        if (!prize) return notice("systemError");
        SoundManager::getInstance()->playEffect("levelup.mp3");
        PrizePopup::create(Sprite::frame("present/gift_egg_text2"), {*prize},
                           PrizePopup::words(*prize, "maple_text11"))
            ->show(parent);
    };
    addButtons(button("ok", trade), cancelButton(this));
    return true;
}
