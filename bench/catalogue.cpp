// What it costs to apply the master data, beside the database's own work on the same rows: 320 dragons, 170
// monsters, 450 items, 300 cards and 600 random rows.
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Manager/Schema.h"
#include "Classes/Session/MasterData.h"
#include "desktop/phone.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <deque>
#include <filesystem>
#include <functional>
#include <sstream>

namespace {

// The shortest of 30 rounds, since disturbances from outside only add time.
double milliseconds(const std::function<void()>& work) {
    double best = 1e9;
    for (int round = 0; round < 30; ++round) {
        auto start = std::chrono::steady_clock::now();
        work();
        std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
        best = std::min(best, spent.count());
    }
    return best;
}

// The member is the table's key in the reply, the name the one it has in the database.
struct Table {
    const char *member, *name;
    int rows;
};
constexpr Table tables[] = {
    {"Dragons", "TB_DRAGONS_NEW", 320}, {"Monsters", "TB_MONSTERS_NEW", 170}, {"Items", "TB_ITEMS_NEW", 450},
    {"Card", "TB_CARD", 300},           {"Random", "TB_RANDOM", 600},
};

struct Insert {
    db::Sql sql;
    std::vector<db::Value> values;
};

// The same rows as the server sends them, and as inserts that are ready to run.
class Rows {
public:
    // The reply already has its opening by now, because members are initialized before this body
    // runs; add puts a comma before each table, and the last brace closes the whole.
    Rows() {
        for (const Table& table : tables) add(table);
        reply += "}";
    }
    std::string reply = R"({"result":1,"currentTime":"1400000000")";
    // One for each row of each table, 320 + 170 + 450 + 300 + 600 = 1840 in all, in the order of
    // the reply.
    std::deque<Insert> inserts;

private:
    struct Column {
        std::string name, type;
    };
    // As the schema declares them, one a line, without those that the server doesn't send.
    static std::vector<Column> columnsOf(const std::string& table) {
        std::vector<Column> columns;
        for (const schema::Table& known : schema::tables()) {
            if (known.name != table) continue;
            std::istringstream lines(known.columns);
            for (std::string line; std::getline(lines, line);) {
                Column column;
                // Takes the first two words of the line: "D_NO integer NOT NULL" gives "D_NO" and
                // "integer". A line with fewer leaves the type empty and is dropped below, as is
                // the one that declares the primary key.
                std::istringstream(line) >> column.name >> column.type;
                bool sent = table != "TB_CARD" || column.name.starts_with("D_") || column.name == "CARD_NO";
                if (!column.type.empty() && column.name != "PRIMARY" && sent) columns.push_back(column);
            }
        }
        return columns;
    }

    void add(const Table& table) {
        std::vector<Column> columns = columnsOf(table.name);
        std::string names, places;
        for (const Column& column : columns) {
            names += (names.empty() ? "" : ", ") + column.name;
            places += places.empty() ? "?" : ", ?";
        }
        // For columns A and B this ends in "(A, B) VALUES (?, ?)". REPLACE lets the repeated
        // rounds write the same keys again.
        db::Sql sql = db::Sql::built(texts.emplace_back("INSERT OR REPLACE INTO " + std::string(table.name) +
                                                        " (" + names + ") VALUES (" + places + ")"));
        reply += ",\"" + std::string(table.member) + "\":[";
        for (int no = 1; no <= table.rows; ++no) {
            Insert& insert = inserts.emplace_back(Insert{sql, {}});
            for (const Column& column : columns) {
                // The first column also opens the row's object, so a table needs at least one
                // column. Two rows of A and B become {"A":1,"B":1},{"A":2,"B":2}.
                reply += (&column == &columns[0] ? (no == 1 ? "{\"" : ",{\"") : ",\"") + column.name + "\":";
                // The row's number serves as the value, so a key column of these types differs
                // from row to row. The statement and the reply must get the same value, or the two
                // measurements would no longer write the same rows.
                if (column.type == "integer" || column.type == "varchar(100)") {
                    insert.values.emplace_back(no);
                    reply += std::to_string(no);
                } else {
                    // These texts hold no quotes or backslashes, so they can go into the reply
                    // without escaping.
                    const std::string& text = texts.emplace_back(
                        column.type == "varchar(10)" ? "ETC" : "What it says, number " + std::to_string(no));
                    insert.values.emplace_back(text);
                    reply += "\"" + text + "\"";
                }
            }
            reply += "}";
        }
        reply += "]";
    }

    // A deque, because adding at its end leaves references to the earlier strings valid; in a
    // vector they could move while statements and values are still being made from them.
    std::deque<std::string> texts;
};

}  // namespace

int main() {
    auto folder = std::filesystem::temp_directory_path() / "catalogue-bench";
    std::filesystem::remove_all(folder);
    if (!phone::start({.folder = folder, .drawing = false}) || !DBManager::getInstance()) return 1;
    Rows rows;
    // Statements and values are ready beforehand, so that only the database's work is timed, with
    // the commit included.
    double bare = milliseconds([&] {
        db::Scope scope;
        for (const Insert& insert : rows.inserts)
            (void)db::exec("bench", insert.sql, std::span<const db::Value>(insert.values));
        (void)scope.commit();
    });
    // Parsing the reply is part of the measured time, unlike putting it together.
    double applied = milliseconds([&] {
        MasterData::onCompleteLoadGameData(Reply::parse(rows.reply), [](const MasterData::News*) {});
    });
    std::printf("master data %.2f ms, its %zu inserts alone %.2f ms: %.2f times\n", applied,
                rows.inserts.size(), bare, applied / bare);
    std::filesystem::remove_all(folder);
    phone::end(0);
}
