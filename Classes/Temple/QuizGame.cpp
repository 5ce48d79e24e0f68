#include "Classes/Temple/QuizGame.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>

static constexpr auto reason = "미니 게임";
static constexpr std::array<int, 3> lasting{5, 4, 3};

bool QuizGame::enter() {
    Reason why(reason);
    return UserStatus::updateMoney(-price);
}

bool QuizGame::buy(int item) {
    Reason why(reason);
    db::Scope scope;
    return UserStatus::updateMoney(-itemPrice) && ::Item::updateMinigameItem(item, 1) && scope.commit();
}

QuizGame::Held QuizGame::heldItems() {
    Held held{};
    for (int item = Star; item <= Lantern; ++item)
        held[static_cast<size_t>(item)] = ::Item::loadMinigameItem(item) > 0;
    return held;
}

void QuizGame::use(const Held& items) {
    for (int item = Star; item <= Lantern; ++item)
        if (items[static_cast<size_t>(item)]) (void)::Item::updateMinigameItem(item, -1);
}

void QuizGame::begin(const Held& items) {
    seconds = lasting;
    hasFever = items[Star];
    hasShield = items[Shield];
    level = hasFever;
}

void QuizGame::answer(bool isRight) {
    if (!isRight) {
        if (!std::exchange(hasShield, false)) {
            combo = level = gauge = factor = 0;
            hasFever = false;
        }
        return;
    }
    if (level < highest) {
        static constexpr int steps[highest] = {20, 20, 10, 6};
        auto place = static_cast<size_t>(level);
        combo += 1;
        factor = level + 1;
        gauge += steps[place];
        if (level > 0) seconds[place - 1] = lasting[place - 1];
        if (gauge > 99) {
            hasFever = true;
            ++level;
            gauge = 0;
        }
    }
    score += factor * combo * 100;
}

bool QuizGame::passSecond() {
    if (level > 0 && level < highest) --seconds[static_cast<size_t>(level) - 1];
    if (std::ranges::any_of(seconds, [](int left) { return left < 1; })) hasFever = false;
    if (!hasFever) cool();
    return hasFever;
}

void QuizGame::cool() {
    combo = level = 0;
    seconds = lasting;
}
