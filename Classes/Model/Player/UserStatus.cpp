#include "Classes/Model/Player/UserStatus.h"

#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/MovementLog.h"
#include "engine/base/clock.h"
#include "engine/files/settings.h"

#include <algorithm>

UserStatus* UserStatus::getInstance() {
    static UserStatus* instance = new UserStatus;
    return instance;
}

// --- gold and diamonds -----------------------------------------------------------------------------------

int UserStatus::getMoney() { return db::value("UserStatus::getMoney", "SELECT MONEY_CHAR FROM TB_USER", 0); }

static bool changeMoney(int64_t gain) {
    // A balance that can't be read must not be taken for 0 and stored.
    auto before = db::find<int64_t>("UserStatus::updateMoney1", "SELECT MONEY_CHAR FROM TB_USER");
    if (!before) return false;
    int64_t balance = std::min<int64_t>(*before + gain, INT32_MAX);
    if (balance < 0) return false;
    db::Scope scope;
    return db::exec("UserStatus::updateMoney1", "UPDATE TB_USER SET MONEY_CHAR = ?", balance) &&
           logMovement("UserStatus::updateMoney2", {.type = "GOLD",
                                                    .count = gain,
                                                    .usage = gain > 0 ? "GET" : "USE",
                                                    .total = balance,
                                                    .reason = Reason::now()}) &&
           scope.commit();
}

int64_t UserStatus::gainOf(int64_t gold) { return gold * GameManager::getInstance()->goldAndExpMultiplier; }

bool UserStatus::updateMoney(int change) { return changeMoney(change > 0 ? gainOf(change) : change); }

bool UserStatus::returnMoney(int amount) { return changeMoney(amount); }

void UserStatus::goldReset() {
    (void)db::exec("UserStatus::goldReset",
                   "UPDATE TB_USER SET MONEY_CHAR = '0' WHERE CAST(MONEY_CHAR AS INTEGER) < 0");
}

int UserStatus::getCash() { return db::value("UserStatus::getCash", "SELECT CASH_CHAR FROM TB_USER", 0); }

bool UserStatus::updateCash(int change, const std::string& reason) {
    auto before = db::find<int64_t>("UserStatus::updateCash1", "SELECT CASH_CHAR FROM TB_USER");
    if (!before) return false;
    int64_t balance = std::clamp<int64_t>(*before + change, INT32_MIN, INT32_MAX);
    db::Scope scope;
    return db::exec("UserStatus::updateCash1", "UPDATE TB_USER SET CASH_CHAR = ?", balance) &&
           logMovement("UserStatus::updateCash2", {.type = "DIA",
                                                   .count = change,
                                                   .usage = change > 0 ? "GET" : "USE",
                                                   .total = balance,
                                                   .reason = reason}) &&
           scope.commit();
}

// --- energy ----------------------------------------------------------------------------------------------

int UserStatus::getHealth() { return db::value("UserStatus::getHealth", "SELECT HEALTH FROM TB_USER", 0); }

static void setHealthClock(int64_t time) {
    settings::set("HealthTime", time);
    settings::flush();
}

void UserStatus::setHealth(int change) {
    if (getHealth() >= fullHealth) setHealthClock(Clock::seconds());  // from now on it comes back
    (void)db::exec("UserStatus::setHealth", "UPDATE TB_USER SET HEALTH = HEALTH + ?", change);
}

UserStatus::Energy UserStatus::healthTimer() {
    int health = getHealth();
    if (health > fullHealth) setHealth(fullHealth - health);
    if (health >= fullHealth) return {"3'00''", std::to_string(fullHealth)};
    int64_t now = Clock::seconds(), clock = settings::get("HealthTime", int64_t{0});
    if (clock == 0 || clock > now) setHealthClock(clock = now);  // the device's clock was set back
    if (int64_t elapsed = now - clock; elapsed > healthSeconds) {
        int more = static_cast<int>(std::min<int64_t>(elapsed / healthSeconds, fullHealth - health));
        setHealth(more);
        health += more;
        setHealthClock(clock = now - elapsed % healthSeconds);
    }
    int64_t left = healthSeconds - (now - clock);
    return {Util::minutesLeft(left), std::to_string(health)};
}

// --- rank ------------------------------------------------------------------------------------------------

int UserStatus::getPoint() {
    return db::value("UserStatus::getPoint", "SELECT TOTAL_RANK_POINT FROM TB_USER", 0);
}

bool UserStatus::increaseTotalRankPoint(int points) {
    auto before =
        db::find<int>("UserStatus::increaseTotalRankPoint1", "SELECT TOTAL_RANK_POINT FROM TB_USER");
    if (!before) return false;
    db::Scope scope;
    return db::exec("UserStatus::increaseTotalRankPoint1",
                    "UPDATE TB_USER SET TOTAL_RANK_POINT = TOTAL_RANK_POINT + ?", points) &&
           logMovement(
               "UserStatus::increaseTotalRankPoint2",
               {.type = "RP", .count = points, .usage = "GET", .total = *before, .reason = Reason::now()}) &&
           scope.commit();
}

bool UserStatus::updateTotalRankPoint(int points) {
    return db::exec("UserStatus::updateTotalRankPoint",
                    "UPDATE TB_USER SET TOTAL_RANK_POINT = ?, RANK_POINT = 0", points);
}

int UserStatus::getRank() { return db::value("UserStatus::getRank", "SELECT RANK FROM TB_USER", 0); }

bool UserStatus::updateRank(int rank) {
    return db::exec("UserStatus::updateRank", "UPDATE TB_USER SET RANK = ?", rank);
}

// --- counters and marks ----------------------------------------------------------------------------------

