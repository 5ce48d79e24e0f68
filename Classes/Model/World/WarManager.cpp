#include "Classes/Model/World/WarManager.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarMissionManager.h"
#include "Classes/Model/World/WarRecord.h"
#include "engine/base/clock.h"

#include <algorithm>
#include <cmath>

WarManager* WarManager::getInstance() {
    static auto* only = new WarManager;
    return only;
}

void WarManager::removeInstance() { *getInstance() = {}; }

const char* WarManager::nameOf(int field) {
    static constexpr const char* names[]{"forest", "beach", "firem", "snowm", "skycastle", "rainbow-field"};
    return field >= 1 && field <= fields ? names[field - 1] : "";
}

int WarManager::winner() const {
    auto score = [](const Realm& realm) { return std::pair(realm.source, realm.kills); };
    return score(light) > score(dark) ? Light : score(dark) > score(light) ? Dark : 0;
}

WarManager::Buf WarManager::determineBuf(int field) const {
    int flag = realm(warSide).bufFlag;
    return {field > 0 && flag == field, field > 0 && flag == field + fields};
}

int WarManager::luckyField() const { return (GameManager::getInstance()->getUserNo() + warNo) % fields + 1; }

// --- what the server tells --------------------------------------------------------------------------------

void WarManager::readFigures(const Reply& war) {
    struct Figure {
        int& value;
        const char* name;
    };
    for (auto [value, name] : {Figure{light.users, "light_users"},
                               {dark.users, "dark_users"},
                               {light.mostUsers, "light_max"},
                               {dark.mostUsers, "dark_max"},
                               {light.source, "light_source"},
                               {dark.source, "dark_source"},
                               {light.kills, "light_kill"},
                               {dark.kills, "dark_kill"},
                               {light.traps, "light_trap_total"},
                               {dark.traps, "dark_trap_total"},
                               {light.traps, "Ltrap_total"},
                               {dark.traps, "Dtrap_total"},
                               {light.flag, "light_flag"},
                               {dark.flag, "dark_flag"},
                               {light.bufFlag, "LbufFlag"},
                               {dark.bufFlag, "DbufFlag"},
                               {ranking, "ranking"},
                               {kills, "kills"},
                               {source, "source"}})
        value = war.integer(name, value);

    Reply placed = war["bomb_trap"];
    for (size_t i = 0; i < std::min<size_t>(placed.size(), 2 * fields); ++i)
        (i < fields ? bombs[i] : traps[i - fields]) = placed[i].asInteger();
    if (war.has("killed")) killedUsers.clear();
    for (Reply one : war["killed"])
        if (Item::getItemByNo(one.integer("itemNo")))
            killedUsers.push_back({one.integer("position"), one.integer("point"), one.text("nick"),
                                   one.integer("fieldNo"), one.integer("user_no"), one.integer("itemNo")});
    if (war.has("server_time")) setServerTime(war.real("server_time"));
}

