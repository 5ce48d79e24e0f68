#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/JsonText.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/StateDocument.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Manager/Util.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <unordered_map>

using namespace state;
using PassiveList = std::unordered_map<int, std::vector<std::pair<int, int>>>;  // by spirit

// Numbers are of 32 bits on the way, also where a text column holds more.
static int64_t number(const db::Row& row, int column) {
    return std::clamp<int64_t>(row.big(column), std::numeric_limits<int>::min(),
                               std::numeric_limits<int>::max());
}

// Of single precision; one that is too large for it is nothing that a server could read.
static double real(const db::Row& row, int column) {
    double value = row.real(column);
    return std::abs(value) <= std::numeric_limits<float>::max() ? static_cast<float>(value) : 0;
}

static void writeValues(JsonText& json, const Section& section, const db::Row& row,
                        const PassiveList& passives) {
    int at = 0;
    for (const Column& column : section.columns) {
        switch (column.type) {
        case Column::Integer: json.integer(number(row, at++)); break;
        case Column::Time: json.integer(row.big(at++)); break;
        case Column::Real: json.raw(format("%g", real(row, at++))); break;
        case Column::Text: json.string(row.view(at++)); break;
        case Column::Digits: json.string(std::to_string(row.big(at++))); break;
        case Column::Passives:
            json.open('[');
            if (auto own = passives.find(row.integer(0)); own != passives.end())
                for (auto [type, level] : own->second) json.open('[').integer(type).integer(level).close(']');
            json.close(']');
        }
    }
}

static bool writeSection(JsonText& json, const Section& section, const PassiveList& passives = {}) {
    int64_t value = section.none;
    bool isList = section.shape == Shape::Rows || section.shape == Shape::Flat;
    if (section.shape != Shape::Row) json.key(section.name);
    if (isList) json.open('[');
    auto onRow = [&](const db::Row& row) {
        if (section.shape == Shape::Number) return value = number(row, 0), true;
        if (section.shape == Shape::Flat) return writeValues(json, section, row, passives), true;
        if (section.shape == Shape::Row) json.key(section.name);
        json.open('[');
        writeValues(json, section, row, passives);
        json.close(']');
        return section.shape == Shape::Rows;
    };
    bool done = db::each(section.exportTag.c_str(), db::Sql::built(section.select), onRow);
    if (isList) json.close(']');
    if (section.shape == Shape::Number) json.integer(value);
    return done;
}

static std::optional<std::string> writeLog(const Section& log) {
    int64_t rows = db::value(log.exportTag.c_str(), db::Sql::built(log.count), int64_t{0});
    JsonText json(static_cast<size_t>(rows) * 80 + 100);
    json.open('{');
    if (!writeSection(json, log)) return std::nullopt;
    return json.close('}').take();
}

std::optional<std::string> DBManager::getUserDataJson() {
    JsonText json(1 << 15);
    json.open('{').key("VERSION").integer(3);
    bool done = db::each("DBManager::getUserDataJson1", "SELECT USER_NO4 FROM TB_USER LIMIT 1",
                         [&](const db::Row& row) { json.key("user_no").integer(number(row, 0)); });

    bool spirits = SystemApp::hasSkyUpdate();
    PassiveList passives;
    if (spirits)
        done &= db::each("DBManager::getUserDataJson40",
                         "SELECT spirit_key_no, passive_type, passive_level FROM TB_SPIRITS_PASSIVE",
                         [&](const db::Row& row) {
                             passives[row.integer(0)].emplace_back(row.integer(1), row.integer(2));
                         });
    for (const Section& section : sections()) {
        if (isSpiritSection(section) && !spirits) break;
        if (isForKeys(section) && !NetworkManager::knowsKeys()) continue;
        if (!done) return std::nullopt;  // half a state must never take the place of the whole
        done = writeSection(json, section, passives);
    }
    if (!done) return std::nullopt;
    return json.close('}').take();
}

