#include "Classes/Colosseum/WarDuelEnd.h"

#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"

WarDuelEnd::WarDuelEnd(const WarDuel& duel, bool won, Dragon* mine, Dragon* theirs) :
    WarDuel(duel),
    won(won),
    mine(mine),
    theirs(theirs) {
    WarManager::Buf blessing = WarManager::getInstance()->determineBuf(field);
    if (blessing.source) moreSource = (source + hunter) / 2;
    if (blessing.money) moreGold = gold / 5;
}

std::vector<int> WarDuelEnd::settle() const {
    constexpr int pointsEach = 20;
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
