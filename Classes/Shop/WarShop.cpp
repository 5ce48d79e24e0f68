#include "Classes/Shop/WarShop.h"

#include "Classes/Common/Follow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"
#include "Classes/Session/LoginManager.h"

#include <algorithm>

static const Screen screen{"WarShop", WarShop::createScene};

bool WarShop::init(int realm) {
    if (!setUp("war_shop_bg.jpg", "war/war_shop", {"WarWorldmap", realm})) return false;
    PictureLabel *money = addBalanceBox("war/money_box", 6), *diamonds = addBalanceBox("shop/dia_box", 211);
    follow(this, [money, diamonds] {
        showBalance(money, WarManager::getWarMoney());
        showBalance(diamonds, UserStatus::getCash());
    });
    add(Menu::of(), {.at = {0, 0}, .z = 1})
        ->add(MenuItemCustom::create("language/bt_cashcharge", [] { Screens::push("Cash", fade(0.3)); }),
              {.at = {6, height() - 58}, .anchor = {0, 1}});
    showItems(false);
    say(text("warShopComment"));
    return true;
}

// --- the goods --------------------------------------------------------------------------------------------

static bool isDrink(const Item& good) { return good.getStatus() == "Temp"; }

Purse WarShop::payingFor(const Item& good) {
    if (isDrink(good) || good.getNo() == ItemNo::energyDrink)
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

void WarShop::trade(const Item& good, int count) {
    Reason reason("전쟁 샵");
    Purse purse = payingFor(good);
    bool isForDiamonds = purse.kind == Purse::Diamonds;
    int64_t price = priceOf(good, count);
    if (!trade::purchase(good, count, price, purse))
        return say(isForDiamonds ? text("itemShopCommentNotDiamond", good.getName()) : text("shopNpcMsg3"));
    if (isDrink(good)) WarMissionManager::updateMissionCountAtIdx(WarMissionManager::Drinks, count);
    say(text(isForDiamonds ? "itemShopCommentBuyDiamond" : "itemShopCommentBuyMoney", good.getName(), price));
    updateUserWarProgress(this);
    if (isForDiamonds) LoginManager::save({}, inBackground);  // the war record lacks them
}
