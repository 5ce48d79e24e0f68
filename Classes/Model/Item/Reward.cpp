#include "Classes/Model/Item/Reward.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/MovementLog.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

#include <algorithm>
#include <map>
#include <numeric>

struct TypeName {
    std::string_view type;
    Reward::Kind kind;
};
static constexpr TypeName typeNames[] = {
    {"egg", Reward::Egg},       {"EGG", Reward::Egg},        {"card", Reward::Card},
    {"CARD", Reward::Card},     {"piece", Reward::EggPiece}, {"gold", Reward::Gold},
    {"GOLD", Reward::Gold},     {"dia", Reward::Diamonds},   {"DIA", Reward::Diamonds},
    {"cash", Reward::Diamonds}, {"rp", Reward::RankPoints},  {"RP", Reward::RankPoints}};

Reward Reward::of(std::string_view type, int no, int amount) {
    auto name = std::ranges::find(typeNames, type, &TypeName::type);
    return {.kind = name == std::end(typeNames) ? Item : name->kind, .no = no, .amount = amount};
}

const char* Reward::typeName() const {
    switch (kind) {
    case Gold: return "gold";
    case Diamonds: return "dia";
    case RankPoints: return "rp";
    case Egg: return "egg";
    case Card: return "card";
    case EggPiece: return "piece";
    case Item:
    case Code: break;
    }
    return "item";
}

bool Reward::isKnown() const {
    switch (kind) {
    case Egg: return no > 0 ? Dragon::getDragon(no) != nullptr : ::Item::getItemByNo(no) != nullptr;
    case Card: return ::Card::getCard(no);
    case Item:
    case EggPiece: return ::Item::getItemByNo(no);
    case Gold:
    case Diamonds:
    case RankPoints:
    case Code: break;
    }
    return true;
}

// "Potion x 3", which stays on one line from the x on.
static std::string times(const std::string& thing, int amount) {
    return thing + " x\u00a0" + Util::withCommas(amount);
}

std::string Reward::name() const {
    std::string thing;
    switch (kind) {
    case Gold: return Util::withCommas(amount) + " " + text("goldUnit");
    case Diamonds: return times(text("diaName"), amount);
    case RankPoints: return Util::withCommas(amount) + " R.P";
    case Code: return "";
    case Card: thing = ::Card::getCardName(no); break;
    case Item:
    case Egg:
    case EggPiece:
        ::Item* item = kind == Egg && no > 0 ? ::Item::getEggByNo(no) : ::Item::getItemByNo(no);
        if (item) thing = item->getName();
    }
    return amount > 1 ? times(thing, amount) : thing;
}

// --- giving and taking back -------------------------------------------------------------------------------

static bool isAccessory(const Reward& reward) {
    ::Item* item = reward.kind == Reward::Item ? ::Item::getItemByNo(reward.no) : nullptr;
    return item && item->getItemType() == ItemType::Accessory;
}

// Each accessory is a piece of its own.
static bool giveAccessories(Reward& reward) {
    for (int i = 0; i < reward.amount; ++i) {
        if (!::Item::updateUserItemByNo(reward.no, 1)) return false;
        reward.accessories.push_back(::Item::getLastAccItemTag());
    }
    return true;
}

static bool change(const Reward& reward, int by, bool& raisedHonor) {
    switch (reward.kind) {
    case Reward::Item: return ::Item::updateUserItemByNo(reward.no, by);
    case Reward::Gold: return UserStatus::updateMoney(by);
    case Reward::Diamonds: return UserStatus::updateCash(by);
    case Reward::RankPoints: return by > 9999 || UserStatus::increaseTotalRankPoint(by);
    case Reward::Card: return ::Card::updateUserCard(reward.no, by);
    case Reward::EggPiece: return Honor::onReceiveEggPiece(reward.no, by);
    case Reward::Code: return true;
    case Reward::Egg: break;
    }
    EggChange change = updateEgg(reward.no, by);
    raisedHonor |= change == EggHonor;
    return change != EggFailed;
}

bool Reward::give(bool& raisedHonor) {
    db::Scope scope;
    int before = kind == Gold ? UserStatus::getMoney() : 0;
    isGiven = isKnown() &&
              (isAccessory(*this) ? giveAccessories(*this) : change(*this, amount, raisedHonor)) &&
              scope.commit();
    if (!isGiven) accessories.clear();
    else if (kind == Gold) amount = UserStatus::getMoney() - before;
    return isGiven;
}

bool Reward::give() {
    bool raisedHonor = false;
    if (!give(raisedHonor)) return false;
    if (raisedHonor) screenHooks.honorReached(Honor::ofEggs);
    return true;
}

bool Reward::takeBack() {
    if (!isGiven) return true;
    db::Scope scope;
    bool none = false, taken = accessories.empty()
                                 ? change(*this, -amount, none)
                                 : std::ranges::all_of(accessories, ::Item::removeUserItemByTag);
    if (!taken || !scope.commit()) return false;
    isGiven = false;
    accessories.clear();
    return true;
}

// --- as a price -------------------------------------------------------------------------------------------

// The stacks that it is a part of; null for what isn't counted in stacks.
static const Inventory* bagOf(const Reward& reward) {
    switch (reward.kind) {
    case Reward::Egg: return &Inventory::eggs;
    case Reward::Card: return &Inventory::cards;
    case Reward::Item: return ::Item::getBag(reward.no);
    case Reward::Gold:
    case Reward::Diamonds:
    case Reward::RankPoints:
    case Reward::EggPiece:
    case Reward::Code: break;
    }
    return nullptr;
}

