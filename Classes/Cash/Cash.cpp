#include "Classes/Cash/Cash.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Services.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/events.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"
#include "engine/java/device.h"

#include <algorithm>

static const Screen screen{"Cash", [](int friendNo) { return Cash::createScene(friendNo); }};

// What the packs cost, by the market's currency.
static const std::array<const char*, 6>& prices() {
    using Prices = std::array<const char*, 6>;
    static constexpr Prices dollars{"0.99", "1.99", "4.99", "9.99", "19.99", "29.99"},
        won{"1,000", "2,000", "5,000", "10,000", "20,000", "30,000"},
        rupiah{"9,000", "18,000", "45,000", "90,000", "180,000", "270,000"},
        zloty{"2,99", "5,99", "14,99", "29,99", "59,99", "89,99"};
    const Market& market = Market::current();
    if (market.name == "INDONESIA") return rupiah;
    if (market.name == "POLAND") return zloty;
    if (market.isSmall) return dollars;
    return device::language() == device::Korean || market.name == "TSTORE" ? won : dollars;
}

Scene* Cash::createScene(int friendNo) { return Scene::of(create(friendNo)); }

bool Cash::init(int friendTo) {
    if (!Layer::init()) return false;
    friendNo = friendTo;
    setBackKeyEnabled(true);
    add(Sprite::file("cash_bg.jpg"), {.at = getContentSize().middle()});
    add(Sprite::frame("language/cash_charge"), {.at = {400, 437}});
    Menu* packs = add(Menu::of(), {.at = {0, 0}});
    addPacks(packs);

    auto exit = packs->add(MenuItemCustom::create("common/exit_1", goBack));
    exit->setPosition({width() - 5 - exit->width() / 2, height() - 5 - exit->height() / 2});
    if (device::language() == device::Korean) {
        add(Label::create(text("settlement"), {.size = 16, .bold = true, .outline = 2}),
            {.at = {400, 5}, .anchor = {0.5f, 0}});
        auto showPage = [] {
            EventManager::showFullscreenWebviewNotic(services::address("web") + "refund.php", true);
        };
        if (tellsOfRefunds())
            packs->add(MenuItemCustom::create("intro/bt_question", showPage),
                       {.at = {790, 10}, .anchor = {1, 0}});
    }
    InAppPurchase::onSettled = [shop = WeakRef<Cash>(this)](const InAppPurchase::Settled& settled) {
        Ref<Cash> open = shop.get();
        if (!open || !open->isRunning()) return false;
        open->onSettled(settled);
        return true;
    };
    once(0.1, [this] { askForEvents(); });
    return true;
}

void Cash::goBack() { Director::get().pop(fade(0.3)); }

void Cash::addPacks(Menu* packs) {
    for (int pack = 0; pack < std::ssize(gemPacks); ++pack) addPack(packs, pack);
    showEventImages();
    events::listen(this, "double_offer_lasts", [this] {
        isDouble = true;
        showEventImages();
    });
}

Node* Cash::goldMark(int gold) {
    return Label::create("+" + Util::withCommas(gold),
                         {.size = 15, .bold = true, .color = {255, 220, 90}, .outline = 2});
}

void Cash::addPack(Menu* packs, int index) {
    const GemPack& pack = gemPacks[static_cast<size_t>(index)];
    auto box = packs->add(MenuItemCustom::create("common/item_box", [=, this] { onClickCashItem(index); }));
    float wide = box->width(), high = box->height();
    box->setPosition({400 + static_cast<float>(index % 3 - 1) * (wide + 82),
                      311 - static_cast<float>(index / 3) * (high + 17)});

    box->add(Sprite::frame("shop/icon_dia"), {.at = {8, high - 12}, .z = 1});
    box->add(Sprite::frame(format("shop/cash_%d", index + 1)), {.at = {wide / 2 - 4, high / 2 - 2}});
    box->add(Label::create(Util::withCommas(pack.diamonds), {.size = 20, .bold = true, .color = black}),
             {.at = {wide / 2, high - 16}});
    Node* plate = box->add(Sprite::frame("shop/number_box"), {.at = {wide / 2, 20}});
    const std::string& market = Market::current().name;
    auto price =
        plate->add(PictureLabel::create(prices()[static_cast<size_t>(index)], "fonts/shop_money.fnt"),
                   {.at = plate->getContentSize().middle(), .scale = 0.8f});
    if (market != "INDONESIA" && market != "TSTORE") {
        bool isBehind = market == "POLAND";
        Node* unit = isBehind ? static_cast<Node*>(Label::create("zł", {.size = 20, .bold = true}))
                              : Sprite::frame("language/icon_money_unit");
        plate->add(unit, {.at = {isBehind ? plate->width() - unit->width() / 2 - 5 : 16, 19}});
        // A long price gives way to it.
        price->setScale(std::min(0.8f, (plate->width() - unit->width() - 16) / price->width()));
        float middle = plate->width() / 2, half = price->width() * price->getScale() / 2;
        Rect taken = unit->getBoundingBox();
        price->setX(isBehind ? std::min(middle, taken.x - half - 3)
                             : std::max(middle, taken.right() + half + 3));
    }
    if (pack.gold && !friendNo) box->add(goldMark(pack.gold), {.at = {35, 46}, .anchor = {0, 0.5f}});

    Node* twice = doubled[static_cast<size_t>(index)] = box->add(Node::create(), {.at = {0, 0}, .z = 2});
    twice->add(Sprite::frame("shop/cash_x2"), {.at = {10, high - 10}});
    twice->add(Sprite::frame("shop/cash_line"), {.at = {wide / 2 + 5, high - 21}});
    twice->add(Sprite::frame(format("shop/cash_number%d", index + 1)),
               {.at = {wide - 10, high - 50}, .anchor = {1, 0.5f}});
}

