/*
 * Runs the game's SQL on a single encrypted SQLite connection. detail::run takes a prepared
 * statement from the idle cache, binds, steps through the rows and gives it back. Scope maps
 * nested units of work to savepoints, and its counter lets run refuse writes once SQLite has
 * rolled everything back by itself. openFile works on a handle of its own without touching the
 * shared state; use() then puts that handle in place. The connection, the cache and the counters
 * are unguarded, so the rest must stay on one thread.
 */
#include "Classes/Manager/Database.h"

#include "Classes/Manager/GameManager.h"
#include "engine/base/text.h"
#include "engine/base/watch.h"

#define SQLITE_HAS_CODEC  // declares the key calls
#include <sqlcipher/sqlite3.h>

#include <unordered_map>
#include <unordered_set>

namespace db {

static sqlite3* connection = nullptr;

// What the count of changed rows doesn't show: rows that were taken back, another file, a script.
static uint32_t turns = 0;

// Puts `turns` in the upper 32 bits and SQLite's change count in the lower ones: 3 turns and 5
// changes give 12884901893. Compare it for equality only.
int64_t state() {
    uint32_t changed = connection ? static_cast<uint32_t>(sqlite3_total_changes(connection)) : 0;
    return static_cast<int64_t>(turns) << 32 | changed;
}

// Statements are prepared once. One that is still being read is not disturbed: its second user gets another.
static std::unordered_map<const char*, sqlite3_stmt*> idle;

int Row::integer(int column) const { return sqlite3_column_int(statement, column); }
int64_t Row::big(int column) const { return sqlite3_column_int64(statement, column); }
double Row::real(int column) const { return sqlite3_column_double(statement, column); }
std::string Row::text(int column) const { return std::string(view(column)); }
std::string_view Row::view(int column) const {
    // The text must be fetched before its size, as the fetch may convert the value and so change
    // the byte count. NULL comes back as a null pointer and turns into an empty view.
    auto bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    return bytes ? std::string_view(bytes, static_cast<size_t>(sqlite3_column_bytes(statement, column)))
                 : std::string_view();
}

Sql Sql::built(const std::string& statement) {
    static std::unordered_set<std::string> kept;  // whose texts don't move
    // Inserting an equal text again yields the string already kept, hence the same address and the
    // same cache entry.
    return Sql(kept.insert(statement).first->c_str(), 0);
}

// The cache compares addresses, not characters. Removing the entry marks the statement as in use,
// so a query started from a row callback can't reset the one around it.
static sqlite3_stmt* take(Sql sql) {
    if (auto found = idle.find(sql.text); found != idle.end()) {
        sqlite3_stmt* statement = found->second;
        idle.erase(found);
        return statement;
    }
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(connection, sql.text, -1, &statement, nullptr) != SQLITE_OK) return nullptr;
    return statement;
}

// The reset ends the read and makes the statement ready for new bindings. If a nested use has
// already returned a twin, the cache keeps that one and this one is finalized.
static void giveBack(Sql sql, sqlite3_stmt* statement) {
    sqlite3_reset(statement);
    if (!idle.emplace(sql.text, statement).second) sqlite3_finalize(statement);
}

// Places count from 1. An empty view may hold a null pointer, which SQLite would bind as NULL,
// hence the "". SQLITE_STATIC means that SQLite doesn't copy the text, so the values must live
// until the stepping is over.
static void bind(sqlite3_stmt* statement, std::span<const Value> values) {
    int place = 0;
    for (const Value& value : values) {
        ++place;
        if (value.kind == Value::Integer) sqlite3_bind_int64(statement, place, value.integer);
        else if (value.kind == Value::Real) sqlite3_bind_double(statement, place, value.real);
        else
            sqlite3_bind_text(statement, place, value.text.empty() ? "" : value.text.data(),
                              static_cast<int>(value.text.size()), SQLITE_STATIC);
    }
}

// How many scopes are open. When the disk is full, the database may take back all of them at once: what they
// still write must not take effect on its own.
static int scopes = 0;
// An open savepoint keeps autocommit off. If it is on while scopes are counted, the transaction
// has ended underneath them.
static bool isTakenBack() { return scopes > 0 && connection && sqlite3_get_autocommit(connection); }

static bool fail(const Op& op, const std::string& why = lastError()) {
    GameManager::logError(format("%s_%s", op.tag, why.c_str()), op.function, "", "");
    return false;
}

bool detail::run(const Op& op, Sql sql, std::span<const Value> values, OnRow onRow, void* context) {
    if (!connection) return fail(op);
    sqlite3_stmt* statement = take(sql);
    if (!statement) return fail(op);
    if (isTakenBack() && !sqlite3_stmt_readonly(statement)) {
        giveBack(sql, statement);
        return fail(op, "what belongs with it was taken back");
    }
    // A reset keeps old bindings, so a place left out would silently reuse the value of an earlier
    // run.
    if (sqlite3_bind_parameter_count(statement) > static_cast<int>(values.size())) {
        giveBack(sql, statement);
        return fail(op, "a value is missing");
    }
    Watch watch(op.tag);
    bind(statement, values);
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW)
        if (onRow && !onRow(context, Row(statement))) break;
    // SQLITE_ROW remains when the callback had seen enough, which is a success. A failure is
    // reported before giveBack, while the connection still holds its error text.
    bool done = result == SQLITE_DONE || result == SQLITE_ROW || fail(op);
    giveBack(sql, statement);
    return done;
}

