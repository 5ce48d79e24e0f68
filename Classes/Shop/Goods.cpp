#include "Classes/Shop/Goods.h"

#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/base/clock.h"
#include "engine/files/settings.h"

#include <algorithm>
#include <cstdlib>

const Department departments[5] = {
    {Department::Food, "common/top_food", "food_mall.jpg", "음식 샵", "foodShopWelcomeComment",
     ItemType::Food, ItemType::Food},
    {Department::Gems, "common/top_gem", "gem_mall.jpg", "젬 샵", "gemShopComment", ItemType::Gem,
     ItemType::Gem},
    {Department::Accessories, "common/top_item", "item_mall.jpg", "아이템 샵", "itemShopComment",
     ItemType::Accessory, ItemType::AccessoryTotal},
    {Department::Eggs, "common/top_egg", "egg_mall.jpg", "에그 샵", "eggShopComment", ItemType::Egg},
    {Department::Diamonds, "common/top_dia", "cash_mall.jpg", "캐쉬 샵", "cashShopComment", ItemType::Etc},
};

namespace goods {

// --- the food of the day ------------------------------------------------------------------------------

Item::FoodSale foodOfTheDay() {
    if (Item::getFoodSaleDate() == Util::today())
        if (auto sale = Item::getFoodSaleData()) return *sale;
    Item::FoodSale sale{pick(saleFoods), roll(10) < 3 ? 2 : 1};
    Item::updateFoodSaleDate(sale.no, sale.amount);
    return sale;
}

int discountOf(const Item::FoodSale& sale) { return sale.amount == 2 ? 50 : 25; }

// --- accessories --------------------------------------------------------------------------------------

// The settings keep since when the present ones are there, and their numbers: "1400000000|22|27".
static Item::List accessoriesOfTheHour() {
    constexpr auto key = "SHOPITEMNUMBER";
    constexpr int64_t hours = 10800;
    std::vector<std::string> stored = Util::strSplit(settings::get(key, ""), "|");
    int64_t now = Clock::seconds(), start = stored.empty() ? 0 : std::atoll(stored[0].c_str());
    Item::List goods;
    if (!stored.empty() && std::abs(now - start) < hours) {  // the clock may have been set back
        for (size_t i = 1; i < stored.size(); ++i)
            if (Item* item = Item::getItemByNo(std::atoi(stored[i].c_str()));
                item && item->getSellerType() == "ACC")
                goods.push_back(item);
        return goods;
    }
    start += (now - start) / hours * hours;
    goods = Item::getShopItem(ItemType::Accessory);
    std::string text = std::to_string(start);
    for (Item* item : goods) text += "|" + std::to_string(item->getNo());
    settings::set(key, text);
    settings::flush();
    return goods;
}

// --- what only some may buy ---------------------------------------------------------------------------

static bool isDone(int mission) {
    const Quest* quest = Quest::getQuest(mission);
    return quest && quest->current >= quest->total;
}

static bool isHidden(int no) {
    const GameManager* game = GameManager::getInstance();
    switch (no) {
    case 315: return !isDone(49);
    case 316: return ScenarioManager::getMyScenarioStatus() <= 19;
    case 317: return !isDone(55);
    case 362: return !isDone(56);
    case 318:
    case 361: return Market::current().isSmall;
    case 392:
    case 393: return !Market::current().isSmall || !game->event;
    default: return false;
    }
}

Item::List offered(const Department& department) {
    if (department.kind == Department::Accessories) return accessoriesOfTheHour();
    Item::List items = Item::getShopItem(department.offers);
    if (department.kind == Department::Diamonds)
        std::erase_if(items, [](const Item* item) { return isHidden(item->getNo()); });
    return items;
}

Item::List owned(const Department& department) {
    return department.takes ? Item::getUserItem(*department.takes) : Item::List{};
}

}  // namespace goods
