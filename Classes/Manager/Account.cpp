#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/Schema.h"
#include "Classes/Manager/SystemApp.h"
#include "engine/base/events.h"

int DBManager::getMyRankPoint() {
    return db::value("DBManager::getMyRankPoint", "SELECT RANK_POINT FROM TB_USER", 0);
}

void DBManager::getUserNoAndUserID(int& userNo, std::string& nickname) {
    (void)db::each("DBManager::getUserNoAndUserID", "SELECT USER_NO4, USER_ID FROM TB_USER",
                   [&](const db::Row& row) {
                       userNo = row.integer(0);
                       nickname = row.text(1);
                   });
}

int DBManager::getMyHealth() { return db::value("DBManager::getMyHealth", "SELECT HEALTH FROM TB_USER", 0); }

bool DBManager::setMyHealth(int more) {
    return db::exec("DBManager::setMyHealth", "UPDATE TB_USER SET HEALTH = HEALTH + ?", more);
}

std::string DBManager::getUserServerAddress() {
    return db::value("DBManager::getUserServerAddress", "SELECT USER_SERVER FROM TB_USER", "");
}

bool DBManager::setUserNick(const std::string& nickname) {
    return db::exec("DBManager::setUserNick", "UPDATE TB_USER SET USER_ID = ?", nickname);
}

int DBManager::getSaveCnt() {
    return db::value("DBManager::getSaveCnt", "SELECT SAVE_CNT FROM TB_SYSTEM_INFO", 0);
}

void DBManager::setSaveCnt(int64_t count) {
    (void)db::exec("DBManager::setSaveCnt", "UPDATE TB_SYSTEM_INFO SET SAVE_CNT = ?", count);
}

int DBManager::getMacroCount() {
    return db::value("DBManager::getMacroCount", "SELECT macro_count FROM TB_SYSTEM_INFO", 0);
}

void DBManager::updateMacroCount(int count) {
    (void)db::exec("DBManager::updateMacroCount", "UPDATE TB_SYSTEM_INFO SET macro_count = ?", count);
}

int DBManager::getMacroFailCount() {
    return db::value("DBManager::getMacroFailCount", "SELECT macro_fail_count FROM TB_SYSTEM_INFO", 0);
}

void DBManager::updateMacroFailCount(int count) {
    (void)db::exec("DBManager::updateMacroFailCount", "UPDATE TB_SYSTEM_INFO SET macro_fail_count = ?",
                   count);
}

void DBManager::updateMacroFailTime(int time) {
    (void)db::exec("DBManager::updateMacroFailTime", "UPDATE TB_SYSTEM_INFO SET macro_fail_time = ?", time);
}

// For each table of the player's what lets go of its rows.
struct Wipe {
    std::string statement, tag;
    bool spirits;
};
static std::vector<Wipe> wipes() {
    std::vector<Wipe> all;
    for (const schema::Table& table : schema::tables()) {
        if (!table.wipe) continue;
        std::string name = table.name, set = table.wipe;
        // Without a condition even an empty table would be written anew.
        all.push_back({set.empty() ? "DELETE FROM " + name + " WHERE 1" : "UPDATE " + name + " SET " + set,
                       "DBManager::deleteUserData_" + name, table.spirits || table.sentLater});
    }
    return all;
}

bool DBManager::deleteUserData() {
    static const auto& all = *new std::vector<Wipe>(wipes());
    bool spirits = SystemApp::hasSkyUpdate();
    db::Scope scope;
    for (const Wipe& wipe : all)
        if ((spirits || !wipe.spirits) && !db::exec(wipe.tag.c_str(), db::Sql::built(wipe.statement)))
            return false;
    if (!scope.commit()) return false;
    events::tell("state_wiped");
    return true;
}

bool DBManager::setUserNoAndUserID(int userNo, const std::string& nickname) {
    db::Scope scope;
    return deleteUserData() &&
           db::exec("DBManager::setUserNoAndUserID",
                    "INSERT INTO TB_USER (USER_NO4, USER_ID, USER_NO3, USER_NO2, USER_NO) VALUES (?, ?, '', "
                    "'', '')",
                    userNo, nickname) &&
           scope.commit();
}

void DBManager::fixEtcItem() {
    db::Scope scope;
    bool moved =
        db::exec("DBManager::fixEtcItem",
                 "INSERT OR IGNORE INTO TB_ETCS (ITEM_NO, ITEM_CNT) SELECT ITEM_NO, 0 FROM TB_ACCESSORIES "
                 "WHERE ITEM_NO IN (SELECT ITEM_NO FROM TB_ITEMS_NEW WHERE TYPE = 'ETC')") &&
        db::exec("DBManager::fixEtcItem",
                 "UPDATE TB_ETCS SET ITEM_CNT = ITEM_CNT + (SELECT sum(ITEM_CNT) FROM TB_ACCESSORIES "
                 "WHERE TB_ACCESSORIES.ITEM_NO = TB_ETCS.ITEM_NO) WHERE ITEM_NO IN (SELECT ITEM_NO FROM "
                 "TB_ACCESSORIES) AND ITEM_NO IN (SELECT ITEM_NO FROM TB_ITEMS_NEW WHERE TYPE = 'ETC')") &&
        db::exec("DBManager::fixEtcItem",
                 "DELETE FROM TB_ACCESSORIES WHERE ITEM_NO IN (SELECT ITEM_NO FROM TB_ITEMS_NEW "
                 "WHERE TYPE = 'ETC')");
    if (moved) (void)scope.commit();
}

// To empty a table takes a fraction of the time that its rows take one by one.
static bool deleteRows(const db::Op& op, db::Sql newest, db::Sql all, db::Sql some, int64_t last) {
    auto there = db::value(op, newest, int64_t{0});
    if (there == 0) return true;
    return there <= last ? db::exec(op, all) : db::exec(op, some, last);
}

bool DBManager::deleteLogTable(int64_t lastMovement, int64_t lastLevel) {
    db::Scope scope;
    return deleteRows("DBManager::deleteLogTable1", "SELECT max(r_no) FROM TB_USE_LOG2",
                      "DELETE FROM TB_USE_LOG2", "DELETE FROM TB_USE_LOG2 WHERE r_no <= ?", lastMovement) &&
           deleteRows("DBManager::deleteLogTable2", "SELECT max(r_no) FROM TB_LV_LOG",
                      "DELETE FROM TB_LV_LOG", "DELETE FROM TB_LV_LOG WHERE r_no <= ?", lastLevel) &&
           scope.commit();
}
