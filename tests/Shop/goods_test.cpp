/*
 * Checks what the shop offers at a given time, market and state of the player, and that a deal
 * moves goods and payment together. The clock, settings and database are set directly, then the
 * goods functions are asked again, so the order of steps within a test matters. Deals go through
 * trade::buy and trade::sell, and their effect is read back from the bag and the purse.
 */
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Player/Quest.h"
#include "engine/base/clock.h"
#include "engine/files/settings.h"
#include "tests/Shop/shopper.h"

#include <gmock/gmock.h>

namespace {

using testing::AllOf, testing::Contains, testing::Not;
constexpr double noon = 1400000400;  // a multiple of three hours later than midnight

TEST_F(Shopper, OneFoodIsCheapEachDay) {
    constexpr int notOnSale = 53;
    Clock::set(noon);
    // A food stored for the current day is returned as it is; a new one is drawn from saleFoods
    // only once the day has changed.
    Item::updateFoodSaleDate(notOnSale, 2);
    EXPECT_EQ(goods::foodOfTheDay().no, notOnSale) << "what was drawn today stays";
    Clock::set(noon + 86400);
    Item::FoodSale sale = goods::foodOfTheDay();
    EXPECT_THAT(goods::saleFoods, Contains(sale.no));
    EXPECT_EQ(goods::foodOfTheDay().no, sale.no);
    // The second number of a sale is its step, not a percentage: 1 takes off 25 percent and 2
    // takes off 50.
    EXPECT_EQ(goods::discountOf({1, 1}), 25);
    EXPECT_EQ(goods::discountOf({1, 2}), 50);
}

TEST_F(Shopper, AccessoriesChangeEveryThreeHours) {
    constexpr int period = 10800;
    // The setting starts with the time the period began, followed by item numbers separated by
    // bars; atoi stops at the first bar.
    auto start = [] { return std::atoi(settings::get("SHOPITEMNUMBER", "").c_str()); };
    Clock::set(noon);
    auto first = offered(Accessories);
    int begin = start();
    EXPECT_EQ(first.size(), 6u);
    // Integer division rounds down to a whole period: 1400000400 becomes 1399993200, which is 7200
    // seconds earlier.
    EXPECT_EQ(begin, static_cast<int>(noon) / period * period);
    // The last second of a period still has the same goods, and the next one has others.
    Clock::set(begin + period - 1);
    EXPECT_EQ(offered(Accessories), first);
    Clock::set(begin + period);
    EXPECT_NE(offered(Accessories), first);
    EXPECT_EQ(start(), begin + period);
    // Periods without a visit are skipped, and the new start is the period's boundary rather than
    // the moment of the visit, 7 seconds later.
    Clock::set(begin + 5 * period + 7);
    offered(Accessories);
    EXPECT_EQ(start(), begin + 5 * period);

    int ring = first.front();
    // A stored list is filtered when it is read: 99999 and 16 drop out and only the ring is left.
    settings::set("SHOPITEMNUMBER", std::to_string(begin + 5 * period) + "|99999|16|" + std::to_string(ring));
    EXPECT_THAT(offered(Accessories), testing::ElementsAre(ring)) << "of what it sells";

    // The stored start now lies eight periods ahead of the clock. It must be replaced, or the
    // goods would stay the same until the clock had caught up.
    Clock::set(begin - 3 * period);
    offered(Accessories);
    EXPECT_EQ(start(), begin - 3 * period) << "the clock was set back";
}

TEST_F(Shopper, SomeGoodsAreForSomePlayers) {
    constexpr int pearlEgg = 318, potions = 392, blackEgg = 315, forMission = 49;
    GameManager* game = GameManager::getInstance();
    EXPECT_THAT(offered(Diamonds), AllOf(Contains(pearlEgg), Not(Contains(potions)), Not(Contains(blackEgg)),
                                         Contains(goods::allElements)));
    // Progress in this quest is what brings the black egg into the offer; the same department
    // lacked it one step before.
    ASSERT_TRUE(db::exec("test", "UPDATE TB_QUESTS SET Q_CURRENT = 1000 WHERE Q_NO = ?", forMission));
    EXPECT_THAT(offered(Diamonds), Contains(blackEgg));

    Market::set("HONGKONG");
    EXPECT_THAT(offered(Diamonds), AllOf(Not(Contains(pearlEgg)), Not(Contains(potions))));
    // The event adds the potions while the market stays the same, so the pearl egg is still
    // missing.
    game->event = 1;
    EXPECT_THAT(offered(Diamonds), AllOf(Not(Contains(pearlEgg)), Contains(potions)));
}

// What the player has afterwards, of which item.
struct Deal {
    const char* name;
    // The good is looked up by its item number, which can be negative, as with the eggs that are
    // paid in stones.
    int department, good, count;
    std::vector<std::pair<int, int>> expected;
    int gold, diamonds;
};

TEST_F(Shopper, DealsGiveWhatTheySay) {
    constexpr int apple = 1, cure = 16, balls = 390, potion = 17;
    // The bag is kept from one deal to the next, so the order of the rows counts. Apples go from 3
    // to 7. Item 12 starts at 45, gets 5 more and pays 40 for two eggs, which leaves 10. Two
    // bundles take 100 of the 120 balls.
    have({{12, 45}, {balls, 120}});
    const Deal deals[] = {
        {"food", Food, apple, 3, {{apple, 3}}, 1000 - 3 * 240, 100},
        {"all that the player has", Food, apple, 4, {{apple, 7}}, 40, 100},
        {"misc", Diamonds, cure, 2, {{cure, 2}}, 1000, 98},
        {"a stone of each kind", Diamonds, goods::allElements, 5, {{11, 5}, {12, 50}, {87, 5}}, 1000, 95},
        {"eggs for stones", Eggs, -2, 2, {{12, 10}}, 1000, 100},
        {"a bundle for balls", Diamonds, 392, 2, {{potion, 10}, {balls, 20}}, 1000, 100},
    };
    for (const Deal& deal : deals) {
        SCOPED_TRACE(deal.name);
        // Gold and diamonds, unlike the bag, are set anew for each deal.
        have(1000, 100);
        const Department& department = departments[deal.department];
        // Taken from the department's full list, since goods::offered() would leave out good 392
        // without the event.
        Item::List goods = Item::getShopItem(department.offers);
        auto good = std::ranges::find(goods, deal.good, [](const Item* item) { return item->getNo(); });
        ASSERT_NE(good, goods.end());
        Purse purse = Purse::payingFor(**good, department);
        EXPECT_EQ(trade::buy(**good, deal.count, (*good)->getPrice(), purse), (*good)->getName());
        for (auto [no, count] : deal.expected) {
            Item::List bag = Item::getUserItem(Item::getItemByNo(no)->getItemType());
            auto held = std::ranges::find(bag, no, [](const Item* item) { return item->getNo(); });
            ASSERT_NE(held, bag.end()) << no;
            EXPECT_EQ((*held)->getCount(), count) << no;
        }
        EXPECT_EQ(UserStatus::getMoney(), deal.gold);
        EXPECT_EQ(UserStatus::getCash(), deal.diamonds);
    }
}

// Nothing is given without being paid, and nothing paid without being there.
TEST_F(Shopper, DealsHappenWholeOrNotAtAll) {
    const Item* apple = Item::getItemByNo(1);
    // One gold less than two apples cost.
    have(240 * 2 - 1);
    EXPECT_FALSE(trade::buy(*apple, 2, 240, {Purse::Gold}));
    EXPECT_TRUE(Item::getUserItem(ItemType::Food).empty());
    EXPECT_EQ(UserStatus::getMoney(), 479);

    have(2000000000, 1000);
    // The price is chosen so that the total passes the range of int: 99 times 21691755 is
    // 2147483745. Wrapped around, it would be negative and look affordable.
    EXPECT_FALSE(trade::buy(*apple, 99, 2147483647 / 99 + 1, {Purse::Gold}));
    EXPECT_FALSE(trade::buy(*Item::getItemByNo(16), 1, 1, {Purse::Gold})) << "only for diamonds";
    EXPECT_FALSE(trade::buy(*Item::getItemByNo(390), 1, 1, {Purse::Diamonds})) << "nowhere for sale";
    EXPECT_EQ(UserStatus::getMoney(), 2000000000);

    have(479);
    have({{1, 2}});
    // Asking for more than is held sells nothing at all, not the two that are there.
    EXPECT_FALSE(trade::sell(departments[Food], 1, 3));
    EXPECT_EQ(UserStatus::getMoney(), 479);
    EXPECT_TRUE(trade::sell(departments[Food], 1, 2));
    // An apple brings 60, a quarter of its price of 240.
    EXPECT_EQ(UserStatus::getMoney(), 479 + 2 * 60);
    EXPECT_FALSE(trade::sell(departments[Food], 1, 1));
}

TEST_F(Shopper, SurpriseEggsTellWhoIsInThem) {
    constexpr int eggHonor = 21;
    std::vector<int> honors;
    screenHooks.honorReached = [&](int honor) { honors.push_back(honor); };
    // Three more are needed to get from 22 to 25. Eight eggs are bought, yet the hook may report
    // the honor only once.
    ASSERT_TRUE(db::exec("test", "UPDATE TB_HONOR SET HONOR_CNT = 22 WHERE HONOR_NO = ?", eggHonor));
    const Item* egg = Item::getItemByNo(319);
    have(0, 1000);
    for (int i = 0; i < 8; ++i) {
        auto name = trade::buy(*egg, 1, 1, {Purse::Diamonds});
        ASSERT_TRUE(name);
        // The name returned is that of what came out, not that of the surprise egg.
        EXPECT_NE(*name, egg->getName());
    }
    int eggs = 0;
    for (const Item* held : Item::getUserItem(ItemType::Egg)) {
        // The bag holds the eggs that were drawn, numbers 87 to 91, and no surprise egg among
        // them.
        EXPECT_THAT(held->getNo(), testing::AllOf(testing::Ge(87), testing::Le(91)));
        eggs += held->getCount();
    }
    EXPECT_EQ(eggs, 8);
    EXPECT_EQ(honors, std::vector{eggHonor}) << "with the third of them";
}

}  // namespace
