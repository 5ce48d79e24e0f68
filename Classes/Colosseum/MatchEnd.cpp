#include "Classes/Colosseum/MatchEnd.h"

#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/UserStatus.h"

#include <cmath>

// The first win of a row is worth much, the next ones nothing, long rows the most.
int MatchEnd::points() const {
    if (isFriendly) return 0;
    if (!won) return isTag ? 100 : 20;
    int first = isTag ? 500 : 100, longest = isTag ? 19 : 14;
    if (winsBefore == 0) return first;
    double grown = std::pow(std::min(winsBefore, longest) + 3, isTag ? 2.85 : 2.8);
    return std::max(0, static_cast<int>(std::ceil(grown)) - first);
}

std::vector<int> MatchEnd::settle() const {
    Reason reason("콜로세움");
    if (!isFriendly) {
        UserStatus::increaseTotalRankPoint(points());
        GiftPoint::updateGiftPoint(1);
    }
    if (!won) return {};
    static constexpr struct {
        int after;  // more wins than that, before this one
        const char* code;
    } missions[] = {{-1, "col"}, {1, "col3"}, {3, "col5"}, {8, "col10"}};
    for (auto [after, code] : missions)
        if (winsBefore > after) Quest::updateQuestStatus(code);

    constexpr int ofWind = 1, againstTheBest = 2, amongFriends = 4, inARow = 5, best = 100;
    std::vector<int> reached;
    auto note = [&](int honor, bool isReached) {
        if (isReached) reached.push_back(honor);
    };
    if (theirs->getRank() <= best) note(againstTheBest, Honor::updateMyHonor(againstTheBest));
    if (isFriendly) note(amongFriends, Honor::updateMyHonor(amongFriends));
    if (isTag) return reached;
    if (mine->getTypeStr() == "w") note(ofWind, Honor::updateMyHonor(ofWind));
    note(inARow, Honor::updateMyHonor05(inARow, winsBefore + 1));
    return reached;
}
