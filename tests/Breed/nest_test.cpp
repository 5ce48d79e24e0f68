#include "Classes/Breed/Breeding.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/scene/scene.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre, testing::IsEmpty;

// Has a main dragon of fire, and others to choose from.
class Nest : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }

    // Gives its tag.
    static int own(int species, int level = 20) {
        EXPECT_TRUE(player::own(species, level));
        return Dragon::getMyDragons().front()->getTag();
    }
    static std::vector<int> species(const std::vector<Ref<Dragon>>& dragons) {
        std::vector<int> all;
        for (const Dragon* dragon : dragons) all.push_back(dragon->getNo());
        return all;
    }
    void showMap() {
        Scene* scene = Scene::of(Layer::create());
        scene->firstChild()->add(Screens::createPiece("BreedLayer", nullptr));
        Director::get().replace(scene);
        advance(0.1);
    }
};

TEST_F(Nest, ParentsAreGrownAndOfTwoElements) {
    EXPECT_THAT(breeding::firstParents(), IsEmpty());
    constexpr int light = 17, darkness = 18, water = 2, hero = 1, rare = 23, barred = 71;
    for (int no : {water, light, darkness, hero, rare, barred}) own(no);
    own(darkness, 19);
    EXPECT_THAT(species(breeding::firstParents()), ElementsAre(barred, hero, darkness, light));
    EXPECT_THAT(species(breeding::secondParents(*Dragon::getDragon(light))),
                ElementsAre(barred, darkness, water));
    EXPECT_THAT(species(breeding::secondParents(*Dragon::getDragon(hero))), ElementsAre(darkness, water));
    ASSERT_TRUE(Dragon::setVisibleDragon(0));
    EXPECT_THAT(breeding::firstParents(), IsEmpty()) << "somebody must stay with the player";
}

TEST_F(Nest, ChildrenTakeAfterTheirParents) {
    constexpr int light = 17, darkness = 18, water = 2, hero = 1;
    struct {
        int first, second;
        bool special;
        std::vector<std::pair<int, int>> children;  // from that chance on
    } const cases[] = {
        {light, water, false, {{0, light}, {14, light}, {15, water}, {29, water}, {30, 1002}, {99, 1002}}},
        {darkness, water, false, {{0, darkness}, {30, 2002}}},
        {light, darkness, false, {{30, 2017}, {64, 2017}, {65, 1018}}},
        {darkness, light, false, {{30, 1018}, {65, 2017}}},
        {hero, water, false, {{0, water}, {15, water}}},
        {light, hero, false, {{15, light}}},
        {light, water, true, {{0, light}, {30, 1002}}},
        {72, 76, true, {{0, 97}, {99, 97}}},
        {76, 71, true, {{50, 98}}},
        {light, 76, true, {{50, 99}}},
        {light, 76, false, {{50, 1076}}},
    };
    for (auto& [first, second, special, children] : cases)
        for (auto [chance, child] : children)
            EXPECT_EQ(
                breeding::offspring(*Dragon::getDragon(first), *Dragon::getDragon(second), special, chance),
                child)
                << first << " and " << second << " at " << chance;
}

TEST_F(Nest, WaitingCostsTimeOrDiamonds) {
    for (auto [seconds, price] : {std::pair{0, 1}, {1799, 1}, {1800, 2}, {10800, 7}, {21600, 13}})
        EXPECT_EQ(breeding::priceFor(seconds), price) << seconds;
    EXPECT_EQ(Util::hoursLeft(7509), "2'05'09''");
    Breed* breed = Breed::create();
    breed->time = static_cast<int>(Clock::seconds()) + 100;
    EXPECT_EQ(breeding::left(*breed), 10800) << "a device whose clock is slow";
    breed->special = 1;
    EXPECT_EQ(breeding::left(*breed), 21600);
}

TEST_F(Nest, TwoDragonsAreChosenAndTheirEggIsPaid) {
    constexpr Point candidate{182, 56}, secondPlace{561, 260};
    own(2);
    own(17);
    ASSERT_TRUE(UserStatus::updateCash(10 - UserStatus::getCash(), "test"));
    showMap();
    events::tell("dragon_nest_tapped");
    settle();
    tap(secondPlace);  // there is no first one yet
    tap(candidate);
    gone("First dragon");
    tap(secondPlace);
    advance(0.5);
    tap(candidate);
    gone("Second dragon");
    tap("language/bt_breed");
    see("have an egg?");
    tap("OK");
    gone("language/bt_breed");
    see("2'59'");

    events::tell("dragon_nest_tapped");
    see("language/bt_breed2");
    advance(1.5);
    tap("language/bt_breed2");
    see("Price in diamonds: 6");
    tap("OK");
    see("It is the egg of");
    tap("OK");
    EXPECT_EQ(UserStatus::getCash(), 4);
    EXPECT_EQ(Item::getUserItem(ItemType::Egg).size(), 1u);
    EXPECT_FALSE(getDragonBreed());
    gone("breed/ani_breeding");
}

TEST_F(Nest, TheServerKnowsWhenTheEggIsThere) {
    int start = static_cast<int>(Clock::seconds());
    ASSERT_TRUE(updateDragonBreed(own(17), own(2), start, 0));
    showMap();
    Clock::set(start + 10801);
    see("SUCCESS");
    for (auto [late, accepted] : {std::pair{120, false}, {118, true}}) {
        server::reply("dragon_breed/breed_time_check.php",
                      "{\"result\":-1,\"time\":" + std::to_string(Clock::seconds() - late) + "}");
        events::tell("dragon_nest_tapped");
        see(accepted ? "It is the egg of" : "a little more time");
        tap("OK");
        EXPECT_EQ(getDragonBreed() == nullptr, accepted);
    }
}

// The record is gone too, so that others can follow.
TEST_F(Nest, WithoutAParentThereIsNoEgg) {
    ASSERT_TRUE(updateDragonBreed(own(17), 99999, 1, 0));
    ASSERT_TRUE(UserStatus::updateCash(10, "test"));
    int before = UserStatus::getCash();
    EXPECT_EQ(breeding::finish(5).state, breeding::Result::NoParents);
    EXPECT_EQ(UserStatus::getCash(), before);
    EXPECT_FALSE(getDragonBreed());
    EXPECT_THAT(Item::getUserItem(ItemType::Egg), IsEmpty());
}

}  // namespace
