#include "Classes/Shop/Trade.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"

#include <algorithm>

// --- paying -------------------------------------------------------------------------------------------

Purse Purse::payingFor(const Item& good, const Department& department) {
    int element = -good.getNo();  // of an egg that is paid with its own stones
    if (department.kind == Department::Eggs && element >= 1 && element <= std::ssize(Item::elementNo))
        return {Stones, Item::elementNo.at(static_cast<size_t>(element - 1))};
    if (department.kind != Department::Diamonds) return {Gold};
    if (good.getMoneyType() == "SOCCER") return {Balls, ItemNo::eventBall};
    return {.kind = Diamonds, .reason = "캐쉬샵 구매"};
}

int Purse::balance() const {
    switch (kind) {
    case Gold: return UserStatus::getMoney();
    case Diamonds: return UserStatus::getCash();
    case WarMoney: return WarManager::getWarMoney();
    default: return Item::getItemInfo(item);
    }
}

bool Purse::pay(int64_t cost) const {
    if (cost > balance()) return false;
    int price = static_cast<int>(cost);
    Reason why(reason ? reason : Reason::now());
    switch (kind) {
    case Gold: return UserStatus::updateMoney(-price);
    case Diamonds: return UserStatus::updateCash(-price);
    case WarMoney: return WarManager::updateWarMoney(-price);
    default: return Item::updateUserItemByNo(item, -price);
    }
}

// --- buying -------------------------------------------------------------------------------------------

// Eggs of which nobody knows beforehand who will hatch.
struct SurpriseEgg {
    int item;
    std::vector<int> dragons;
};
static const SurpriseEgg surprises[] = {{319, {87, 88, 89, 90, 91}},
                                        {320, {81, 82, 83, 84, 85, 86, 169, 170, 171, 172, 176, 177}}};

static std::optional<std::string> giveEggs(const Item& good, int count, bool& raisedHonor) {
    auto add = [&](int dragon) {
        EggChange change = updateEgg(dragon, count);
        raisedHonor = change == EggHonor;
        return change != EggFailed;
    };
    auto surprise = std::ranges::find(surprises, good.getNo(), &SurpriseEgg::item);
    if (surprise == std::end(surprises)) {
        if (!add(good.getRate())) return {};
        return good.getName();
    }
    const Dragon* dragon = Dragon::getDragon(pick(surprise->dragons));
    if (!dragon || !add(dragon->getNo())) return {};
    return dragon->getName();
}

// Goods with which the collection book learns of a dragon, whatever they are in the catalogue.
static constexpr std::pair<int, int> bookGoods[] = {{315, 34}, {317, 54}, {318, 68}};

static std::optional<std::string> give(const Item& good, int count, bool& raisedHonor) {
    constexpr int joker = 316;
    bool given = false;
    for (auto [item, dragon] : bookGoods)
        if (item == good.getNo()) updateDragonBook(1, dragon);
    if (good.getTypeStr() == "EGG") return giveEggs(good, count, raisedHonor);
    if (good.getNo() == joker) given = Card::updateUserCard(0, count);
    else if (good.getNo() == goods::allElements)
        given = std::ranges::all_of(Item::elementNo,
                                    [=](int stone) { return Item::updateUserItemByNo(stone, count); });
    else if (good.getStatus() == "BUNDLE")
        given = Item::updateUserItemByNo(good.getfRate(), count * good.getRate());
    else given = Item::updateUserItemByNo(good.getNo(), count);
    return given ? std::optional(good.getName()) : std::nullopt;
}

// Whatever a list of goods may say.
static bool isForSale(const Item& good, const Purse& purse) {
    const std::string& seller = good.getSellerType();
    return !seller.empty() && (purse.kind != Purse::Gold || (seller != "ETC" && good.getTypeStr() != "ETC"));
}

std::optional<std::string> trade::purchase(const Item& good, int count, int64_t price, const Purse& purse) {
    bool raisedHonor = false;
    db::Scope scope;
    auto bought = give(good, count, raisedHonor);
    if (!bought || !purse.pay(price) || !scope.commit()) return {};
    if (raisedHonor) screenHooks.honorReached(Honor::ofEggs);
    return bought;
}

std::optional<std::string> trade::buy(const Item& good, int count, int64_t unitPrice, const Purse& purse) {
    if (!isForSale(good, purse)) return {};
    return purchase(good, count, unitPrice * count, purse);
}

bool trade::sell(const Department& department, int no, int count) {
    Item::List owned = goods::owned(department);
    auto held = std::ranges::find(owned, no, [](const Item* item) { return item->getNo(); });
    if (held == owned.end() || (*held)->getCount() < count) return false;
    int64_t gold = std::min<int64_t>(int64_t{(*held)->getPrice()} * count, INT32_MAX);
    db::Scope scope;
    return Item::updateUserItemByNo(no, -count) && UserStatus::updateMoney(static_cast<int>(gold)) &&
           scope.commit();
}
