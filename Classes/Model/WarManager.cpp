#include "Classes/Model/WarManager.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "engine/base/clock.h"

#include <cmath>
#include <memory>

static std::unique_ptr<WarManager>& instance() {
    static auto& only = *new std::unique_ptr<WarManager>;
    return only;
}

WarManager* WarManager::getInstance() {
    if (!instance()) instance() = std::make_unique<WarManager>();
    return instance().get();
}

void WarManager::removeInstance() { instance().reset(); }

void WarManager::initVars(const Reply& war) {
    warNo = war.integer("war_no", warNo);
    startTime = war.real("start_time", startTime);
    struct Mark {
        bool& mark;
        const char* name;
    };
    for (auto [mark, name] : {Mark{warCreated, "created"},
                              {warStarted, "war_started"},
                              {warEnded, "war_ended"},
                              {warStatus, "war_status"},
                              {prologueSeen, "prologue"}})
        mark = war.flag(name, mark);

    if (warStatus && !warStarted && GameManager::getInstance()->getUserNo() && !getMyWarStatus(warNo)) {
        warStatus = false;
        resultPending = true;
    }
}

void WarManager::setServerTime(double seconds) { ahead = seconds - Clock::now(); }
double WarManager::getServerTime() const { return Clock::now() + ahead; }

int64_t WarManager::secondsToStart() const {
    return static_cast<int64_t>(std::floor(startTime) - std::floor(getServerTime()));
}

bool WarManager::getMyWarStatus(int warNo) {
    return db::value("WarManager::getMyWarStatus", "SELECT IN_WAR FROM TB_WAR_STATUS WHERE WAR_NO = ?", 0,
                     warNo);
}
