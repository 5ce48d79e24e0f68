#include "server/world.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>

namespace server::world {

namespace {

struct Table {
    std::vector<std::pair<std::string, std::string>> common;  // what all rows have
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows;  // as many cells as there are columns
    std::map<std::string, std::string> words;    // its texts in the player's language
};

// Cells stand at least two spaces apart. The first is empty when the line begins with them.
std::vector<std::string> cells(std::string_view line) {
    constexpr std::string_view gap = "  ";
    std::vector<std::string> found;
    if (line.starts_with(gap)) found.emplace_back();
    for (size_t at = line.find_first_not_of(' '); at != line.npos; at = line.find_first_not_of(' ', at)) {
        size_t end = std::min(line.find(gap, at), line.size());
        found.emplace_back(line.substr(at, end - at));
        at = end;
    }
    return found;
}

std::string path(const std::string& name) { return WORLD "/" + name + ".txt"; }

Table read(const std::string& name) {
    constexpr std::string_view equals = " = ";
    Table table;
    std::ifstream file(path(name));
    if (!file) std::fprintf(stderr, "server: the world has no table \"%s\"\n", name.c_str());
    std::string line;
    for (int number = 1; std::getline(file, line); ++number) {
        if (line.empty() || line[0] == '#') continue;
        std::vector<std::string> row = cells(line);
        if (table.columns.empty() && line.find(equals) != line.npos) {
            for (const std::string& cell : row) {
                size_t middle = std::min(cell.find(equals), cell.size());
                table.common.emplace_back(cell.substr(0, middle),
                                          cell.substr(std::min(middle + 3, cell.size())));
            }
        } else if (table.columns.empty()) {
            table.columns = std::move(row);
        } else if (row.size() == table.columns.size()) {
            if (row[0].empty() && !table.rows.empty()) row[0] = table.rows.back()[0];
            table.rows.push_back(std::move(row));
        } else {
            std::fprintf(stderr, "server: %s.txt:%d has %zu cells in place of %zu\n", name.c_str(), number,
                         row.size(), table.columns.size());
        }
    }
    return table;
}

// Makes rows of tables, which are read once.
class World {
public:
    explicit World(std::string_view language) : language(language) {}

    std::vector<Json> rows(const std::string& name) {
        std::vector<Json> all;
        const Table& from = table(name);
        for (const auto& cells : from.rows) {
            Json& row = all.emplace_back();
            add(row, from, cells, 0);
            for (const auto& [member, value] : from.common) row[member] = value;
        }
        return all;
    }

private:
    const Table& table(const std::string& name) {
        auto known = tables.find(name);
        if (known != tables.end()) return known->second;
        Table& table = tables[name] = read(name);
        table.words = words(name, language);
        return table;
    }

    void add(Json& row, const Table& from, const std::vector<std::string>& cells, size_t first) {
        for (size_t i = first; i < cells.size(); ++i) {
            std::string member = from.columns[i], value = cells[i] == "-" ? "" : cells[i];
            if (member.ends_with(':')) {
                addRowOf(row, member.substr(0, member.size() - 1) + "s", value);
                continue;
            }
            auto word = from.words.find(value);
            row[member] = word != from.words.end() ? word->second : value;
        }
    }

    // The columns of another table's row; or its lines, when it has one row for each.
    void addRowOf(Json& row, const std::string& name, const std::string& key) {
        const Table& from = table(name);
        for (const auto& cells : from.rows) {
            if (cells[0] != key) continue;
            if (from.columns[1] != "line") return add(row, from, cells, 1);
            Json line;
            add(line, from, cells, 1);
            row[line["line"].string()] = line["text"];
        }
    }

    std::string language;
    std::map<std::string, Table> tables;
};

// The dragons, and those that are like one of them but for what their own row says.
std::vector<Json> dragons(World& world) {
    std::vector<Json> all = world.rows("dragons");
    std::map<std::string, Json> known;
    for (const Json& dragon : all) known[dragon["D_NO"].string()] = dragon;
    for (const Json& own : world.rows("dragon-kin")) {
        Json& dragon = all.emplace_back(known[own["like"].string()]);
        for (const auto& [member, value] : own.members()) {
            std::string text = value.string();
            if (text.empty() || member == "like") continue;
            if (size_t name = text.find("%s"); name != text.npos)
                text.replace(name, 2, dragon[member].string());
            dragon[member] = text;
        }
    }
    return all;
}

struct Section {
    const char* member;
    const char* table;
    const char* picture = nullptr;  // this member is the row's number where it says nothing else
};
constexpr Section sections[] = {
    {"Dragons", "dragons", "D_IMAGE"},
    {"Monsters", "monsters", "MONSTER_PHOTO_URL"},
    {"war_monsters", "war-monsters"},
    {"Items", "items", "PHOTO_URL"},
    {"wonderSellerInfo", "merchant"},
    {"EXP", "levels"},
    {"FRIENDLY_RATE", "friendship"},
    {"Card", "cards"},
    {"Random", "chances"},
    {"guildItemInfo", "guild-shop"},
    {"guildBufInfo", "guild-buffs"},
    {"guildExpInfo", "guild-levels"},
    {"guildStorageList", "guild-storage"},
    {"WarMission", "war-missions"},
    {"Spirits", "spirits"},
    {"SpiritExp", "spirit-levels"},
};

}  // namespace

std::map<std::string, std::string> words(const std::string& name, std::string_view language) {
    if (language == "cn") language = "tw";  // nearer to the player than English
    std::string file = name + "-words";
    if (!std::filesystem::exists(path(file))) return {};
    Table table = read(file);
    auto column = std::ranges::find(table.columns, language);
    if (column == table.columns.end()) return {};
    std::map<std::string, std::string> words;
    for (const auto& row : table.rows)
        words[row[0]] = row[static_cast<size_t>(column - table.columns.begin())];
    return words;
}

std::vector<Json> rows(const std::string& table, std::string_view language) {
    return World(language).rows(table);
}

Json catalogue(std::string_view language) {
    World world(language);
    Json all;
    for (const Section& section : sections) {
        std::string_view table = section.table;
        std::vector<Json> rows = table == "dragons" ? dragons(world) : world.rows(section.table);
        if (section.picture)
            for (Json& row : rows)
                if (row[section.picture].string().empty()) row[section.picture] = row.members()[0].second;
        all[section.member] = Json::list(std::move(rows));
    }
    return all;
}

int64_t changedAt() {
    using namespace std::chrono;
    int64_t newest = INT64_MIN;  // the files' clock is below 0 in our days
    for (auto& file : std::filesystem::directory_iterator(WORLD))
        newest = std::max(newest, duration_cast<seconds>(file.last_write_time().time_since_epoch()).count());
    return newest;
}

}  // namespace server::world
