#include "Classes/Fortune/SlotMachine.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

namespace slots {

std::span<const int> strip(int reel) {
    static constexpr int outer[] = {91, 42, 189, 18, 40, 91, 40, 189, 41, 15, 189},
                         middle[] = {91, 42, 189, 18, 91, 91, 40, 189, 41, 15, 40};
    return reel == 1 ? middle : outer;
}

bool isWon(const Result& result) { return result[0] == result[1] && result[1] == result[2]; }

std::optional<Result> play(int bet) {
    Result result;
    for (int reel = 0; reel < 3; ++reel) result[static_cast<size_t>(reel)] = pick(strip(reel));
    Reason reason("점술집 도박");
    db::Scope scope;
    bool isDone = UserStatus::updateMoney(-pricePerBet * bet) &&
                  (!isWon(result) || Item::updateUserItemByNo(result[0], bet, "도박")) && scope.commit();
    return isDone ? std::optional(result) : std::nullopt;
}

}  // namespace slots
