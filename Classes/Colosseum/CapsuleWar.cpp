#include "Classes/Colosseum/CapsuleWar.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cstdio>

namespace capsulewar {

// --- the way in -------------------------------------------------------------------------------------------

static constexpr int ticket = 391, fee = 3;

bool hasTicket() { return Item::getItemInfo(ticket) > 0; }

static int priceOf(int buff) {
    const Item* item = buff > 0 ? Item::getItemByNo(buff) : nullptr;
    return item ? item->getPrice() : 0;
}

int costOf(const Buffs& chosen) {
    int cost = hasTicket() ? 0 : fee;
    for (int buff : chosen) cost += priceOf(buff);
    return cost;
}

static bool prepareRow() {
    return db::exec("capsulewar::prepareRow", "INSERT INTO TB_CAPSULE_WAR (OWING) SELECT 0 "
                                              "WHERE NOT EXISTS (SELECT 1 FROM TB_CAPSULE_WAR)");
}

bool setOwing(bool on) {
    db::Scope scope;
    return prepareRow() && db::exec("capsulewar::setOwing", "UPDATE TB_CAPSULE_WAR SET OWING = ?", on) &&
           scope.commit();
}

bool isOwing() { return db::value("capsulewar::isOwing", "SELECT OWING FROM TB_CAPSULE_WAR", 0) != 0; }

// What the player's state says of a room. The receipt for the entry ends with the tickets and diamonds that
// it has cost.
static std::string entryTo(int room) { return receipts::keyOf("capsulefee", room) + "-"; }
static std::string prizesOf(int room) { return receipts::keyOf("capsulewar", room); }

bool pay(int room, const Buffs& chosen) {
    if (!receipts::find(entryTo(room)).empty()) return setOwing(false);
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    int cost = costOf(chosen);
    if (!dragon || UserStatus::getCash() < cost) return false;
    std::string receipt = entryTo(room) + format("%d-%d", hasTicket(), cost);
    db::Scope scope;
    bool isPaid = hasTicket() ? Item::updateUserItemByNo(ticket, -1, "캡드전")
                              : UserStatus::updateCash(-fee, "캡드전 참가");
    for (int buff : chosen)
        if (int price = priceOf(buff))
            isPaid = isPaid && UserStatus::updateCash(-price, "캡드전 버프 아이템 적용");
    if (!isPaid || !setOwing(false) || (room && !receipts::write(receipt))) return false;
    dragon->updateMyEyePieceUsage(1);
    return scope.commit();
}

bool callOff(int room) {
    // Who still owes has paid nothing for it.
    std::string receipt = isOwing() ? "" : receipts::find(room > 0 ? entryTo(room) : "capsulefee-");
    int tickets = 0, diamonds = 0;
    std::sscanf(receipt.c_str(), "capsulefee-%*d-%d-%d", &tickets, &diamonds);
    Reason reason("캡드전 취소");
    db::Scope scope;
    return setOwing(false) && receipts::tearUp(receipt) &&
           (!tickets || Reward{Reward::Item, ticket, tickets}.payBack()) &&
           (!diamonds || Reward{Reward::Diamonds, 0, diamonds}.payBack()) && scope.commit();
}

// --- the duels --------------------------------------------------------------------------------------------

std::deque<Duel> readDuels(const Reply& steps) {
    std::deque<Duel> duels(1);
    for (Reply step : steps) {
        std::string side = step.text("side");
        if (side == "P" && !duels.back().empty()) duels.emplace_back();
        Blow blow{side == "L",
                  step.integer("leftNo", -1),
                  step.integer("rightNo", -1),
                  std::max(0, step.integer("hp")),
                  believable(step.integer("dmg")),
                  step.text("sType") == "C"};
        auto isThere = [](int number) { return number >= 0 && number < teamSize; };
        if ((side == "L" || side == "R") && isThere(blow.red) && isThere(blow.blue))
            duels.back().push_back(blow);
    }
    if (duels.back().empty()) duels.pop_back();
    return duels;
}

std::vector<Duel> Order::begin() {
    std::vector<Duel> ready;
    Pairs taken = busy;
    std::erase_if(waiting, [&](Duel& duel) {
        int red = duel.front().red, blue = duel.front().blue;
        bool isFree = !taken.reds.at(red) && !taken.blues.at(blue);
        taken.reds.at(red) = taken.blues.at(blue) = true;
        if (!isFree) return false;
        busy.reds.at(red) = busy.blues.at(blue) = true;
        ready.push_back(std::move(duel));
        return true;
    });
    running += static_cast<int>(ready.size());
    return ready;
}

void Order::end(int red, int blue) {
    busy.reds.at(red) = busy.blues.at(blue) = false;
    --running;
}

// --- the end ----------------------------------------------------------------------------------------------

std::array<Reward, 3> drawPrizes() {
    static const RewardChances chances{{1, {206, 207, 208}, 1, Reward::Egg},
                                       {10, {15}},
                                       {20, {16}},
                                       {20, {17}},
                                       {10, {18}},
                                       {20, {40}},
                                       {20, {41}},
                                       {5, {426}},
                                       {20, {42}}};
    constexpr int tries = 100;  // a catalogue may know too few
    std::array<Reward, 3> prizes;
    auto isLike = [](const Reward& one, const Reward& other) {
        return one.kind == other.kind && (one.kind == Reward::Egg || one.no == other.no);
    };
    for (auto prize = prizes.begin(); prize != prizes.end(); ++prize)
        for (int i = 0; i < tries; ++i) {
            *prize = drawReward(chances);
            if (std::none_of(prizes.begin(), prize, [&](auto& other) { return isLike(*prize, other); }))
                break;
        }
    return prizes;
}

bool hasPrizes(int room) { return receipts::has(prizesOf(room)); }

bool settle(int room, int points, bool isBest, Reward& prize) {
    constexpr int diamondsOfBest = 5;
    bool raisedHonor = false;
    Reason reason("캡드전");
    db::Scope scope;
    bool isDone = !hasPrizes(room) && UserStatus::updateMoney(goldFor(points)) &&
                  (!isBest || UserStatus::updateCash(diamondsOfBest, "캡드전 MVP")) &&
                  prize.give(raisedHonor) && receipts::write(prizesOf(room)) && scope.commit();
    if (isDone && raisedHonor) screenHooks.honorReached(Honor::ofEggs);
    return isDone;
}

bool forget(int room) {
    return receipts::tearUp(receipts::find(entryTo(room))) && receipts::tearUp(prizesOf(room));
}

}  // namespace capsulewar
