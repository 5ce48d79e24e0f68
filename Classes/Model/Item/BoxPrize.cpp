/*
 * Holds the tables of the present boxes, draws prizes from them, and shows or hands over a prize.
 * A box is a list of slots, and each slot yields one prize through drawPrize, which leaves out
 * what the catalogue doesn't know. Drawing stores nothing: the player has a prize only once give
 * has succeeded.
 */
#include "Classes/Model/Item/BoxPrize.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/draw/sprite.h"

#include <map>
#include <numeric>

// Only items and eggs depend on the catalogue. An egg with a dragon is looked up as that dragon;
// one with 0 or below is looked up as an item, just as name and picture do it.
bool BoxPrize::isKnown() const {
    if (kind == Egg && no > 0) return Dragon::getDragon(no);
    // The leading colons are needed, since inside BoxPrize the plain name Item is the enumerator,
    // not the class.
    return (kind != Egg && kind != Item) || ::Item::getItemByNo(no);
}

std::string BoxPrize::name() const {
    std::string number = Util::withCommas(amount);
    switch (kind) {
    case Gold: return number + " " + text("goldUnit");
    case Diamonds: return number + " " + text("diaName");
    case RankPoints: return number + " R.P";
    case Code: return "";
    case Egg:
        if (no > 0) return ::Item::getEggByNo(no)->getName();
        break;
    case Item: break;
    }
    ::Item* item = ::Item::getItemByNo(no);
    // The amount shows only from two on: 3 adds " x 3", 1 adds nothing.
    return (item ? item->getName() : "") + (amount > 1 ? " x " + number : "");
}

Sprite* BoxPrize::picture() const {
    switch (kind) {
    case Gold: return Sprite::frame("item/medium/gold");
    case Diamonds: return Sprite::frame("item/medium/dia");
    case RankPoints: return Sprite::frame("colosseum/icon_ranking_point");
    case Code: return Sprite::frame("fortune/item_code");
    case Egg:
        if (no > 0) return Sprite::frame(Dragon::getEggPicture(no));
        break;
    case Item: break;
    }
    ::Item* item = ::Item::getItemByNo(no);
    return item ? item->getItemSpriteMedium() : nullptr;
}

// Returns whether the prize could be stored. raisedHonor is only ever set here, not cleared, so a
// caller can pass the same flag for several prizes and has to start it at false.
bool BoxPrize::give(bool& raisedHonor) const {
    switch (kind) {
    case Item: return ::Item::updateUserItemByNo(no, amount);
    case Gold: return UserStatus::updateMoney(amount);
    case Diamonds: return UserStatus::updateCash(amount);
    case RankPoints: return amount > 9999 || UserStatus::increaseTotalRankPoint(amount);
    case Code: return true;
    case Egg: break;
    }
    Dragon::EggChange change = Dragon::updateEgg(no, amount);
    raisedHonor |= change == Dragon::EggHonor;
    return change != Dragon::EggFailed;
}

// Unknown numbers go first, then the lines left without a number, so a line stays as long as one
// of its numbers is known. The remaining lines keep their weights: if box 417 were unknown, the
// first slot of box 416 would keep 55, 10 and 5, which add up to 70. If nothing is known, the full
// table is used, so the table must have lines with numbers in them.
BoxPrize drawPrize(const PrizeChances& chances) {
    PrizeChances known = chances;
    for (PrizeChance& chance : known)
        std::erase_if(chance.numbers, [&](int no) { return !BoxPrize{chance.kind, no}.isKnown(); });
    std::erase_if(known, [](const PrizeChance& chance) { return chance.numbers.empty(); });
    const PrizeChance& chance = drawWeighted(known.empty() ? chances : known);
    return {chance.kind, pick(chance.numbers), chance.amount};
}

// --- presents -----------------------------------------------------------------------------------------

