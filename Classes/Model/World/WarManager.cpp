#include "Classes/Model/World/WarManager.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "engine/base/clock.h"

#include <algorithm>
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
    warSide = war.integer("war_side", warSide);
    ranking = war.integer("ranking", ranking);
    kills = war.integer("kills", kills);
    source = war.integer("source", source);
    lightUsers = war.integer("light_users", lightUsers);
    darkUsers = war.integer("dark_users", darkUsers);
    struct Mark {
        bool& mark;
        const char* name;
    };
    for (auto [mark, name] : {Mark{warCreated, "created"},
                              {warStarted, "war_started"},
                              {warEnded, "war_ended"},
                              {warStatus, "war_status"},
                              {prologueSeen, "prologue"},
                              {resultSeen, "sawWarResult"}})
        mark = war.flag(name, mark);

    if (warStatus && !warStarted && GameManager::getInstance()->getUserNo() && !getMyWarStatus(warNo)) {
        warStatus = false;
        resultPending = true;
    }
}

void WarManager::read(const Reply& reply) {
    isKnown = true;
    initVars(reply["war_data"]);
    warCost = reply.integer("warCost", warCost);
    if (reply.has("server_time")) setServerTime(reply.real("server_time"));
}

void WarManager::checkJoined() {
    bool isWar = warCreated || warStarted || lightUsers > 0 || darkUsers > 0;
    if (isKnown && !isWar) (void)deleteWarTable();
    joinError = getMyWarStatus2() && (lightUsers <= 0 || darkUsers <= 0) && !resultSeen;
    db::Scope scope;
    if (resultSeen && resetWarData() && deleteWarTable()) (void)scope.commit();
}

void WarManager::setServerTime(double seconds) { ahead = seconds - Clock::now(); }
double WarManager::getServerTime() const { return Clock::now() + ahead; }

int64_t WarManager::secondsToStart() const {
    constexpr double longest = 1e12;  // whatever the server says
    return static_cast<int64_t>(
        std::clamp(std::floor(startTime) - std::floor(getServerTime()), -longest, longest));
}

int WarManager::getWarMoney() {
    return db::value("WarManager::getWarMoney", "SELECT WAR_MONEY FROM TB_USER", 0);
}

bool WarManager::getMyWarStatus(int warNo) {
    return db::value("WarManager::getMyWarStatus", "SELECT IN_WAR FROM TB_WAR_STATUS WHERE WAR_NO = ?", 0,
                     warNo);
}

bool WarManager::getMyWarStatus2() {
    return db::value("WarManager::getMyWarStatus2",
                     "SELECT IN_WAR FROM TB_WAR_STATUS ORDER BY WAR_NO DESC LIMIT 1", 0);
}

bool WarManager::resetWarData() {
    const db::Op op = "WarManager::resetWarData";
    db::Scope scope;
    return db::exec(op, "UPDATE TB_USER SET WAR_MONEY = 0, WAR_POINT = 0") &&
           db::exec(op, "DELETE FROM TB_WAR_ITEMS") && db::exec(op, "DELETE FROM TB_WAR_USER_MISSION") &&
           scope.commit();
}

bool WarManager::deleteWarTable() {
    return db::exec("WarManager::deleteWarTable", "DELETE FROM TB_WAR_STATUS");
}
