#include "Classes/Manager/DBManager.h"

#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Schema.h"
#include "Classes/Manager/SystemApp.h"
#include "engine/base/clock.h"
#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/files/files.h"

#include <openssl/crypto.h>

#include <algorithm>
#include <cstdlib>
#include <future>

static constexpr int schemaVersion = 1;

DBManager* DBManager::getInstance() {
    static DBManager* instance = nullptr;
    if (instance) return instance;
    instance = new DBManager;
    return instance->init() ? instance : nullptr;
}

std::string DBManager::getDBFilePath() { return files::writable() + "core.sdb"; }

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

static db::Opened useFile() {
    return db::use(opening.valid() ? opening.get() : db::openFile(DBManager::getDBFilePath(), DATABASE_KEY));
}

bool DBManager::init() {
    if (!db::isOpen() && useFile() != db::Opened::Yes) {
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
