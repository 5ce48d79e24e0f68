/*
 * Checks the travelling trade with the merchant, where goods change hands in whole bundles and
 * buying raises the friendship. The good is first found in what the merchant offers or wants, then
 * dealt in, and gold, items and friendship are compared with their values before. A refused deal
 * must leave them unchanged.
 */
#include "Classes/Model/Player/FriendlyRate.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Shop/Merchant.h"
#include "tests/support/sample_world.h"

namespace {

using Merchant = SampleWorld;

// Gives null when the number is not in the list, which the tests also use to show that something
// is no longer wanted.
Ref<Item> find(const Item::List& list, int no) {
    for (const Ref<Item>& item : list)
        if (item->getNo() == no) return item;
    return nullptr;
}

int friendship() { return FriendlyRate::getMyRate()->getRate(); }

TEST_F(Merchant, DealsInWholeBundlesAndBecomesAFriend) {
    ASSERT_TRUE(player::setGold(1000));
    Ref<Item> apple = find(merchant::offered(), 1);
    ASSERT_TRUE(apple);
    int bundle = apple->getBuyCount(), price = apple->getPrice();
    // With a bundle of one, any count would be whole and the refusal below would prove nothing.
    ASSERT_GT(bundle, 1);
    EXPECT_FALSE(merchant::buy(*apple, bundle + 1));
    auto bought = merchant::buy(*apple, 2 * bundle);
    ASSERT_TRUE(bought);
    // Friendship counts single pieces while the price is for a bundle, so two bundles cost only
    // twice the price.
    EXPECT_EQ(bought->friendship, 2 * bundle * apple->getfRate());
    EXPECT_EQ(friendship(), bought->friendship);
    EXPECT_EQ(UserStatus::getMoney(), 1000 - 2 * price);
    // The largest count of whole bundles up to 99, so that only the price can be the reason to
    // refuse; bundles of 10 would give 90.
    EXPECT_FALSE(merchant::buy(*apple, 99 / bundle * bundle)) << "too dear";
    EXPECT_EQ(UserStatus::getMoney(), 1000 - 2 * price);
    EXPECT_EQ(friendship(), bought->friendship);
}

TEST_F(Merchant, TakesOnlyWhatThePlayerHas) {
    ASSERT_TRUE(player::have(1, 9));
    Ref<Item> apple = find(merchant::wanted(), 1);
    ASSERT_TRUE(apple);
    int gold = UserStatus::getMoney(), bundle = apple->getSellCount();
    // The first whole number of bundles above the nine held; with bundles of 5 that is 10.
    EXPECT_FALSE(merchant::sell(*apple, 9 / bundle * bundle + bundle));
    EXPECT_FALSE(merchant::sell(*apple, bundle - 1));
    ASSERT_TRUE(merchant::sell(*apple, bundle));
    EXPECT_EQ(UserStatus::getMoney(), gold + apple->getSellPrice() / 4);
    EXPECT_FALSE(find(merchant::wanted(), 1)) << "less than a bundle is left";
}

TEST_F(Merchant, ThingsAreMoneyToo) {
    constexpr int egg = 323, fireStone = 13;
    ASSERT_TRUE(FriendlyRate::getMyRate());
    // One point below the highest level, so that the purchase would go past it if nothing held it
    // back.
    ASSERT_TRUE(FriendlyRate::updateMyRate(1, FriendlyRate::getMaxLevelData()->getRate() - 1));
    Ref<Item> good = find(merchant::offered(), egg);
    ASSERT_TRUE(good);
    // player::have() adds to what is there, so the difference is given to end up one stone short.
    ASSERT_TRUE(player::have(fireStone, good->getPrice() - 1 - Item::getItemInfo(fireStone)));
    EXPECT_FALSE(merchant::buy(*good, 1));
    // The eggs are counted under the good's getRate(), not under its own number.
    EXPECT_EQ(Item::getMyItemEggCnt(good->getRate()), 0);
    ASSERT_TRUE(player::have(fireStone));
    EXPECT_TRUE(merchant::buy(*good, 1));
    EXPECT_EQ(Item::getMyItemEggCnt(good->getRate()), 1);
    EXPECT_EQ(Item::getItemInfo(fireStone), 0);
    EXPECT_EQ(friendship(), FriendlyRate::getMaxLevelData()->getRate()) << "and no further";
}

}  // namespace