// --- events -----------------------------------------------------------------------------------------------

void Cash::askForEvents() {
    request(this, "cashEvent.php", {}, [this](const Reply& reply) { readEvents(reply); },
            {.failed = [this] { tell(wordFor("networkError"), goBack); }, .loading = false, .says = false});
}

void Cash::readEvents(const Reply& reply) {
    isDouble = reply.integer("event") && !InAppPurchase::isDoubleUsed();
    eventItem = reply.integer("chooEvent") ? InAppPurchase::harvestGift
              : reply.integer("xmasEvent") ? InAppPurchase::winterGift
              : reply.integer("event2")    ? ItemNo::eventBall
                                           : 0;
    showEventImages();
}

// What is for a friend is neither doubled nor comes with a present.
void Cash::showEventImages() {
    for (size_t i = 0; i < gemPacks.size(); ++i) {
        bool isTwice = isDouble && !friendNo;
        doubled[i]->setVisible(isTwice);
        if (presents[i]) presents[i]->remove();
        presents[i] = nullptr;
        if (friendNo || eventItem < InAppPurchase::harvestGift || !gemPacks[i].presents) continue;
        Node* box = doubled[i]->getParent();
        Node* badge = box->add(
            Sprite::frame(eventItem == InAppPurchase::harvestGift ? "shop/cash_choosuk" : "shop/cash_xmas"),
            {.at = {box->width() + 10, box->height() - (isTwice ? 75.0f : 50.0f)},
             .anchor = {1, 0.5f},
             .z = 3});
        badge->add(
            Label::create(std::to_string(gemPacks[i].presents), {.size = 18, .bold = true, .color = black}),
            {.at = badge->getContentSize().middle() + Point{13, -2}});
        presents[i] = badge;
    }
}

// --- buying -----------------------------------------------------------------------------------------------

void Cash::onClickCashItem(int pack) {
    if (isAsking) return;
    ask(questionFor(pack), whileAlive(this, [=, this] { afterSave(this, [=, this] { buy(pack); }); }));
}

std::string Cash::questionFor(int pack) const {
    return friendNo ? text("askGiftPurchase", gemPacks[static_cast<size_t>(pack)].diamonds)
                    : text(format("askPurchase%d", pack + (isDouble ? 7 : 1)));
}

// Two taps are one purchase. Then the store's own window is in front, and whatever comes of it, the next tap
// counts.
void Cash::buy(int pack) {
    isAsking = Market::current().name != "UPLUS";
    once(0.3, [=, this] {
        if (!pay(pack)) onSettled({InAppPurchase::Settled::Failed});
    });
    once(3, [this] { isAsking = false; });
}

bool Cash::pay(int pack) {
    Purchase purchase{.kind = pack, .friendNo = friendNo};
    if (!friendNo) purchase.isDouble = isDouble, purchase.eventItem = eventItem;
    return InAppPurchase::buyCashItem(purchase);
}

std::string Cash::wordFor(const char* key) const { return text(key); }

void Cash::tell(std::string_view message, std::function<void()> then) {
    Alert* alert = Alert::create("", message);
    auto close = [=, then = std::move(then)] {
        alert->hide();
        if (then) then();
    };
    alert->setMenuItems(MenuItemRounded::create(wordFor("ok"), ButtonColor::Go, close));
    alert->show(this);
}

void Cash::onSettled(const InAppPurchase::Settled& settled) {
    using enum InAppPurchase::Settled::Outcome;
    isAsking = false;
    if (settled.outcome == Cancelled || settled.outcome == Failed) {
        const char* title = settled.outcome == Failed ? "inapp_error" : "inapp_cancel";
        return Alert::create(text(title), settled.words())->show(this);
    }
    if (settled.outcome == Sent) return tell(settled.words());
    if (settled.isDouble) isDouble = false, showEventImages();
    std::vector<Reward> gain;
    if (settled.outcome == Credited) gain.push_back({Reward::Diamonds, 0, settled.credited});
    showPrizes(gain, settled.words(), [count = settled.eventItems] {
        if (count) noticeText(text("gemPurchased3", count));
    });
}