void WarManager::initVars(const Reply& war) {
    warNo = war.integer("war_no", warNo);
    startTime = war.real("start_time", startTime);
    endTime = war.real("end_time", endTime);
    warSide = war.integer("war_side", warSide);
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
    readFigures(war);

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

bool WarManager::restore(const Reply& reply) {
    Reply war = reply["war_data"];
    db::Scope scope;
    if (!resetWarData()) return false;
    if (getMyWarStatus(war.integer("war_no"))) {
        Reply record = Reply::parse(war.text("war_data"));
        if (war.has("war_point") && !setMyWarPoint(war.integer("war_point"))) return false;
        if (record.isReadable() && !WarRecord::restore(record)) return false;
    }
    return scope.commit();
}

void WarManager::checkJoined() {
    bool isWar = warCreated || warStarted || light.users > 0 || dark.users > 0;
    if (isKnown && !isWar) (void)deleteWarTable();
    // Who has missed the end of the last one isn't in the next.
    bool isPast = isKnown && warNo && getMyWarStatus2() && !getMyWarStatus(warNo);
    if (resultSeen || isPast) (void)leave();
    joinError = isKnown && getMyWarStatus2() && (light.users <= 0 || dark.users <= 0);
}

static constexpr double longest = 1e12;  // whatever the server says

void WarManager::setServerTime(double seconds) { ahead = std::clamp(seconds, 0.0, longest) - Clock::now(); }
double WarManager::getServerTime() const { return Clock::now() + ahead; }

int64_t WarManager::secondsTo(double time) const {
    return static_cast<int64_t>(
        std::clamp(std::floor(time) - std::floor(getServerTime()), -longest, longest));
}
int64_t WarManager::secondsToStart() const { return secondsTo(startTime); }
int64_t WarManager::secondsToEnd() const { return secondsTo(endTime); }

// --- what the player has in it ----------------------------------------------------------------------------

int WarManager::getWarPoint() {
    return db::value("WarManager::getWarPoint", "SELECT WAR_POINT FROM TB_USER", 0);
}

bool WarManager::setMyWarPoint(int points) {
    return db::exec("WarManager::setMyWarPoint", "UPDATE TB_USER SET WAR_POINT = ?", points);
}

bool WarManager::updateWarPoint(int change) {
    constexpr int most = 300;
    return change > most ||
           db::exec("WarManager::updateWarPoint", "UPDATE TB_USER SET WAR_POINT = WAR_POINT + ?", change);
}

int WarManager::getWarMoney() {
    return db::value("WarManager::getWarMoney", "SELECT WAR_MONEY FROM TB_USER", 0);
}

bool WarManager::updateWarMoney(int change) {
    return db::exec("WarManager::updateWarMoney", "UPDATE TB_USER SET WAR_MONEY = WAR_MONEY + ?", change);
}

bool WarManager::getMyWarStatus(int warNo) {
    return db::value("WarManager::getMyWarStatus", "SELECT IN_WAR FROM TB_WAR_STATUS WHERE WAR_NO = ?", 0,
                     warNo);
}

bool WarManager::getMyWarStatus2() {
    return db::value("WarManager::getMyWarStatus2",
                     "SELECT IN_WAR FROM TB_WAR_STATUS ORDER BY WAR_NO DESC LIMIT 1", 0);
}

// There is one war at a time.
bool WarManager::updateMyWarStatus(int warNo, bool joined) {
    const db::Op op = "WarManager::updateMyWarStatus";
    db::Scope scope;
    return deleteWarTable() && db::exec(op, "INSERT INTO TB_WAR_STATUS VALUES (?, ?)", warNo, joined) &&
           scope.commit();
}

bool WarManager::join(int side) {
    db::Scope scope;
    if (UserStatus::getCash() < warCost || !UserStatus::updateCash(-warCost, "전쟁 참여") ||
        !WarMissionManager::deleteUserWarMission() || !updateMyWarStatus(warNo, true) || !scope.commit())
        return false;
    warSide = side;
    warStatus = true;
    return true;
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

bool WarManager::leave() {
    db::Scope scope;
    return resetWarData() && deleteWarTable() && scope.commit();
}

void WarManager::hurtDragon(int tag, bool isTrap, int seconds) {
    int64_t until = static_cast<int64_t>(getInstance()->getServerTime()) + seconds;
    (isTrap ? Dragon::updateDTrapped : Dragon::updateDInjured)(tag, 1, until);
}

void WarManager::healDragons() {
    (void)db::exec("WarManager::healDragons",
                   "UPDATE TB_MYDRAGONS SET D_Stun = 0, D_INJURED = 0, D_TRAPPED = 0, D_CURE = 0, "
                   "D_CURE_TIME = 0 WHERE D_Stun != 0 AND D_CURE_TIME <= ?",
                   static_cast<int64_t>(getInstance()->getServerTime()));
}

int64_t WarManager::secondsToCure(const Dragon& dragon) const { return secondsTo(dragon.getCureTime()); }

int WarManager::priceOfCure(const Dragon& dragon) const {
    return static_cast<int>(std::max<int64_t>(secondsToCure(dragon), 0) / 600) + 1;
}

bool WarManager::cureDragon(int tag, int price) {
    db::Scope scope;
    return price > 0 && UserStatus::getCash() >= price && UserStatus::updateCash(-price, "전쟁 즉시 치료") &&
           Dragon::updateDInjured(tag, 0, 0) && Dragon::updateDTrapped(tag, 0, 0) && scope.commit();
}
