#include "Classes/Event/MapleRewards.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/GiftPoint.h"

const std::array<MapleReward, 12>& mapleRewards() {
    static const std::array<MapleReward, 12> rewards{{
        {10, {Reward::Item, 16}},
        {20, {Reward::Item, 17}},
        {30, {Reward::Item, 40}},
        {40, {Reward::Item, 18}},
        {50, {Reward::Diamonds, 0, 5}},
        {60, {Reward::Item, 301, 10}},
        {80, {Reward::Item, 158}},
        {100, {Reward::Diamonds, 0, 15}},
        {150, {Reward::Item, 302}},
        {200, {Reward::Item, 178, 3}},
        {300, {Reward::Item, 311}, true},
        {1000, {Reward::Item, 303}},
    }};
    return rewards;
}

std::optional<Reward> tradeLeaves(int slot) {
    const MapleReward& reward = mapleRewards().at(static_cast<size_t>(slot));
    Reward prize = reward.prize;
    if (reward.isRandomGem) prize.no = pick(std::vector{311, 312, 313});
    Reason reason("단풍잎이벤트 보상");
    db::Scope scope;
    if (!GiftPoint::payReward(slot + 1, reward.price) || !prize.give() || !scope.commit()) return {};
    return prize;
}
