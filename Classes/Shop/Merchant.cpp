#include "Classes/Shop/Merchant.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/FriendlyRate.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>

namespace merchant {

Item::List offered() {
    Item::List goods = Item::getWSItems(Item::WSItemType::Offered);
    if (Market::current().name == "INDONESIA")
        std::erase_if(goods, [](const Item* good) { return good->getNo() >= 322 && good->getNo() <= 325; });
    return goods;
}

Item::List wanted() {
    Item::List items = Item::getWSItems(Item::WSItemType::Wanted);
    std::erase_if(items, [](const Item* item) { return item->getCount() < item->getSellCount(); });
    return items;
}

Purse payingFor(const Item& good) {
    const std::string& money = good.getMoneyType();
    if (money == "GOLD") return {.kind = Purse::Gold, .reason = "방랑 상인 구매"};
    if (money == "CASH") return {.kind = Purse::Diamonds, .reason = "방랑상인 구매"};
    return {.kind = Purse::Things, .item = std::atoi(money.c_str())};
}

int64_t priceOf(const Item& good, int count) {
    return int64_t{good.getPrice()} * count / std::max(1, good.getBuyCount());
}

int64_t worthOf(const Item& owned, int count) {
    int price = owned.getSellPrice() ? owned.getSellPrice() : owned.getPrice();
    return int64_t{price / 4} * count / std::max(1, owned.getSellCount());
}

// One level at most at a time, and nothing beyond the last.
static bool befriend(int points) {
    Ref<FriendlyRate> mine = FriendlyRate::getMyRate(), last = FriendlyRate::getMaxLevelData();
    if (!mine || !last) return false;
    points = std::min(points, last->getRate() - mine->getRate());
    if (points <= 0) return true;
    bool isNext = mine->getRate() + points >= mine->getTargetRate();
    return FriendlyRate::updateMyRate(mine->getLevel() + isNext, points);
}

std::optional<Bargain> buy(const Item& good, int count) {
    Reason reason("방랑 상인");
    int friendship = good.getfRate() * count;
    if (count <= 0 || good.getBuyCount() <= 0 || count % good.getBuyCount() != 0) return {};
    db::Scope scope;
    auto name = trade::purchase(good, count, priceOf(good, count), payingFor(good));
    if (!name || !befriend(friendship) || !scope.commit()) return {};
    return Bargain{*name, friendship};
}

std::optional<Bargain> sell(const Item& owned, int count) {
    int friendship = owned.getfRate() / 2 * count;
    if (count <= 0 || owned.getSellCount() <= 0 || count % owned.getSellCount() != 0) return {};
    Item::List items = wanted();
    auto held = std::ranges::find(items, owned.getNo(), [](const Item* item) { return item->getNo(); });
    if (held == items.end() || (*held)->getCount() < count) return {};
    db::Scope scope;
    auto gold = static_cast<int>(std::min<int64_t>(worthOf(owned, count), INT32_MAX));
    bool isGiven = Item::updateUserItemByNo(owned.getNo(), -count, "방랑 상인");
    Reason reason("방랑 상인 판매");
    if (!isGiven || !UserStatus::updateMoney(gold) || !befriend(friendship) || !scope.commit()) return {};
    return Bargain{owned.getName(), friendship};
}

}  // namespace merchant
