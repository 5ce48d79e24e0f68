#include "Classes/Fortune/SlotMachine.h"

#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

namespace slots {

std::span<const int> strip(int reel) {
    static constexpr int outer[] = {91, 42, 189, 18, 40, 91, 40, 189, 41, 15, 189},
                         middle[] = {91, 42, 189, 18, 91, 91, 40, 189, 41, 15, 40};
    return reel == 1 ? middle : outer;
}

bool pay(int bet) {
    Reason reason("점술집 도박");
    return UserStatus::updateMoney(-pricePerBet * bet);
}

std::optional<int> prizeOf(const std::array<int, 3>& items) {
    if (items[0] != items[1] || items[1] != items[2]) return {};
    return items[0];
}

bool win(int item, int bet) { return Item::updateUserItemByNo(item, bet, "도박"); }

}  // namespace slots
