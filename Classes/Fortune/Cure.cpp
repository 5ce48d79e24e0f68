#include "Classes/Fortune/Cure.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"

namespace cure {

int64_t endOf(const Dragon& patient) {
    constexpr int hour = 3600;
    return patient.getCureTime() + hour;
}

bool begin(int dragonTag) {
    Reason reason("점술집 치유");
    db::Scope scope;
    return UserStatus::updateMoney(-price) && Dragon::updateCure(dragonTag, 1, Clock::seconds()) &&
           scope.commit();
}

}  // namespace cure