// Only files of early releases hold this log. It goes once the server has it.
std::optional<std::string> DBManager::getUserLog() {
    if (!db::isOpen()) return std::nullopt;
    return db::columns(diamondLog().table).empty() ? "{}" : writeLog(diamondLog());
}
std::optional<std::string> DBManager::getUserLog2() { return writeLog(movementLog()); }
std::optional<std::string> DBManager::getLevelUpLog() { return writeLog(levelLog()); }

// For a server that keeps no receipts: its copy comes back without, and then the device knows them.
static std::string noteReceipts(const std::string& state) {
    db::Op op = "StateUpload::noteReceipts";
    std::string sum = Util::md5(state);
    if (db::value(op,
                  "SELECT count(*) FROM TB_RECEIPTS WHERE KEY NOT IN"
                  " (SELECT KEY FROM TB_SENT_STATES WHERE STATE = ?)",
                  0, sum))
        (void)db::exec(op,
                       "INSERT OR IGNORE INTO TB_SENT_STATES (USER_NO, KEY, STATE)"
                       " SELECT USER_NO4, KEY, ? FROM TB_RECEIPTS, TB_USER",
                       sum);
    return sum;
}

std::optional<StateUpload> StateUpload::build() {
    db::Scope oneMoment;  // one reading of the file, not fifty
    auto data = DBManager::getUserDataJson();
    auto diamonds = DBManager::getUserLog();
    auto movements = DBManager::getUserLog2();
    auto levels = DBManager::getLevelUpLog();
    (void)oneMoment.commit();  // taking nothing back would make every list read its rows again
    if (!data || !diamonds || !movements || !levels) return std::nullopt;
    StateUpload upload;
    if (!NetworkManager::knowsKeys()) upload.sum = noteReceipts(*data);
    upload.data = std::move(*data);
    upload.diamondLog = std::move(*diamonds);
    upload.movementLog = std::move(*movements);
    upload.levelLog = std::move(*levels);
    upload.credited =
        db::list("StateUpload::credited",
                 "SELECT KEY FROM TB_RECEIPTS WHERE KEY IN"
                 " (SELECT RECEIPT FROM TB_PURCHASES UNION SELECT 'mycard-' || TX FROM TB_PAYMENTS)",
                 [](const db::Row& row) { return row.text(0); });
    upload.saveCount = int64_t{DBManager::getSaveCnt()} + 1;
    upload.lastMovement =
        db::value("DBManager::getUserLog22", "SELECT max(r_no) FROM TB_USE_LOG2", int64_t{0});
    upload.lastLevel = db::value("DBManager::getLevelUpLog2", "SELECT max(r_no) FROM TB_LV_LOG", int64_t{0});
    return upload;
}

// Nobody needs to give it once more.
static bool closeRecord(const std::string& receipt) {
    const db::Op op = "StateUpload::closeRecord";
    return db::exec(op, "DELETE FROM TB_PURCHASES WHERE RECEIPT = ?", receipt) &&
           db::exec(op, "UPDATE TB_PAYMENTS SET IS_DONE = 1 WHERE 'mycard-' || TX = ?", receipt) &&
           db::exec(op, "DELETE FROM TB_RECEIPTS WHERE KEY = ?", receipt);
}

bool StateUpload::accepted() const {
    if (int64_t{DBManager::getSaveCnt()} + 1 != saveCount)
        return true;  // another player, or another answer, came first
    db::Scope scope;
    if (diamondLog != "{}" && !db::script("DROP TABLE IF EXISTS TB_DIA_USE_LOG")) return false;
    DBManager::setSaveCnt(saveCount);
    return std::ranges::all_of(credited, closeRecord) &&
           db::exec(
               "StateUpload::accepted",
               "DELETE FROM TB_SENT_STATES WHERE STATE != ? AND USER_NO IN (SELECT USER_NO4 FROM TB_USER)",
               sum) &&
           DBManager::deleteLogTable(lastMovement, lastLevel) && scope.commit();
}
