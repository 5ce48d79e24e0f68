#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/UserProfile.h"
#include "Classes/Common/Items/LevelPopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"
#include "tests/support/full_table.h"
#include "tests/support/game.h"

namespace {

// Plays on the world map, with one young dragon of fire.
class StatusBar : public GameTest {
protected:
    void SetUp() override {
        start();
        giveDragon(3);
        Screens::open("Worldmap", {});
        advance(1);
    }
    template<class... A> static void store(db::Sql sql, const A&... values) {
        ASSERT_TRUE(db::exec("test", sql, values...));
    }
    static Dragon* dragon() { return Dragon::getVisibleDragon(); }
};

TEST_F(StatusBar, ShowsWhateverChanges) {
    see("Mina");
    see("10/10");
    gone("worldmap/dragon_s");
    ASSERT_TRUE(UserStatus::updateMoney(12450));
    UserStatus::getInstance()->setHealth(-4);
    store("UPDATE TB_MYDRAGONS SET D_LEVEL = 37, D_FOOD = 0");
    advance(0.1);
    see("12,450");
    see("6/10");
    see("37");
    see("worldmap/dragon_s1");
    advance(182);
    see("7/10");

    // An hour after the cure the dragon is well.
    dragon()->updateDFood(50);
    dragon()->updateDStun(1);
    ASSERT_TRUE(Dragon::updateCure(dragon()->getTag(), 1, static_cast<int>(Clock::seconds()) - 3590));
    see("worldmap/dragon_s2");
    gone("worldmap/dragon_s1");
    advance(3);
    EXPECT_EQ(dragon()->getStun(), 1);
    advance(12);
    EXPECT_EQ(dragon()->getStun(), 0);
    gone("worldmap/dragon_s2");
}

// What stands in the way is asked about one after the other, in this order.
TEST_F(StatusBar, DragonIsCaredForBeforeItGoes) {
    constexpr int cure = 16, energyDrink = 91, snack = 51, meal = 3;
    Ref<Scene> map = Director::get().running();
    auto bar = map->firstChild()->child<UserProfile>(2);
    auto needs = [&](const char* question) {
        ASSERT_EQ(bar->checkDragonStatus(PlaceAtSeeStatus::Worldmap), question != nullptr);
        if (!question) return;
        see(question);
        tap("OK");
        advance(0.5);
    };
    store("UPDATE TB_MYDRAGONS SET D_FOOD = 0, D_STUN = 1");
    UserStatus::getInstance()->setHealth(-10);

    needs("is hungry, and you have nothing that it eats");
    see("Meadow apple");
    Director::get().replace(map);
    settle();
    for (auto [food, fed] : {std::pair{snack, 50}, {meal, 100}}) {
        store("UPDATE TB_MYDRAGONS SET D_FOOD = 0");
        ASSERT_TRUE(Item::updateUserItemByNo(food, 1, "test"));
        needs("Your dragon is hungry");
        EXPECT_EQ(dragon()->getFood(), fed);
        EXPECT_TRUE(Item::getUserItem(ItemType::Food).empty());
    }
    for (int item : {energyDrink, cure}) ASSERT_TRUE(Item::updateUserItemByNo(item, 1, "test"));
    {
        FullTable log("TB_USE_LOG2");
        needs("You are tired");
        EXPECT_EQ(UserStatus::getHealth(), 0) << "the drink is still there";
        tap("OK");
        advance(0.5);
    }
    needs("You are tired");
    EXPECT_EQ(UserStatus::getHealth(), 10);
    needs("is hurt. Use the cure?");
    EXPECT_EQ(dragon()->getStun(), 0);
    for (int item : {energyDrink, cure}) EXPECT_EQ(Item::getItemInfo(item), 0);
    needs(nullptr);
}

TEST_F(StatusBar, AnotherDragonTakesTheMainPlace) {
    int first = dragon()->getTag();
    ASSERT_TRUE(Dragon::addDragon(5) && Dragon::addDragon(8));
    store("INSERT INTO TB_DRAGON_BREED (DRAGON_TAG1, DRAGON_TAG2, BREED_TIME) VALUES (?, ?, 0)", first + 1,
          99);
    Screens::openWindow("StatPopup");
    advance(1);
    constexpr Point newest{431, 324}, breeding{431, 240};
    tap(breeding);
    see("waiting for its egg");
    tap("OK");
    advance(0.5);
    EXPECT_EQ(dragon()->getTag(), first);
    tap(newest);
    see(dragon()->getName());
    EXPECT_EQ(dragon()->getTag(), first + 2);

    tap({481, 240});
    gone("common/icon_elemen");
}

TEST_F(StatusBar, AnItemAtHandOpens) {
    constexpr int potion = 17;
    ASSERT_TRUE(Item::updateUserItemByNo(potion, 1, "test"));
    std::string name = Item::getItemByNo(potion)->getName();
    Screens::openWindow("StatPopup");
    advance(1);
    tap(Point{333, 407});
    see(name);
}

TEST_F(StatusBar, NewLevelIsShownAndThenTheStoryGoesOn) {
    bool wentOn = false;
    auto change = LevelChange::apply(LevelType::Fight, 1, 2, 5);
    ASSERT_TRUE(change);
    EXPECT_EQ(dragon()->getLevel(), 2);
    LevelPopup::create(*change, [&] { wentOn = true; })->show(windowHost());
    see("Your dragon has grown!");
    tap("OK");
    EXPECT_TRUE(wentOn);
    gone("Your dragon has grown!");
    store("UPDATE TB_MYDRAGONS SET D_LEVEL = 1");
    EXPECT_FALSE(LevelChange::apply(LevelType::Down));
}

}  // namespace
