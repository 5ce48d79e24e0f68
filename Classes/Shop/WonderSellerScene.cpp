#include "Classes/Shop/WonderSellerScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/FriendlyRate.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Shop/Merchant.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"
#include "engine/ui/progress.h"

#include <algorithm>

static const Screen screen{"WonderSellerScene", WonderSellerScene::createScene};

static constexpr Color thankful{255, 150, 140};
static constexpr auto font = "fonts/shop_money.fnt";

bool WonderSellerScene::init() {
    if (!setUp("bangrang_mall.jpg", "shop/bangrang_shop", "Worldmap")) return false;
    gold = addBalanceBox("common/gold_box", 6);
    diamonds = addBalanceBox("shop/dia_box", 211);
    gauge = add(Sprite::frame("language/bangrang_favor_bg"), {.at = {125, 125}, .z = 1});
    auto toggle = MenuToggle::of(Sprite::frame("language/bt_itemsell"), Sprite::frame("language/bt_itembuy"),
                                 [this] { onClickTradeTypeBtn(); });
    add(Menu::of(toggle), {.at = {6 + toggle->width() / 2, height() - 80}, .z = 1});
    follow(this, [this] { showBalances(); });
    showItems(false);
    greet();
    return true;
}

// --- the player's balances, and friendship ----------------------------------------------------------------

void WonderSellerScene::showBalances() {
    showBalance(gold, UserStatus::getMoney());
    showBalance(diamonds, UserStatus::getCash());
    if (const FriendlyRate* rate = FriendlyRate::getMyRate()) return setFrdRateBar(*rate);
    // Something is wrong with the game's data: they are loaded again at the next start.
    once(2, [] {
        settings::set("lastUpdTime", "0");
        settings::flush();
        Screens::open("Intro", fade(1));
    });
}

void WonderSellerScene::setFrdRateBar(const FriendlyRate& rate) {
    const FriendlyRate* last = FriendlyRate::getMaxLevelData();
    int third = std::max(1, last ? last->getLevel() / 3 : 1);
    int look = rate.getLevel() <= third ? 1 : rate.getLevel() <= 2 * third ? 2 : 3;
    gauge->removeChildren();
    gauge->add(Sprite::frame(format("shop/bangrang_favor_icon%d", look)),
               {.at = {-5, gauge->height() / 2}, .z = 1});
    auto bar = gauge->add(ProgressBar::frame(format("shop/bangrang_favor_gauge%d", look)),
                          {.at = gauge->getContentSize().middle()});
    bar->setPercentage(100 * static_cast<float>(rate.getRate()) /
                       static_cast<float>(std::max(1, rate.getTargetRate())));
    std::string words = Util::withCommas(rate.getRate()) + " / " + Util::withCommas(rate.getTargetRate());
    auto points =
        gauge->add(PictureLabel::create(words, font),
                   {.at = gauge->getContentSize().middle() + Point{101, 15}, .anchor = {1, 0.5f}, .z = 1});
    constexpr float room = 94;  // beside the gauge's name
    points->setScale(std::min(0.7f, room / points->width()));
}

void WonderSellerScene::greet() {
    static constexpr int upTo[] = {500, 1000, 1500, 1800, 2000};
    const FriendlyRate* rate = FriendlyRate::getMyRate();
    auto level = std::ranges::lower_bound(upTo, rate ? rate->getRate() : 0) - upTo + 1;
    std::string name = GameManager::getInstance()->getUserNick();
    say(text(format("wonderSellerWelcome%d", static_cast<int>(level)), name, name, name));
}

void WonderSellerScene::onClickTradeTypeBtn() {
    isSelling = !isSelling;
    say(text(isSelling ? "shopNpcMsg2" : "shopNpcMsg1"));
    showItems(false);
}

// --- the goods --------------------------------------------------------------------------------------------

Item::List WonderSellerScene::listGoods() { return isSelling ? merchant::wanted() : merchant::offered(); }

int64_t WonderSellerScene::priceOf(const Item& good, int count) {
    return isSelling ? UserStatus::gainOf(merchant::worthOf(good, count)) : merchant::priceOf(good, count);
}

Node* WonderSellerScene::coinOf(const Item& good) {
    Purse purse = merchant::payingFor(good);
    if (isSelling || purse.kind == Purse::Gold) return Sprite::frame("shop/icon_gold");
    if (purse.kind == Purse::Diamonds) return Sprite::frame("shop/icon_dia2");
    const Item* money = Item::getItemByNo(purse.item);
    Sprite* coin = money ? getItemSpriteMedium(*money) : Sprite::frame("shop/icon_gold");
    coin->setScale(0.5f);
    return coin;
}

Amount WonderSellerScene::amountOf(const Item& good) {
    int bundle = std::max(1, isSelling ? good.getSellCount() : good.getBuyCount());
    int bundles = isSelling ? good.getCount() / bundle
                            : merchant::payingFor(good).balance() / std::max(1, good.getPrice());
    return {.least = bundle, .most = bundle * std::min(bundles, trade::mostAtOnce / bundle), .step = bundle};
}

void WonderSellerScene::onChosen(const Item& good, bool isPossible) {
    constexpr Color refusing{255, 90, 80};
    if (!isPossible) return say(text(isSelling ? "shopNpcMsg4" : "shopNpcMsg3"), refusing);
    Purse purse = merchant::payingFor(good);
    // Who takes things for money tells how many the player has.
    say(purse.kind == Purse::Things ? fillText(good.getComment(), {Util::withCommas(purse.balance())})
                                    : good.getComment());
}

void WonderSellerScene::trade(const Item& good, int count) {
    if (!isSelling && merchant::payingFor(good).balance() < merchant::priceOf(good, count))
        return notice(merchant::payingFor(good).kind == Purse::Diamonds ? "cardTradeErrorMsg1"
                                                                        : "notEnoughGold");
    auto done = isSelling ? merchant::sell(good, count) : merchant::buy(good, count);
    if (!done && isSelling) notice("warningMsg2");
    if (!done) return;  // a bag without room for the goods has said so
    say(text(isSelling ? "shopItemSellDone" : "shopItemBuyDone", done->name) + "\n" +
            text("friendlyRateIncrease", done->friendship),
        thankful);
}
