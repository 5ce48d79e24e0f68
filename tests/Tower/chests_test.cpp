#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Chests.h"
#include "Classes/Model/Item/Item.h"
#include "tests/support/sample_world.h"

#include <algorithm>
#include <gmock/gmock.h>
#include <set>

namespace {

using testing::ElementsAre;

using ChestRulesTest = SampleWorld;

TEST_F(ChestRulesTest, HoldWhatTheVictoryIsWorth) {
    struct Case {
        Chests::Victory victory;
        std::set<int> coins, moreCoins, rubies;  // the least and the most
        std::vector<int> rareEggs, elsewhere;
    };
    const Case cases[] = {{Chests::Tower, {35, 75}, {50, 120}, {5, 20}, {244, 276}, {217, 221}},
                          {Chests::Slayer, {35, 75}, {50, 120}, {5, 20}, {232, 268}, {220, 221}},
                          {Chests::SealedSlayer, {75, 150}, {100, 220}, {5, 15}, {248, 280}, {217, 220}}};
    for (const Case& c : cases) {
        std::array<std::set<int>, 5> drawn;
        std::array<int, 5> won{};
        int eggsBeside = 0;
        for (int i = 0; i < 20000; ++i) {
            Chests chests = Chests::fill(c.victory);
            ++won[chests.won.kind];
            eggsBeside += chests.others[1].kind == ChestPrize::Egg;
            for (const ChestPrize& prize : {chests.won, chests.others[0], chests.others[1]})
                drawn[prize.kind].insert(prize.value);
            std::vector<int> kinds{chests.won.kind, chests.others[0].kind, chests.others[1].kind};
            std::ranges::sort(kinds);
            EXPECT_THAT(kinds, ElementsAre(ChestPrize::Coins, ChestPrize::MoreCoins, testing::Gt(2)));
            int second = chests.second().kind;
            EXPECT_TRUE(second == chests.others[0].kind || second == chests.others[1].kind);
        }
        auto ends = [](const std::set<int>& all) { return std::set{*all.begin(), *all.rbegin()}; };
        EXPECT_EQ(ends(drawn[ChestPrize::Coins]), c.coins);
        EXPECT_EQ(ends(drawn[ChestPrize::MoreCoins]), c.moreCoins);
        EXPECT_EQ(ends(drawn[ChestPrize::Rubies]), c.rubies);
        for (int egg : c.rareEggs) EXPECT_TRUE(drawn[ChestPrize::Egg].contains(egg)) << egg;
        for (int egg : c.elsewhere) EXPECT_FALSE(drawn[ChestPrize::Egg].contains(egg)) << egg;
        EXPECT_NEAR(won[ChestPrize::Coins], 12000, 500);
        EXPECT_NEAR(won[ChestPrize::MoreCoins], 6000, 500);
        EXPECT_NEAR(eggsBeside, 18000 * (c.victory == Chests::SealedSlayer ? 1 : 2) / 7, 200);
        EXPECT_NEAR(won[ChestPrize::Egg], c.victory == Chests::SealedSlayer ? 1000 : 600, 200);
    }
}

TEST_F(ChestRulesTest, BecomeThePlayersButForRubies) {
    constexpr int coin = 401, egg = 220;
    for (ChestPrize prize : {ChestPrize{ChestPrize::Coins, 35}, ChestPrize{ChestPrize::Rubies, 5},
                             ChestPrize{ChestPrize::Egg, egg}})
        for (Reward& gain : prize.gain()) EXPECT_TRUE(gain.give());
    EXPECT_EQ(Item::getItemInfo(coin), 35);
    EXPECT_TRUE(haveEgg(egg));
}

}  // namespace
