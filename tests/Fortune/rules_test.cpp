#include "Classes/Fortune/CardSets.h"
#include "Classes/Fortune/CodePrize.h"
#include "Classes/Fortune/Cure.h"
#include "Classes/Fortune/EggRecipes.h"
#include "Classes/Fortune/Enchanting.h"
#include "Classes/Fortune/Prophecy.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Player/UserStatus.h"
#include "desktop/player.h"
#include "engine/base/clock.h"
#include "engine/files/settings.h"
#include "tests/support/sample_world.h"

#include <algorithm>
#include <gmock/gmock.h>
#include <set>

namespace {

using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

// What the fortune teller makes of things, without her house.
class FortuneRules : public SampleWorld {
protected:
    static void haveEggs(std::initializer_list<int> eggs) {
        for (int egg : eggs) ASSERT_NE(updateEgg(egg, 1), EggFailed) << egg;
    }
    static void haveCards(std::initializer_list<int> cards) {
        for (int card : cards) ASSERT_TRUE(Card::updateUserCard(card, 1)) << card;
    }
    static int eggCount(int egg) { return Item::getMyItemEggCnt(egg); }
    static std::vector<int> numbersOf(const Item::List& items) {
        std::vector<int> numbers;
        for (const Item* item : items) numbers.push_back(item->getNo());
        return numbers;
    }
};

// --- eggs -------------------------------------------------------------------------------------------------

TEST_F(FortuneRules, EachRecipeIsKnownOnceInAnyOrder) {
    std::set<std::array<int, 3>> known;
    for (const EggRecipe& recipe : eggs::recipes()) {
        auto sorted = recipe.eggs;
        std::ranges::sort(sorted);
        EXPECT_TRUE(known.insert(sorted).second) << recipe.result;
        EXPECT_EQ(eggs::recipeFor(sorted), &recipe);
    }
    EXPECT_THAT(known, SizeIs(320));
    EXPECT_EQ(eggs::recipeFor({1, 2, 3}), nullptr);
    const EggRecipe& stored = eggs::hints()[118];  // places in the list are stored
    EXPECT_THAT(stored.eggs, ElementsAre(20, 3, 15));
    EXPECT_EQ(stored.result, 26);
}

TEST_F(FortuneRules, ThreeEggsBecomeAnother) {
    haveEggs({21, 22, 19});
    auto outcome = eggs::combine({19, 22, 21});
    ASSERT_TRUE(outcome && outcome->recipe);
    EXPECT_EQ(outcome->egg, 1);
    EXPECT_EQ(eggCount(1), 1);
    for (int egg : {21, 22, 19}) EXPECT_EQ(eggCount(egg), 0);
    EXPECT_EQ(getDragonBook(1, 1), 1);
    EXPECT_FALSE(eggs::combine({19, 22, 21})) << "they are gone";
    EXPECT_EQ(eggCount(1), 1);
}

TEST_F(FortuneRules, OtherEggsAreLostOrGiveASurprise) {
    int surprises = 0;
    for (int i = 0; i < 40; ++i) {
        haveEggs({1, 2, 3});
        auto outcome = eggs::combine({1, 2, 3});
        ASSERT_TRUE(outcome);
        EXPECT_FALSE(outcome->recipe);
        surprises += outcome->egg != 0;
    }
    EXPECT_GT(surprises, 5);
    EXPECT_LT(surprises, 35);
}

// --- cards ------------------------------------------------------------------------------------------------

Ref<Card> card(int no, std::vector<int> dragons) {
    Ref<Card> card = Card::create();
    card->no = no;
    card->dragons = std::move(dragons);
    return card;
}

TEST_F(FortuneRules, CardsBelongTogetherByTheirDragon) {
    Ref<Card> joker = card(0, {0}), one = card(1, {1}), other = card(2, {1}), two = card(3, {1, 2}),
              reversed = card(4, {2, 1}), foreign = card(5, {7});
    struct {
        Card::List cards;
        int dragon;
    } const cases[] = {
        {{one, other, two}, 1},      {{two, reversed, one}, 1},  {{two, reversed, card(6, {2, 1})}, 1},
        {{reversed, two, joker}, 2}, {{one, other, foreign}, 0}, {{one, foreign, joker}, 0},
        {{joker, one, joker}, 1},    {{joker, joker, two}, 0},   {{joker, joker, joker}, 0},
    };
    for (auto& [cards, dragon] : cases) EXPECT_EQ(cards::dragonOf(cards), dragon) << &cards - &cases[0].cards;
}

TEST_F(FortuneRules, AJokerGoesInTwice) {
    Ref<Card> joker = card(0, {0}), plain = card(1, {1});
    joker->count = plain->count = 5;
    EXPECT_TRUE(cards::canJoin(*joker, {joker}));
    EXPECT_FALSE(cards::canJoin(*joker, {joker, joker}));
    EXPECT_FALSE(cards::canJoin(*plain, {plain}));
    joker->count = 1;
    EXPECT_FALSE(cards::canJoin(*joker, {joker}));
}

TEST_F(FortuneRules, ThreeCardsBecomeACapsule) {
    haveCards({1, 39});
    EXPECT_THAT(cards::partnersOf(*Card::getCard(1)), IsEmpty());
    haveCards({31, 40});
    Card::List three{Card::getCard(1)};
    for (const Ref<Card>& partner : cards::partnersOf(*three[0])) three.push_back(partner);
    ASSERT_THAT(three, SizeIs(3));
    Item* capsule = cards::combine(three);
    ASSERT_TRUE(capsule);
    EXPECT_EQ(capsule->getRate(), 1);
    EXPECT_EQ(Item::getItemInfo(capsule->getNo()), 1);
    EXPECT_THAT(Card::getUserCards(), SizeIs(1));
}

TEST_F(FortuneRules, CardsWithoutACapsuleStay) {
    ASSERT_TRUE(db::exec("test", "UPDATE TB_CARD SET D_NOS = '9999' WHERE CARD_NO IN (1, 2, 3)"));
    haveCards({1, 2, 3});
    EXPECT_EQ(cards::combine({Card::getCard(1), Card::getCard(2), Card::getCard(3)}), nullptr);
    EXPECT_THAT(Card::getUserCards(), SizeIs(3));
}

// --- enchanting -------------------------------------------------------------------------------------------

TEST_F(FortuneRules, EnchantingHasItsPriceAndItsChance) {
    constexpr int juice = 189, bowl = 150;
    struct {
        int thing, material, price, chance, result;
    } const cases[] = {
        {5, 5, 500, 50, 6},
        {6, 5, 2000, 23, 7},
        {7, 7, 4500, 28, 37},
        {37, 37, 8000, 25, 38},
        {161, 5, 32000, 3, 162},
        {167, 167, 32000, 17, 168},
        {juice, bowl, 10000, 100, 191},
        {190, 152, 20000, 100, 195},
        {199, 156, 40000, 100, 204},
        {200, 302, 80000, 100, 304},
    };
    for (auto [no, material, price, chance, result] : cases) {
        const Item& thing = *Item::getItemByNo(no);
        EXPECT_EQ(enchanting::priceOf(thing), price) << no;
        EXPECT_EQ(enchanting::chanceOf(thing, material), chance) << no;
        EXPECT_EQ(enchanting::resultOf(thing, material), result) << no;
    }
}

TEST_F(FortuneRules, OnlyWhatGoesTogetherIsOffered) {
    for (int item : {5, 6, 8, 162, 189, 190, 148, 152, 302, 304}) ASSERT_TRUE(player::have(item));
    EXPECT_THAT(numbersOf(enchanting::improvable()), ElementsAre(5, 6, 8, 189, 190));
    struct {
        int thing;
        std::vector<int> materials;
    } const cases[] = {{5, {5}}, {6, {5, 6}}, {189, {148, 152}}, {190, {152}}, {200, {302}}};
    for (auto& [thing, materials] : cases)
        EXPECT_EQ(numbersOf(enchanting::materialsFor(*Item::getItemByNo(thing))), materials) << thing;
}

TEST_F(FortuneRules, EnchantingTakesAllOrNothing) {
    constexpr int juice = 189, bowl = 150, drink = 191;
    Ref<Item> thing = Item::getItemByNo(juice);
    ASSERT_TRUE(player::have(juice) && player::have(bowl) && player::setGold(9999));
    EXPECT_FALSE(enchanting::enchant(*thing, bowl));
    EXPECT_EQ(Item::getItemInfo(juice), 1);
    ASSERT_TRUE(player::setGold(10000));
    auto outcome = enchanting::enchant(*thing, bowl);
    ASSERT_TRUE(outcome && outcome->isBetter);
    EXPECT_EQ(UserStatus::getMoney(), 0);
    for (auto [item, left] : {std::pair{juice, 0}, {bowl, 0}, {drink, 1}})
        EXPECT_EQ(Item::getItemInfo(item), left);
}

// A gem of the seventh grade leaves ten stones behind, a better one twenty, a lesser one none.
TEST_F(FortuneRules, BrokenGemsLeaveStones) {
    constexpr int bloodStone = 210;
    for (auto [gem, stones] : {std::pair{48, 0}, {166, 10}, {167, 20}}) {
        bool broke = false;
        for (int attempt = 0; attempt < 100 && !broke; ++attempt) {
            ASSERT_TRUE(player::setGold(32000) && player::have(gem, 2));
            int before = Item::getItemInfo(bloodStone);
            auto outcome = enchanting::enchant(*Item::getItemByNo(gem), gem);
            ASSERT_TRUE(outcome);
            broke = !outcome->isBetter;
            if (broke) EXPECT_EQ(Item::getItemInfo(bloodStone) - before, stones) << gem;
        }
        EXPECT_TRUE(broke) << gem;
    }
}

// --- healing ----------------------------------------------------------------------------------------------

TEST_F(FortuneRules, AnHourInBedCostsGold) {
    ASSERT_TRUE(player::own(3));
    Ref<Dragon> dragon = Dragon::getMyDragons().front();
    dragon->updateDStun(1);
    ASSERT_TRUE(player::setGold(cure::price - 1));
    EXPECT_FALSE(cure::begin(dragon->getTag()));
    EXPECT_FALSE(Dragon::getMyDragons().front()->getCure());
    ASSERT_TRUE(player::setGold(cure::price));
    EXPECT_TRUE(cure::begin(dragon->getTag()));
    EXPECT_EQ(UserStatus::getMoney(), 0);
    int64_t now = Clock::seconds();
    constexpr int day = 86400;  // by which the clock is set back: the hour begins anew
    for (auto [later, isHurt] :
         {std::pair{3590, true}, {-day, true}, {3590 - day, true}, {3600 - day, false}}) {
        Clock::set(static_cast<double>(now + later));
        Dragon::updateCured();
        EXPECT_EQ(Dragon::getMyDragons().front()->getStun() != 0, isHurt) << later;
    }
}

// As it is after the player has signed in again.
TEST_F(FortuneRules, OnlyARestWithoutABeginningIsOver) {
    ASSERT_TRUE(player::own(3));
    Ref<Dragon> dragon = Dragon::getMyDragons().front();
    dragon->updateDStun(1);
    for (bool isResting : {false, true}) {
        ASSERT_TRUE(Dragon::updateCure(dragon->getTag(), isResting, 0));
        Dragon::updateCured();
        EXPECT_EQ(Dragon::getMyDragons().front()->getStun() == 0, isResting);
    }
}

// --- codes ------------------------------------------------------------------------------------------------

TEST_F(FortuneRules, CodesGiveWhatTheyPromise) {
    ASSERT_TRUE(::EggPiece::updateEggPieceData());  // as each start of the game does
    struct {
        const char* type;
        int reward, count;
        const char* promise;
        std::function<int()> held;
        int gained;
    } const cases[] = {
        {"E", 3, 2, "egg of", [] { return eggCount(3); }, 2},
        {"M", 3, 1, "egg of", [] { return eggCount(3); }, 1},
        {"M", 0, 1, "Mystery egg", [] { return eggCount(0); }, 1},
        {"I", 17, 3, "", [] { return Item::getItemInfo(17); }, 3},
        {"G", 0, 500, "500 gold", UserStatus::getMoney, 500},
        {"C", 0, 5, "5 diamonds", UserStatus::getCash, 5},
        {"P", 2, 3, "Sea shell 3", [] { return Item::loadEggPiece(2, 3); }, 1},
        {"Z", 3003, 0, "", [] { return static_cast<int>(Dragon::getMyDragons().size()); }, 1},
    };
    for (auto& [type, reward, count, promise, held, gained] : cases) {
        CodePrize prize = CodePrize::of(type, reward, count);
        EXPECT_EQ(prize.whyNot(), nullptr) << type;
        EXPECT_THAT(prize.promise(), testing::HasSubstr(promise));
        int before = held();
        EXPECT_TRUE(prize.take()) << type;
        EXPECT_EQ(held() - before, gained) << type << reward;
    }
    EXPECT_EQ(Dragon::getMyDragons().front()->getNo(), 1003);
    EXPECT_EQ(Dragon::getMyDragons().front()->getCapsule(), 1);
    EXPECT_TRUE(CodePrize::of("X", 1, 1).whyNot());
    EXPECT_TRUE(CodePrize::of("I", 99999, 1).whyNot());
}

TEST_F(FortuneRules, ADragonOfACodeNeedsItsPlace) {
    constexpr int place = 42;
    CodePrize dragon = CodePrize::of("Z", 1017, 0);
    for (int i = 0; i < 4; ++i) ASSERT_TRUE(player::own(3));
    EXPECT_TRUE(!dragon.whyNot() && dragon.take());
    EXPECT_STREQ(dragon.whyNot(), "cardCodeNoNest");
    ASSERT_TRUE(player::have(place));
    EXPECT_TRUE(!dragon.whyNot() && dragon.take());
    EXPECT_EQ(Item::getItemInfo(place), 0);
    for (int i = 6; i < 50; ++i) ASSERT_TRUE(player::own(3));
    EXPECT_STREQ(dragon.whyNot(), "caveFull");
}

// --- the crystal ball -------------------------------------------------------------------------------------

TEST_F(FortuneRules, TheCrystalBallThinksForHalfAnHour) {
    int64_t begin = Clock::seconds();
    prophecy();
    auto until = [] { return settings::get("fortuneTipTime", 0); };
    EXPECT_EQ(until(), begin + 1800);
    settings::set("fortuneTipCat", "2118");
    std::string hint = prophecy();
    for (int dragon : {20, 15, 26})
        EXPECT_THAT(hint, testing::HasSubstr(Dragon::getDragon(dragon)->getName()));
    Clock::set(static_cast<double>(begin + 2700));
    prophecy();
    EXPECT_EQ(until(), begin + 3600);
    for (const char* thought : {"1", "2999", "499", "2229", "", "9"}) {
        settings::set("fortuneTipCat", thought);
        EXPECT_FALSE(prophecy().empty()) << thought;
    }
}

}  // namespace
