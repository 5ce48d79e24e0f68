#include "Classes/Event/PersionBox.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/UserStatus.h"

namespace persionBox {

static Reward draw() {
    constexpr int rare = 301, rarest = 302;
    int luck = roll(100);
    if (luck < 95) return {.kind = Reward::Gold, .amount = randomInt(1000, 20000)};
    if (luck < 99) return {.kind = Reward::Item, .no = rare, .amount = randomInt(3, 5)};
    return {.kind = Reward::Item, .no = rarest};
}

std::optional<Reward> open() {
    Reason reason("페르시온 이벤트");
    Reward prize = draw();
    db::Scope scope;
    if (UserStatus::getCash() < price || !UserStatus::updateCash(-price) || !prize.give() || !scope.commit())
        return {};
    return prize;
}

}  // namespace persionBox
