#include "Classes/Model/Item/Chests.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Reward.h"
#include "Classes/Model/Player/SkyStory.h"

const ChestRules& ChestRules::of(Chests::Victory victory) {
    static const ChestRules all[] = {
        {"defeatTower",
         "tower/reward",
         {35, 75, 5},
         {50, 125, 10},
         {5, 20, 5},
         3,
         2,
         {{1, {220, 243, 244}},
          {1, {223, 255, 256}},
          {1, {224, 259, 260}},
          {1, {228, 271, 272}},
          {1, {229, 275, 276}}},
         "메가 코브라 보상",
         "메가 코브라 보상 다시뽑기"},
        {"defeatSlayer",
         "skypalace/reward",
         {35, 75, 5},
         {50, 125, 10},
         {5, 20, 5},
         3,
         2,
         {{5, {217, 231, 232}}, {1, {218, 235, 236}}, {2, {219, 239, 240}}, {4, {226, 267, 268}}},
         "슬레이어 전투보상",
         "슬레이어 전투보상 다시뽑기"},
        {"defeatSlayer",
         "skypalace/lockReward",
         {75, 150, 5},
         {100, 225, 10},
         {5, 15, 5},
         5,
         1,
         {{1, {221, 247, 248}}, {5, {222, 251, 252}}, {1, {225, 263, 264}}, {2, {230, 279, 280}}},
         "슬레이어 전투보상",
         "슬레이어 전투보상 다시뽑기"},
    };
    return all[victory];
}

// --- a prize ----------------------------------------------------------------------------------------------

std::string ChestPrize::name() const {
    if (kind == Egg) return Dragon::getDragon(value)->getName();
    return text(kind == Rubies ? "rubyAmount" : "sky_palace_pullcost_normal", int{value});
}

std::vector<Reward> ChestPrize::gain() const {
    if (kind == Rubies) return {};
    if (kind == Egg) return {{Reward::Egg, value}};
    return {{Reward::Item, skyStory::coin, value}};
}

// --- three chests -----------------------------------------------------------------------------------------

static int draw(const ChestRules::Range& range) {
    int drawn = randomInt(range.least, range.most);
    return drawn - drawn % range.step;
}

static int drawEgg(const ChestRules& rules) {
    const auto& [usual, rarer, rarest] = drawWeighted(rules.clutches).eggs;
    int rarity = roll(84);
    return rarity < 64 ? usual : rarity < 80 ? rarer : rarest;
}

Chests Chests::fill(Victory victory) {
    const ChestRules& rules = ChestRules::of(victory);
    ChestPrize coins{ChestPrize::Coins, draw(rules.coins)},
        moreCoins{ChestPrize::MoreCoins, draw(rules.moreCoins)},
        rubies{ChestPrize::Rubies, draw(rules.rubies)}, egg{ChestPrize::Egg, drawEgg(rules)};
    int luck = roll(10);
    if (luck == 3) return {victory, roll(10) < rules.eggsInTen ? egg : rubies, {coins, moreCoins}};
    const ChestPrize& third = roll(7) < rules.eggsInOther ? egg : rubies;
    if (luck < 3) return {victory, moreCoins, {coins, third}};
    return {victory, coins, {moreCoins, third}};
}

ChestPrize Chests::second() const {
    int eggs = ChestRules::of(victory).eggsInOther;
    bool isRare = others[1].kind == ChestPrize::Egg;
    return others[isRare ? roll(5 + eggs) >= 5 : roll(2)];
}