std::vector<int> UserStatus::getElements() {
    return db::list("UserStatus::getElements",
                    "SELECT ifnull(TB_ETCS.ITEM_CNT, 0) FROM TB_ITEMS_NEW LEFT JOIN TB_ETCS USING (ITEM_NO) "
                    "WHERE ITEM_NO IN (11, 12, 13, 14, 84, 87) ORDER BY ITEM_NO",
                    [](const db::Row& row) { return row.integer(0); });
}

bool UserStatus::updateETC(int item, int change) {
    return db::exec("UserStatus::updateETC", "UPDATE TB_ETCS SET ITEM_CNT = ITEM_CNT + ? WHERE ITEM_NO = ?",
                    change, item);
}

int UserStatus::getPortalOpen() {
    return db::value("UserStatus::getPortalOpen", "SELECT PORTAL_OPEN FROM TB_PORTAL", 0);
}

void UserStatus::updatePortalOpen(int open) {
    (void)db::storeOnly("UserStatus::updatePortalOpen", "DELETE FROM TB_PORTAL",
                        "INSERT INTO TB_PORTAL (PORTAL_OPEN) VALUES (?)", open);
}

int UserStatus::getMyTournamentInfo() {
    return db::value("UserStatus::getMyTournamentInfo", "SELECT T_NO FROM TB_TOURNAMENT_DATA", 0);
}

bool UserStatus::updateMyTournamentInfo(int number) {
    return db::storeOnly("UserStatus::updateMyTournamentInfo", "DELETE FROM TB_TOURNAMENT_DATA",
                         "INSERT INTO TB_TOURNAMENT_DATA (T_NO) VALUES (?)", number);
}

int UserStatus::getRaidPoint(int raid) {
    return db::value("UserStatus::getRaidPoint", "SELECT RAID_POINT FROM TB_RAID_INFO WHERE RAID_NO = ?", 0,
                     raid);
}

int UserStatus::getRaidDamage(int raid) {
    return db::value("UserStatus::getRaidDamage", "SELECT RAID_DAMAGE FROM TB_RAID_INFO WHERE RAID_NO = ?", 0,
                     raid);
}

void UserStatus::updateRaid(int raid, int points, int damage) {
    (void)db::exec("UserStatus::updateRaid",
                   "INSERT OR REPLACE INTO TB_RAID_INFO (RAID_NO, RAID_POINT, RAID_DAMAGE) VALUES (?, ?, ?)",
                   raid, points, damage);
}

int UserStatus::getOpenDungeon() {
    return db::value("UserStatus::getOpenDungeon", "SELECT OPEN_DUNGEON FROM TB_USER", 0);
}

void UserStatus::updateOpenDungeon() {
    (void)db::exec("UserStatus::updateOpenDungeon", "UPDATE TB_USER SET OPEN_DUNGEON = 1");
}

bool UserStatus::checkUserDataInitialized() {
    return db::value("UserStatus::checkUserDataInitialized", "SELECT FIRST_EGG FROM TB_USER", 0) == 1;
}

bool UserStatus::setUserGotFirstEgg() {
    return db::exec("UserStatus::setUserGotFirstEgg", "UPDATE TB_USER SET FIRST_EGG = 1");
}

bool UserStatus::isStunChange() {
    return db::value("UserStatus::isStunChange", "SELECT FIRST_STUN FROM TB_USER", 0) < Util::today();
}

std::string UserStatus::selectPrevID() {
    return db::value("UserStatus::selectPrevID", "SELECT ID FROM TB_PREV_ID", "");
}

bool UserStatus::updatePrevId(const std::string& id) {
    return db::storeOnly("UserStatus::updatePrevId", "DELETE FROM TB_PREV_ID",
                         "INSERT INTO TB_PREV_ID (ID) VALUES (?)", id);
}

int UserStatus::getTransCount() {
    return db::value("UserStatus::getTransCount", "SELECT TRANS_COUNT FROM TB_USER", 0);
}

bool UserStatus::increaseTransCount() {
    return db::exec("UserStatus::increaseTransCount", "UPDATE TB_USER SET TRANS_COUNT = TRANS_COUNT + 1");
}

int UserStatus::getInvenCount() {
    constexpr int first = 12;
    int slots = db::value("UserStatus::getInvenCount", "SELECT avail_inven FROM TB_SKY_RETAIN", 0);
    if (slots != 0) return slots;
    (void)db::storeOnly("UserStatus::getInvenCount", "DELETE FROM TB_SKY_RETAIN",
                        "INSERT INTO TB_SKY_RETAIN (avail_inven) VALUES (?)", first);
    return first;
}

bool UserStatus::updateInvenCount(int change) {
    int slots = getInvenCount() + change;
    return slots >= 0 &&
           db::exec("UserStatus::updateInvenCount", "UPDATE TB_SKY_RETAIN SET avail_inven = ?", slots);
}

bool UserStatus::claimOffer(int offer, int diamonds) {
    db::Scope scope;
    return !receivedFreeDiaInfo(offer) &&
           db::exec("UserStatus::claimOffer", "INSERT INTO TB_DIA_FREE (G_NO) VALUES (?)", offer) &&
           updateCash(diamonds, "무료 충전소") && scope.commit();
}

bool UserStatus::receivedFreeDiaInfo(int offer) {
    return db::value("UserStatus::receivedFreeDiaInfo", "SELECT count(*) FROM TB_DIA_FREE WHERE G_NO = ?", 0,
                     offer) > 0;
}

std::vector<UserStatus::Friendly> UserStatus::getFriendlyRate() {
    return db::list("UserStatus::getFriendlyRate", "SELECT LEVEL, FRIENDLY_RATE FROM TB_MY_FRIENDLY_RATE",
                    [](const db::Row& row) {
                        return Friendly{row.integer(0), row.integer(1)};
                    });
}