static bool command(sqlite3* file, const std::string& statement) {
    return sqlite3_exec(file, statement.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
}
static bool plain(const std::string& statement) { return connection && command(connection, statement); }

// All savepoints share one name, and SQLite takes the innermost match, so scopes must end in
// reverse order. One that couldn't open doesn't count, and its commit() returns false.
Scope::Scope() : open(!isTakenBack() && plain("SAVEPOINT scope")) { scopes += open; }

// ROLLBACK TO leaves the savepoint standing, so RELEASE must follow. The change count doesn't fall
// on a rollback, hence the extra turn.
Scope::~Scope() {
    if (!open) return;
    plain("ROLLBACK TO scope"), plain("RELEASE scope");
    --scopes;
    ++turns;
}

// A failed release leaves `open` set, so the destructor still rolls back. An inner commit only
// merges into the scope around it, which can yet take it back.
bool Scope::commit() {
    if (!open || !plain("RELEASE scope")) return false;
    open = false;
    --scopes;
    return true;
}

// Only the first Durable raises the level and only the last one lowers it, so they may nest. In
// WAL mode, NORMAL doesn't sync at each commit; FULL does.
static int durables = 0;

Durable::Durable() {
    if (durables++ == 0) plain("PRAGMA synchronous=FULL");
}
Durable::~Durable() {
    if (--durables == 0) plain("PRAGMA synchronous=NORMAL");
}

// Files of the first releases are keyed with fewer rounds.
static constexpr int firstKeyRounds = 4000;

static bool changeKey(sqlite3* file, std::string_view key) {
    return command(file, "PRAGMA rekey_kdf_iter = " + std::to_string(DATABASE_KEY_ROUNDS)) &&
           sqlite3_rekey(file, key.data(), static_cast<int>(key.size())) == SQLITE_OK;
}

File openFile(const std::string& path, std::string_view key) {
    // Tried in order, each on a fresh handle: the present rounds, the old rounds with a renewal of
    // the key, and the old rounds as they are, in case the renewal fails.
    constexpr struct {
        int rounds;
        bool renew;
    } ways[] = {{DATABASE_KEY_ROUNDS, false}, {firstKeyRounds, true}, {firstKeyRounds, false}};
    std::string problem;
    bool isReadable = false;  // only something else went wrong
    for (auto [rounds, renew] : ways) {
        sqlite3* file = nullptr;
        int how = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;  // one thread at a time
        if (sqlite3_open_v2(path.c_str(), &file, how, nullptr) != SQLITE_OK) {
            // A failed open can still leave a handle that has to be closed.
            sqlite3_close_v2(file);
            return {Opened::NoFile};
        }
        sqlite3_extended_result_codes(file, 1);
        sqlite3_busy_timeout(file, 2000);
        sqlite3_key(file, key.data(), static_cast<int>(key.size()));
        // The library's version 4 has another form of its own; version 3 doesn't know the statement.
        command(file, "PRAGMA cipher_compatibility = 3");
        command(file, "PRAGMA kdf_iter = " + std::to_string(rounds));
        // A wrong key shows at the first read only.
        if (command(file, "SELECT count(*) FROM sqlite_master") && (!renew || changeKey(file, key)) &&
            command(file, "PRAGMA journal_mode=WAL") && command(file, "PRAGMA synchronous=NORMAL")) {
            command(file, "PRAGMA secure_delete=OFF");  // what was deleted is encrypted, too
            return {Opened::Yes, file};
        }
        if (problem.empty()) problem = sqlite3_errmsg(file);
        // Extended codes carry the basic one in the low byte: 267 & 0xff is 11, SQLITE_CORRUPT.
        int reason = sqlite3_errcode(file) & 0xff;
        // A single attempt that failed for another reason, such as a lock, is enough to answer
        // NoFile instead of NotOurs.
        isReadable = isReadable || (reason != SQLITE_NOTADB && reason != SQLITE_CORRUPT);
        sqlite3_close_v2(file);
    }
    logLine("The database can't be read: " + problem);
    return {isReadable ? Opened::NoFile : Opened::NotOurs};
}

// The old statements belong to the old connection, so close() comes first. A failed File brings a
// null connection and leaves no database in use.
Opened use(File file) {
    close();
    connection = file.connection;
    return file.result;
}

void close() {
    for (auto& [text, statement] : idle) sqlite3_finalize(statement);
    idle.clear();
    if (connection) sqlite3_close_v2(connection);
    connection = nullptr;
    ++turns;
}

bool script(const std::string& statements) {
    // Counted even on failure, since the statements before the failing one may have taken effect.
    ++turns;
    return !isTakenBack() && plain(statements);
}

std::vector<std::string> columns(const char* table) {
    std::vector<std::string> names;
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(connection, format("PRAGMA table_info(%s)", table).c_str(), -1, &statement, nullptr);
    while (sqlite3_step(statement) == SQLITE_ROW) names.push_back(Row(statement).text(1));
    sqlite3_finalize(statement);
    return names;
}

bool isOpen() { return connection != nullptr; }
std::string lastError() { return connection ? sqlite3_errmsg(connection) : "no database"; }

}  // namespace db
