#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/StateDocument.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Manager/Util.h"
#include "engine/base/text.h"

#include <rapidjson/document.h>

#include <algorithm>
#include <limits>

using namespace state;
using Json = rapidjson::Value;

// What stands at a place of a document; null where there is nothing.
static const Json* at(const Json& object, const std::string& member) {
    if (!object.IsObject()) return nullptr;
    auto found = object.FindMember(member.c_str());
    return found == object.MemberEnd() || found->value.IsNull() ? nullptr : &found->value;
}
static const Json* at(const Json& array, size_t position) {
    return array.IsArray() && position < array.Size() ? &array[static_cast<unsigned>(position)] : nullptr;
}

static int integer(const Json* value, int none) {
    if (!value || !value->IsNumber()) return none;
    if (value->IsInt()) return value->GetInt();
    constexpr double least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(value->GetDouble(), least, most));
}

static std::string_view text(const Json* value) {
    return value && value->IsString() ? std::string_view(value->GetString(), value->GetStringLength()) : "";
}

// Reads one document into the tables, all within the caller's scope.
class StateReader {
public:
    explicit StateReader(const Json& from) : document(from), legacy(!at(from, "VERSION")) {}

    bool read() {
        bool spirits = SystemApp::hasSkyUpdate();
        for (const Section& section : sections()) {
            if (legacy && section.legacy == Legacy::No) continue;
            if (isSpiritSection(section) && !spirits) break;
            if (!readSection(section)) return false;
        }
        return true;
    }

private:
    bool readSection(const Section& section) {
        tag = (legacy ? "DBManager::setUserDataV2" : "DBManager::setUserDataV3") + section.restoreTag;
        const Json* value = at(document, section.name);
        if (section.name == std::string_view("SCENARIO"))  // replaced by the list of chapters
            return at(document, "SCENARIO_V2") || writeRow(section, Json(integer(value, 0)));
        bool fits = value && (value->IsArray() || section.shape == Shape::Number ||
                              (legacy && section.shape == Shape::Row && value->IsObject()));
        if (!fits) value = nullptr;
        if (!value) {
            bool needed = legacy ? section.legacy == Legacy::Required : section.required;
            if (needed) logLine(format("The state document lacks %s", section.name));
            return !needed;
        }
        if (section.shape == Shape::Rows) {
            for (const Json& row : value->GetArray())
                if (!writeRow(section, row)) return false;
            return true;
        }
        if (section.shape == Shape::Flat) {
            for (size_t from = 0; from < value->Size(); from += section.columns.size())
                if (!writeRow(section, *value, from)) return false;
            return true;
        }
        bool nothing = section.columns.size() == 1 && value->IsArray() && value->Empty();
        return nothing || writeRow(section, *value);
    }

    bool writeRow(const Section& section, const Json& row, size_t from = 0) {
        values.clear();
        for (size_t i = 0; i < section.columns.size(); ++i) {
            const Column& column = section.columns[i];
            const Json* value = section.shape == Shape::Number ? &row
                              : legacy                         ? at(row, column.legacyName)
                                                               : at(row, from + i);
            int none = legacy ? 0 : column.none;
            if (column.type == Column::Integer) values.emplace_back(integer(value, none));
            else if (column.type == Column::Time)
                values.emplace_back(value && value->IsInt64() ? value->GetInt64() : int64_t{none});
            else if (column.type == Column::Text) values.emplace_back(text(value));
            else if (column.type == Column::Real)
                values.emplace_back(value && value->IsNumber() ? static_cast<double>(value->GetFloat())
                                                               : 0.0);
            else if (value && value->IsArray() && !writePassives(values[0], *value)) return false;
        }
        return db::exec(tag.c_str(), db::Sql::built(section.write), std::span<const db::Value>(values));
    }

    static bool writePassives(const db::Value& spirit, const Json& list) {
        for (const Json& passive : list.GetArray())
            if (!db::exec("DBManager::setUserDataV3_39",
                          "INSERT INTO TB_SPIRITS_PASSIVE (spirit_key_no, passive_type, passive_level) "
                          "VALUES (?, ?, ?)",
                          spirit, integer(at(passive, 0), 0), integer(at(passive, 1), 0)))
                return false;
        return true;
    }

    const Json& document;
    bool legacy;  // the older form, whose rows are objects with named members
    std::string tag;
    std::vector<db::Value> values;
};

bool DBManager::setUserData(const std::string& document, int userNo, const std::string& nickname) {
    if (document.empty()) return setUserNoAndUserID(userNo, nickname);
    rapidjson::Document parsed;
    parsed.Parse<rapidjson::kParseIterativeFlag>(document.data(), document.size());
    const Json* version = parsed.IsObject() ? at(parsed, "VERSION") : nullptr;
    if (parsed.HasParseError() || !parsed.IsObject() ||
        (version && (!version->IsInt() || version->GetInt() != 3))) {
        logLine(format("The state document of %zu bytes can't be read", document.size()));
        return false;
    }
    db::Scope scope;
    return setUserNoAndUserID(userNo, nickname) && StateReader(parsed).read() &&
           db::exec("DBManager::setUserData",
                    "INSERT OR IGNORE INTO TB_RECEIPTS (KEY) SELECT KEY FROM TB_SENT_STATES WHERE STATE = ?",
                    Util::md5(document)) &&
           scope.commit();
}
