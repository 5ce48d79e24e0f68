#include "Classes/Colosseum/WarDuelEnd.h"

#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"

WarDuelEnd WarDuelEnd::of(bool won, int field, Dragon* mine, Dragon* theirs) {
    const WarManager* war = WarManager::getInstance();
    WarDuelEnd end{.won = won,
                   .field = field,
                   .mine = mine,
                   .theirs = theirs,
                   .source = war->colosseumSource,
                   .hunter = war->colosseumSource2,
                   .gold = war->colosseumGold};
    WarManager::Buf blessing = war->determineBuf(field);
    if (blessing.source) end.moreSource = (end.source + end.hunter) / 2;
    if (blessing.money) end.moreGold = end.gold / 5;
    return end;
}

std::vector<int> WarDuelEnd::settle() const {
    constexpr int pointsEach = 20;
    WarManager* war = WarManager::getInstance();
    war->progressAmount = totalSource();
    (void)WarManager::updateWarMoney(gold + moreGold);
    if (!won) return {};
    WarMissionManager::updateMissionCountAtIdx(WarMissionManager::Wins, 1);
    WarMissionManager::updateMissionCountAtIdx(WarMissionManager::Sources, totalSource());
    WarManager::updateWarPoint(totalSource() * pointsEach);
    constexpr int ofWind = 1, againstTheBest = 2, inWar = 9, best = 100;
    std::vector<int> reached;
    for (auto [honor, isReached] : {std::pair{inWar, true},
                                    {againstTheBest, theirs->getRank() <= best},
                                    {ofWind, mine->getTypeStr() == "w"}})
        if (isReached && Honor::updateMyHonor(honor)) reached.push_back(honor);
    return reached;
}