static bool movePiece(const Reward& piece, int by) {
    int place = piece.no - EggPiece::firstItem;
    return EggPiece::isItem(piece.no) && EggPiece::updateMyEggPiece(place / 5 + 1, place % 5 + 1, by);
}

// Of accessories only the plain ones can be a price: they are all alike.
static int plainAccessories(int no) {
    for (const Ref<::Item>& stack : ::Item::getUserItem(ItemType::AccessoryTotal))
        if (stack->getNo() == no) return stack->getCount();
    return 0;
}

static int held(const Reward& reward) {
    if (isAccessory(reward)) return plainAccessories(reward.no);
    int place = reward.no - EggPiece::firstItem;
    switch (reward.kind) {
    case Reward::Gold: return UserStatus::getMoney();
    case Reward::Diamonds: return UserStatus::getCash();
    case Reward::EggPiece: return ::Item::loadEggPiece(place / 5 + 1, place % 5 + 1);
    case Reward::Item:
    case Reward::Egg:
    case Reward::Card:
    case Reward::RankPoints:
    case Reward::Code: break;
    }
    const Inventory* bag = bagOf(reward);
    return bag ? bag->count("Reward::pay", reward.no) : 0;
}

bool Reward::pay() const {
    bool none = false;
    return amount >= 0 && held(*this) >= amount &&
           (kind == EggPiece ? movePiece(*this, -amount) : change(*this, -amount, none));
}

bool Reward::payBack() const {
    const db::Op op = "Reward::payBack";
    if (kind == Gold) return UserStatus::returnMoney(amount);
    if (kind == Diamonds) return UserStatus::updateCash(amount);
    if (kind == EggPiece) return movePiece(*this, amount);
    if (isAccessory(*this)) return ::Item::updateUserItemByNo(no, amount);
    const Inventory* bag = bagOf(*this);
    db::Scope scope;
    auto before = bag ? bag->change(op, no, amount) : std::nullopt;
    return before &&
           logMovement(op, {.type = kind == Egg  ? "EGG"
                                  : kind == Card ? "CARD"
                                                 : "ITEM",
                            .no = no,
                            .count = amount,
                            .usage = "GET",
                            .total = int64_t{*before} + amount,
                            .reason = Reason::now()}) &&
           scope.commit();
}

Reward drawReward(const RewardChances& chances) {
    RewardChances known = chances;
    for (RewardChance& chance : known)
        std::erase_if(chance.numbers, [&](int no) { return !Reward{chance.kind, no}.isKnown(); });
    std::erase_if(known, [](const RewardChance& chance) { return chance.numbers.empty(); });
    const RewardChance& chance = drawWeighted(known.empty() ? chances : known);
    return {chance.kind, pick(chance.numbers), chance.amount};
}

// --- presents -----------------------------------------------------------------------------------------

namespace {

RewardChance gold(int weight, int amount) { return {weight, {0}, amount, Reward::Gold}; }
RewardChance diamonds(int weight, int amount) { return {weight, {0}, amount, Reward::Diamonds}; }
RewardChance egg(int weight, int dragon, int amount = 1) { return {weight, {dragon}, amount, Reward::Egg}; }
RewardChance code(int weight, std::vector<int> numbers) {
    return {weight, std::move(numbers), 1, Reward::Code};
}

using Slots = std::vector<RewardChances>;
const std::vector<int> warDrinks{200, 201, 202, 203, 204};

// Leads to a better box, or to gold.
Slots plain(int betterBox) {
    return {{{30, {betterBox}}, gold(55, 50000), gold(10, 100000), gold(5, 250000)},
            {{50, {91}, 3}, {50, {159}, 3}},
            {{50, warDrinks, 3}, egg(50, 0)}};
}

std::vector<int> cardCodes() {
    std::vector<int> codes(23);
    std::iota(codes.begin(), codes.end(), 1055);
    return codes;
}

const std::map<int, Slots>& presents() {
    static const RewardChances bottles{{50, {17}}, {35, {41}}, {15, {15}}},
        care{{40, {18}}, {45, {16}}, {15, {42}}};
    static const Slots best{{{10, {309}},
                             {10, {310}},
                             {30, {303}},
                             code(5, {2021}),
                             code(5, {2095}),
                             code(10, {2057}),
                             code(10, {2002}),
                             code(10, {2047}),
                             code(10, {2071})}};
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

std::vector<Reward> PresentChoiceManager::choiecePresent(int box) {
    std::vector<Reward> drawn;
    if (auto slots = presents().find(box); slots != presents().end())
        for (const RewardChances& slot : slots->second) drawn.push_back(drawReward(slot));
    return drawn;
}

const char* PresentChoiceManager::reasonFor(int box, Reward::Kind prize) {
    switch (box) {
    case 416:
    case 419: return prize == Reward::Gold ? "일반 복주머니" : "복주머니";
    case 417:
    case 420: return "고급 복주머니";
    case 418:
    case 421: return "최고급 복주머니";
    case 428: return "고급 크리스마스 선물";
    case 429: return "최고급 크리스마스 선물";
    default: return "크리스마스 선물";
    }
}
