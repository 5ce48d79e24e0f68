#include "Classes/Manager/DBManager.h"

#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Schema.h"
#include "Classes/Manager/SystemApp.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/files/files.h"

#include <openssl/crypto.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <future>

static constexpr int schemaVersion = 1;

DBManager* DBManager::getInstance() {
    static DBManager* instance = nullptr;
    if (instance) return instance;
    instance = new DBManager;
    return instance->init() ? instance : nullptr;
}

void DBManager::whenOpen(std::function<void()> then) {
    post([then = std::move(then)] { db::isOpen() ? then() : whenOpen(then); });
}

std::string DBManager::getDBFilePath() { return files::writable() + "core.sdb"; }
std::string DBManager::getUnencryptedDBFilePath() { return files::writable() + "core.hdb"; }
std::string DBManager::getOldDBFilePath() { return files::writable() + "databases/dragon.db"; }

static std::future<db::File> opening;

void DBManager::open(std::function<void(bool isOpen)> then) {
    if (db::isOpen() || opening.valid()) return then(getInstance() != nullptr);
    auto work = [then = std::move(then), path = getDBFilePath(),
                 errand = std::make_unique<Errand>()]() mutable {
        db::File file = db::openFile(path, DATABASE_KEY);
        post([then = std::move(then)] { then(getInstance() != nullptr); });
        errand.reset();
        return file;
    };
    // At the end of the process what runs last was registered first: the key's arithmetic must not go before
    // its user.
    OPENSSL_init_crypto(OPENSSL_INIT_LOAD_CRYPTO_STRINGS, nullptr);
    std::atexit([] {
        if (opening.valid()) opening.wait();
    });
    opening = std::async(std::launch::async, std::move(work));
}

static db::Opened opened = db::Opened::NoFile;

static bool useFile() {
    opened =
        db::use(opening.valid() ? opening.get() : db::openFile(DBManager::getDBFilePath(), DATABASE_KEY));
    return opened == db::Opened::Yes;
}

bool DBManager::replaceDamagedFile() {
    if (opened != db::Opened::NotOurs) return false;
    std::string path = getDBFilePath();
    for (const char* part : {"", "-wal", "-shm"})
        std::rename((path + part).c_str(), (path + ".damaged" + part).c_str());
    return reopenDatabase();
}

bool DBManager::init() {
    if (!db::isOpen() && !useFile()) {
        GameManager::logError("DB_ERROR", __PRETTY_FUNCTION__, "Open DB Fail", "");
        return false;
    }
    return createDB() && validateDatabaseVersion();
}

// All tables and columns come into being together, or the file stays as it was.
bool DBManager::createDB() {
    db::Scope scope;
    bool spirits = SystemApp::hasSkyUpdate();
    for (const schema::Table& table : schema::tables()) {
        if (table.spirits && !spirits) continue;
        if (!db::script(format("CREATE TABLE IF NOT EXISTS %s (%s)", table.name, table.columns)))
            return false;
    }
    // An old file may hold a boss twice; it then does without the index.
    (void)db::script("CREATE UNIQUE INDEX IF NOT EXISTS raid_idx ON TB_RAID_INFO (RAID_NO)");
    // What can't be brought up to date stays as it is: the next start tries again.
    (void)updateDatabase();
    return scope.commit();
}

static bool isSame(std::string_view a, std::string_view b) {  // as SQL compares names
    return std::ranges::equal(a, b, {}, ::tolower, ::tolower);
}

// Columns that an older file lacks.
static void addColumns(const schema::Table& table) {
    auto there = db::columns(table.name);
    if (there.empty()) return;  // a table that this app version doesn't have
    std::string_view rest = table.columns;
    while (!rest.empty()) {
        std::string_view line = rest.substr(0, rest.find(",\n"));
        rest.remove_prefix(std::min(rest.size(), line.size() + 2));
        if (line.starts_with('\n')) line.remove_prefix(1);
        std::string_view name = line.substr(0, line.find(' '));
        if (name == "PRIMARY" || std::ranges::any_of(there, [&](auto& one) { return isSame(one, name); }))
            continue;
        if (!db::script("ALTER TABLE " + std::string(table.name) + " ADD COLUMN " + std::string(line)))
            logLine(format("%s has no %.*s: ", table.name, static_cast<int>(name.size()), name.data()) +
                    db::lastError());
    }
}

bool DBManager::updateDatabase() {
    for (const schema::Table& table : schema::tables()) addColumns(table);

    // The user number has moved on through four columns, and the currencies into text columns.
    db::Scope scope;
    bool moved = true, isOld = getDBVersion() < schemaVersion;
    if (isOld)
        moved = db::exec("DBManager::updateDatabase2",
                         "UPDATE TB_USER SET USER_NO2 = USER_NO, USER_NO = '' WHERE USER_NO <> ''");
    moved = moved &&
            db::exec("DBManager::updateDatabase2",
                     "UPDATE TB_USER SET USER_NO3 = USER_NO2, USER_NO2 = '' WHERE USER_NO2 <> ''") &&
            db::exec("DBManager::updateDatabase2",
                     "UPDATE TB_USER SET USER_NO4 = USER_NO3, USER_NO3 = '' WHERE USER_NO3 <> ''") &&
            db::exec("DBManager::updateDatabase3",
                     "UPDATE TB_USER SET CASH_CHAR = CAST(CASH AS TEXT), CASH = 0 WHERE CASH > 0") &&
            db::exec("DBManager::updateDatabase3",
                     "UPDATE TB_USER SET MONEY_CHAR = CAST(MONEY AS TEXT), MONEY = 0 WHERE MONEY > 0");
    if (moved && isOld) setDBVersion(schemaVersion);
    return moved && scope.commit();
}

bool DBManager::validateDatabaseVersion() {
    int stored =
        db::value("DBManager::validateDatabaseVersion", "SELECT GAME_VERSION FROM TB_SYSTEM_INFO LIMIT 1", 0);
    int own = SystemApp::getVersionCode();
    if (stored > own) {
        GameManager::logError(
            format("DBManager::validateDatabaseVersion_the file is of version %d, the app of %d", stored,
                   own),
            __PRETTY_FUNCTION__, "", "");
        return false;
    }
    // On a full disk the player's dragons can still be read, and uploaded.
    (void)db::exec("DBManager::validateDatabaseVersion",
                   "UPDATE TB_SYSTEM_INFO SET DB_MOD_TIME = ?, GAME_VERSION = ?", Clock::seconds(), own);
    return true;
}

int DBManager::getDBVersion() { return db::value("DBManager::getDBVersion", "PRAGMA user_version", 0); }

void DBManager::setDBVersion(int version) { (void)db::script(format("PRAGMA user_version = %d", version)); }

bool DBManager::beginTransaction() { return db::script("BEGIN TRANSACTION"); }

bool DBManager::commitTransaction() {
    if (db::script("COMMIT TRANSACTION")) return true;
    logLine(db::lastError());
    return false;
}

bool DBManager::rollbackTransaction() { return db::script("ROLLBACK TRANSACTION"); }

bool DBManager::reopenDatabase() {
    DBManager* manager = getInstance();
    if (db::isOpen() && files::exists(getDBFilePath())) return true;
    db::close();  // of a file that has gone
    return manager && manager->init();
}

// --- the account row ---------------------------------------------------------------------------------------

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

// --- the whole state ---------------------------------------------------------------------------------------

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
