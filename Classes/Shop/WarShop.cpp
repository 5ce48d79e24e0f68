#include "Classes/Shop/WarShop.h"

#include "Classes/Common/Follow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/LoginManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"

#include <algorithm>

static const Screen screen{"WarShop", WarShop::createScene};

bool WarShop::init() {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("BGM/shop.mp3", true);
    add(Sprite::file("war_shop_bg.jpg"), {.at = getContentSize().middle()});
    Node* panel = add(Sprite::frame("shop/main_bg"), {.at = {width() - 8, 14}, .anchor = {1, 0}, .z = 1});
    add(Sprite::frame("war/war_shop"),
        {.at = {width() - 8 - panel->width() / 2, 14 + panel->height() + 12}, .z = 1});
    Node* moneyBox =
        add(Sprite::frame("war/money_box"), {.at = {6, height() - 27}, .anchor = {0, 0.5f}, .z = 1});
    Node* diamondBox = add(Sprite::frame("shop/dia_box"),
                           {.at = {11 + moneyBox->width(), height() - 27}, .anchor = {0, 0.5f}, .z = 1});
    auto balance = [this](Node* box) { return addBalance(box, {box->width() - 15, box->height() / 2}); };
    follow(this, [money = balance(moneyBox), diamonds = balance(diamondBox)] {
        money->setText(Util::withCommas(WarManager::getWarMoney()));
        diamonds->setText(Util::withCommas(UserStatus::getCash()));
    });

    Menu* menu = add(Menu::of(), {.at = {0, 0}, .z = 1});
    exit = MenuItemCustom::create("common/exit_2", [] { Screens::open("WarWorldmap", fade(0.3)); });
    menu->add(exit.get(), {.at = {width() - 5, height() - 5}, .anchor = {1, 1}});
    menu->add(MenuItemCustom::create("language/bt_cashcharge", [] { Screens::push("Cash", fade(0.3)); }),
              {.at = {6, height() - 58}, .anchor = {0, 1}});
    addKeeper();
    addGrid();
    showItems(false);
    say(text("warShopComment"));
    return true;
}

// --- the goods --------------------------------------------------------------------------------------------

static bool isDrink(const Item& good) { return good.getStatus() == "Temp"; }

Purse WarShop::payingFor(const Item& good) {
    constexpr int forDiamonds = 91;
    if (isDrink(good) || good.getNo() == forDiamonds)
        return {.kind = Purse::Diamonds, .reason = "전쟁 아이템 구매"};
    return {.kind = Purse::WarMoney};
}

Node* WarShop::coinOf(const Item& good) {
    return Sprite::frame(payingFor(good).kind == Purse::Diamonds ? "shop/icon_dia" : "war/icon_money");
}

Amount WarShop::amountOf(const Item& good) {
    return {.most = std::min(trade::mostAtOnce, payingFor(good).balance() / std::max(1, good.getPrice()))};
}

bool WarShop::isOffered(const Item& good) {
    static constexpr struct {
        int item, lastPlace;  // from 0
    } ofTheBest[] = {{250, 0}, {251, 9}, {252, 9}};
    auto limit = std::ranges::find(ofTheBest, good.getNo(), [](auto& one) { return one.item; });
    return limit == std::end(ofTheBest) || WarManager::getInstance()->ranking <= limit->lastPlace;
}

void WarShop::deal(const Item& good, int count) {
    Reason reason("전쟁 샵");
    Purse purse = payingFor(good);
    bool isForDiamonds = purse.kind == Purse::Diamonds;
    int64_t price = priceOf(good, count);
    if (!trade::exchange(good, count, price, purse))
        return say(isForDiamonds ? text("itemShopCommentNotDiamond", good.getName()) : text("shopNpcMsg3"));
    if (isDrink(good)) WarMissionManager::updateMissionCountAtIdx(WarMissionManager::Drinks, count);
    say(text(isForDiamonds ? "itemShopCommentBuyDiamond" : "itemShopCommentBuyMoney", good.getName(),
             Util::withCommas(price)));
    updateUserWarProgress(this);
    if (isForDiamonds) LoginManager::save({}, {.quiet = true, .says = false});  // the war record lacks them
}