namespace {

// The lone 0 names nothing, but it has to be there: drawPrize drops a line that has no numbers.
PrizeChance gold(int weight, int amount) { return {weight, {0}, amount, BoxPrize::Gold}; }
PrizeChance diamonds(int weight, int amount) { return {weight, {0}, amount, BoxPrize::Diamonds}; }
PrizeChance egg(int weight, int dragon, int amount = 1) { return {weight, {dragon}, amount, BoxPrize::Egg}; }
PrizeChance code(int weight, std::vector<int> numbers) {
    return {weight, std::move(numbers), 1, BoxPrize::Code};
}

using Slots = std::vector<PrizeChances>;
const std::vector<int> warDrinks{200, 201, 202, 203, 204};

// Leads to a better box, or to gold.
Slots plain(int betterBox) {
    // Three slots, so three prizes. In a line without a helper the order is weight, numbers,
    // amount.
    return {{{30, {betterBox}}, gold(55, 50000), gold(10, 100000), gold(5, 250000)},
            {{50, {91}, 3}, {50, {159}, 3}},
            {{50, warDrinks, 3}, egg(50, 0)}};
}

// The 23 numbers from 1055 to 1077. As one line of a table they share its weight: 60 among 23 is
// about 2.6 for each.
std::vector<int> cardCodes() {
    std::vector<int> codes(23);
    std::iota(codes.begin(), codes.end(), 1055);
    return codes;
}

// The weights of every slot add up to 100, so each reads as a percentage while the catalogue knows
// all lines; keep that sum when changing one. Plain boxes lead to finer ones: 416 holds 417 in 30
// of 100 cases, and 417 holds 418 in 15 of 100, which makes 4.5 percent for both in a row.
const std::map<int, Slots>& presents() {
    static const PrizeChances bottles{{50, {17}}, {35, {41}}, {15, {15}}},
        care{{40, {18}}, {45, {16}}, {15, {42}}};
    // The extra pair of braces makes this a single slot with nine lines, so such a box yields one
    // prize, not nine.
    static const Slots best{{{10, {309}},
                             {10, {310}},
                             {30, {303}},
                             code(5, {2021}),
                             code(5, {2095}),
                             code(10, {2057}),
                             code(10, {2002}),
                             code(10, {2047}),
                             code(10, {2071})}};
    // Built at the first call and then kept. The shared slots above are copied into it, so they
    // have to be declared before it.
    static const std::map<int, Slots> all{
        {416, plain(417)},
        {419, plain(420)},
        {427, plain(428)},
        {417, {{{15, {418}}, egg(50, 106), {30, {40}}, {5, {158}}}, bottles, care}},
        {420, {{{15, {421}}, egg(50, 227), {30, {302}}, {5, {158}}}, bottles, care}},
        {428,
         {{{20, {429}}, egg(50, 308), {25, {40}}, {5, {158}}},
          {{45, {17}}, {35, {391}}, {15, {15}}, {5, {426}}},
          care}},
        {418,
         {{{5, {206}},
           {5, {207}},
           code(60, cardCodes()),
           code(1, {2053}),
           code(1, {2080}),
           code(7, {2077}),
           code(7, {2095}),
           code(7, {2096}),
           code(7, {2001})}}},
        {421, best},
        {429, best},
        {314,
         {{diamonds(7, 3),
           diamonds(3, 5),
           diamonds(1, 10),
           gold(10, 100000),
           gold(5, 250000),
           {5, {159}, 5},
           {5, {91}, 5},
           {5, warDrinks, 5},
           egg(5, 0, 5),
           {4, {40}, 3},
           {4, {17}, 3},
           {2, {15}},
           {4, {16}, 5},
           {2, {18}},
           {4, {301}, 5},
           {3, {302}},
           {1, {206, 207}},
           code(15, {3181}),
           code(15, {3182})}}},
    };
    return all;
}

}  // namespace

// Every call draws anew, so the result has to be kept between showing the prizes and giving them.
std::vector<BoxPrize> PresentChoiceManager::choiecePresent(int box) {
    std::vector<BoxPrize> drawn;
    if (auto slots = presents().find(box); slots != presents().end())
        for (const PrizeChances& slot : slots->second) drawn.push_back(drawPrize(slot));
    return drawn;
}

// The prize matters only for 416 and 419, where gold is logged under another name. Boxes without a
// case of their own, such as 427 and 314, get the default.
const char* PresentChoiceManager::reasonFor(int box, BoxPrize::Kind prize) {
    switch (box) {
    case 416:
    case 419: return prize == BoxPrize::Gold ? "일반 복주머니" : "복주머니";
    case 417:
    case 420: return "고급 복주머니";
    case 418:
    case 421: return "최고급 복주머니";
    case 428: return "고급 크리스마스 선물";
    case 429: return "최고급 크리스마스 선물";
    default: return "크리스마스 선물";
    }
}
