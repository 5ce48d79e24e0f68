/*
 * Plays the shop's screen by taps and reads the result from the texts shown, the player's money
 * and the stored counters. It builds on the fixture that gives the player gold and goods, and
 * opens the shop over the world map. Expected amounts rest on the apple's full price of 240.
 */
#include "Classes/Common/Items/ItemShop.h"
#include "Classes/Common/Screens.h"
#include "engine/draw/label.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "tests/Shop/shopper.h"

namespace {

class ShopTest : public Shopper {
protected:
    void open(UserNeeds needs = UserNeeds::Food) {
        openShop(PlaceAtSeeStatus::Worldmap, needs, {});
        advance(0.5);
    }
};

TEST_F(ShopTest, OpensWhereTheNeedIs) {
    for (auto [needs, seen] : {std::pair{UserNeeds::Food, "Meadow apple"},
                               {UserNeeds::Energy, "Energy drink"},
                               {UserNeeds::Cure, "Cure"},
                               {UserNeeds::Eggs, "Water egg"}}) {
        open(needs);
        see(seen);
    }
    // The last department opened was the one for eggs, where nothing can be sold.
    gone("language/bt_itemsell");
}

TEST_F(ShopTest, ArrowsGoRoundAndGoodsAreBoughtAndSold) {
    have(5000);
    // Makes another food the cheap one, so that the apple keeps its full price.
    Item::updateFoodSaleDate(4, 1);
    open();
    tap("Meadow apple");
    constexpr Point fewer{345, 297}, more{475, 297};
    see("Fills up earth dragons.");
    // Going below 1 wraps round to the most that can be paid: 5000 / 240 gives 20, for 4,800. The
    // next tap on the other arrow wraps back to 1.
    tap(fewer);  // from 1 to all that 5000 can pay
    see("20");
    see("4,800");
    tap(more);
    gone("4,800");
    tap(more);
    see("480");
    tap("language/bt_buy");
    see("Meadow apple: yours!");
    see("4,520");

    tap("language/bt_itemsell");
    see("x2");
    tap("Meadow apple");
    tap("language/bt_sell");
    see("a good deal");
    // One apple is sold for 60, on top of the 4,520 left.
    see("4,580");
}

TEST_F(ShopTest, TheFoodOfTheDayIsCheap) {
    // Enough for the reduced price of 120 but one short of the full 240, which is what the
    // purchase asks for.
    have(239);
    Item::updateFoodSaleDate(1, 2);
    open();
    see("language/sale2");
    see("120");
    tap("Meadow apple");
    tap("language/bt_buy");
    advance(0.5);
    EXPECT_EQ(UserStatus::getMoney(), 239) << "only for who could pay the full price";
    have(240);
    advance(0.5);  // it is offered still, and now for sale
    tap("language/bt_buy");
    advance(0.5);
    EXPECT_EQ(UserStatus::getMoney(), 120);
}

TEST_F(ShopTest, TenVisitsWithoutBuyingAreWindowShopping) {
    auto done = [] { return db::value("test", "SELECT sum(Q_CURRENT) FROM TB_QUESTS WHERE Q_NO = 42", -1); };
    int before = done();
    for (int visit = 1; visit <= 9; ++visit) {
        open();
        // Replacing the scene ends the visit, and by then it has been counted.
        Director::get().replace(Scene::of(Layer::create()));
        advance(0.1);
        EXPECT_EQ(settings::get("EYESHOPPING", 0), visit);
    }
    EXPECT_EQ(done(), before);
    open();
    Director::get().replace(Scene::of(Layer::create()));
    advance(0.1);
    // The default of -1 tells a counter set back to 0 from one that is missing. The tenth visit
    // resets it and moves the quest on by one.
    EXPECT_EQ(settings::get("EYESHOPPING", -1), 0);
    EXPECT_EQ(done(), before + 1);
}

}  // namespace
