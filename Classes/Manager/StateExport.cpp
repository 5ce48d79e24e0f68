#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/StateDocument.h"
#include "Classes/Manager/SystemApp.h"
#include "engine/base/text.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <limits>
#include <unordered_map>

using namespace state;
using Writer = rapidjson::Writer<rapidjson::StringBuffer>;
using PassiveList = std::unordered_map<int, std::vector<std::pair<int, int>>>;  // by spirit

// Numbers are of 32 bits on the way, also where a text column holds more.
static int number(const db::Row& row, int column) {
    int64_t value = row.big(column);
    return static_cast<int>(
        std::clamp<int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

static void writeValues(Writer& writer, const Section& section, const db::Row& row,
                        const PassiveList& passives) {
    int at = 0;
    for (const Column& column : section.columns) {
        switch (column.type) {
        case Column::Integer: writer.Int(number(row, at++)); break;
        case Column::Real: {
            std::string text = format("%g", static_cast<double>(static_cast<float>(row.real(at++))));
            writer.RawValue(text.data(), text.size(), rapidjson::kNumberType);
            break;
        }
        case Column::Text: {
            std::string_view text = row.view(at++);
            writer.String(text.data() ? text.data() : "", static_cast<unsigned>(text.size()));
            break;
        }
        case Column::Passives:
            writer.StartArray();
            if (auto own = passives.find(row.integer(0)); own != passives.end())
                for (auto [type, level] : own->second) {
                    writer.StartArray();
                    writer.Int(type);
                    writer.Int(level);
                    writer.EndArray();
                }
            writer.EndArray();
        }
    }
}

static bool writeSection(Writer& writer, const Section& section, const PassiveList& passives = {}) {
    int value = section.none;
    bool any = false;
    if (section.shape != Shape::Row) writer.Key(section.name);
    if (section.shape == Shape::Rows || section.shape == Shape::Flat) writer.StartArray();
    auto onRow = [&](const db::Row& row) {
        switch (section.shape) {
        case Shape::Number: value = number(row, 0); return true;
        case Shape::Flat: writeValues(writer, section, row, passives); return true;
        case Shape::Row: writer.Key(section.name); [[fallthrough]];
        case Shape::Rows:
            any = true;
            writer.StartArray();
            writeValues(writer, section, row, passives);
            writer.EndArray();
        }
        return section.shape == Shape::Rows;
    };
    bool done = db::each(section.exportTag.c_str(), db::Sql::built(section.select), onRow);
    if (section.shape == Shape::Rows || section.shape == Shape::Flat) writer.EndArray();
    if (section.shape == Shape::Number) writer.Int(value);
    return done;
}

static std::optional<std::string> writeLog(const Section& log) {
    rapidjson::StringBuffer text;
    Writer writer(text);
    writer.StartObject();
    if (!writeSection(writer, log)) return std::nullopt;
    writer.EndObject();
    return std::string(text.GetString(), text.GetSize());
}

std::optional<std::string> DBManager::getUserDataJson() {
    rapidjson::StringBuffer text;
    Writer writer(text);
    writer.StartObject();
    writer.Key("VERSION");
    writer.Int(3);
    bool done = db::each("DBManager::getUserDataJson1", "SELECT USER_NO4 FROM TB_USER LIMIT 1",
                         [&](const db::Row& row) {
                             writer.Key("user_no");
                             writer.Int(number(row, 0));
                         });

    bool spirits = SystemApp::getVersionCode() > 400;
    PassiveList passives;
    if (spirits)
        done &= db::each("DBManager::getUserDataJson40",
                         "SELECT spirit_key_no, passive_type, passive_level FROM TB_SPIRITS_PASSIVE",
                         [&](const db::Row& row) {
                             passives[row.integer(0)].emplace_back(row.integer(1), row.integer(2));
                         });
    for (const Section& section : sections()) {
        if (isSpiritSection(section) && !spirits) break;
        if (!done) break;  // half a state must never take the place of the whole
        done = writeSection(writer, section, passives);
    }
    if (!done) return std::nullopt;
    writer.EndObject();
    return std::string(text.GetString(), text.GetSize());
}

// Only files of early releases hold this log. It goes once the server has it.
std::optional<std::string> DBManager::getUserLog() {
    if (!db::isOpen()) return std::nullopt;
    return db::columns(diamondLog().table).empty() ? "{}" : writeLog(diamondLog());
}
std::optional<std::string> DBManager::getUserLog2() { return writeLog(movementLog()); }
std::optional<std::string> DBManager::getLevelUpLog() { return writeLog(levelLog()); }

std::optional<StateUpload> StateUpload::build() {
    auto data = DBManager::getUserDataJson();
    auto diamonds = DBManager::getUserLog();
    auto movements = DBManager::getUserLog2();
    auto levels = DBManager::getLevelUpLog();
    if (!data || !diamonds || !movements || !levels) return std::nullopt;
    StateUpload upload;
    upload.data = std::move(*data);
    upload.diamondLog = std::move(*diamonds);
    upload.movementLog = std::move(*movements);
    upload.levelLog = std::move(*levels);
    upload.saveCount = DBManager::getSaveCnt() + 1;
    upload.lastMovement =
        db::value("DBManager::getUserLog22", "SELECT max(r_no) FROM TB_USE_LOG2", int64_t{0});
    upload.lastLevel = db::value("DBManager::getLevelUpLog2", "SELECT max(r_no) FROM TB_LV_LOG", int64_t{0});
    return upload;
}

bool StateUpload::accepted() const {
    if (DBManager::getSaveCnt() + 1 != saveCount)
        return true;  // another player, or another answer, came first
    db::Scope scope;
    if (diamondLog != "{}" && !db::script("DROP TABLE IF EXISTS TB_DIA_USE_LOG")) return false;
    DBManager::setSaveCnt(saveCount);
    return DBManager::deleteLogTable(lastMovement, lastLevel) && scope.commit();
}
