#include "Classes/Event/GiftDraw.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/random.h"

static Reward diamonds() { return {.kind = Reward::Diamonds, .amount = randomInt(1, 3)}; }
static Reward gold() { return {.kind = Reward::Gold, .amount = randomInt(5000, 50000)}; }
static Reward thing() {
    static const RewardChances things{{11, {15}}, {20, {16}}, {20, {17}}, {10, {18}},
                                      {20, {40}}, {25, {41}}, {20, {42}}};
    return drawReward(things);
}

bool GiftDraw::open(int egg, int diamondChance, int goldChance, GiftDraw& draw) {
    int roll = randomInt(0, 99);
    Reward prize = roll < diamondChance ? diamonds() : roll < diamondChance + goldChance ? gold() : thing();
    Reason reason("선물뽑기");
    db::Scope scope;
    if (!GiftPoint::spend() || !prize.give() || !scope.commit()) return false;
    bool wonGold = prize.kind == Reward::Gold;
    draw.eggs = {gold(), gold(), wonGold ? diamonds() : gold(), thing(),
                 randomInt(0, 1) ? thing() : diamonds()};
    for (Reward& other : draw.eggs)
        if (other.kind == Reward::Gold) other.amount = static_cast<int>(UserStatus::gainOf(other.amount));
    draw.eggs[static_cast<size_t>(egg)] = prize;
    draw.chosen = egg;
    return true;
}
