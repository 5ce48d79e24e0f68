// What it costs to write the player's state out and to take it back, beside the database's own work on the
// same rows: an account with 50 dragons, 99 accessories, 400 kinds of items and 5,000 log rows.
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Manager/StateDocument.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/StateSender.h"
#include "desktop/phone.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>

namespace {

// The shortest of 15 rounds. What a round needs beforehand goes into "before", which runs each
// time but isn't timed.
double milliseconds(
    const std::function<void()>& work, const std::function<void()>& before = [] {}) {
    double best = 1e9;
    for (int round = 0; round < 15; ++round) {
        before();
        auto start = std::chrono::steady_clock::now();
        work();
        std::chrono::duration<double, std::milli> spent = std::chrono::steady_clock::now() - start;
        best = std::min(best, spent.count());
    }
    return best;
}

void fillLog() {
    db::Scope scope;
    bool done = true;
    // A failure doesn't stop the loop, but it is remembered: then nothing is committed and the
    // program ends with 1, as figures from a half-filled account would mean nothing.
    for (int i = 1; i <= 5000; ++i)
        done &= db::exec("bench",
                         "INSERT INTO TB_USE_LOG2 (ITEM_TYPE, ITEM_NO, COUNT, USAGE, TOTAL, LOG, REG_DATE) "
                         "VALUES ('ITEM', ?, 1, 'GET', 7, 'adventure', '2026-03-05-17:04:09')",
                         i % 400);
    if (!done || !scope.commit()) phone::end(1);
}

void fill() {
    db::Scope scope;
    bool done = DBManager::setUserNoAndUserID(1, "Mina");
    for (int i = 1; i <= 50; ++i)
        done &= db::exec(
            "bench", "INSERT INTO TB_MYDRAGONS (D_NO, D_TAG, D_EXP, D_HP) VALUES (?, ?, 1234, 560)", i, i);
    for (int i = 1; i <= 99; ++i)
        done &= db::exec("bench", "INSERT INTO TB_ACCESSORIES VALUES (?, ?, 1, 0)", i, 50 + i % 7);
    // Four tables with 100 kinds each make the 400 kinds of items.
    for (int i = 1; i <= 100; ++i) {
        done &= db::exec("bench", "INSERT INTO TB_USED_ITEMS VALUES (?, 5)", i);
        done &= db::exec("bench", "INSERT INTO TB_GET_EGGS VALUES (?, 1)", i);
        done &= db::exec("bench", "INSERT INTO TB_USED_GEMS VALUES (?, 2)", i);
        done &= db::exec("bench", "INSERT INTO TB_ETCS VALUES (?, 3)", i);
    }
    if (!done || !scope.commit()) phone::end(1);
    // After the commit, because it opens a scope of its own; main also calls it alone to add more
    // log rows.
    fillLog();
}

// The least an export must do: the same selects, with the rows read and thrown away.
void stepThroughRows() {
    auto skip = [](const db::Row&) {};
    for (const auto& section : state::sections())
        (void)db::each("bench", db::Sql::built(section.select), skip);
    (void)db::each("bench", db::Sql::built(state::movementLog().select), skip);
}

// The statements of a restore with their values, read from the document beforehand.
struct Insert {
    // Points into the list of sections, which has to outlast the inserts.
    const state::Section* section;
    std::vector<std::string> texts;
    std::vector<db::Value> values;
};
std::vector<Insert> insertsOf(const Reply& document) {
    std::vector<Insert> inserts;
    for (const auto& section : state::sections()) {
        // Leaves out what isn't a plain insert for each row, so the bare figure covers only part
        // of what a restore writes.
        if (section.shape != state::Shape::Rows || section.how == state::Write::UpdateAll) continue;
        for (Reply row : document[section.name]) {
            Insert& insert = inserts.emplace_back(Insert{&section, {}, {}});
            // By position: the fields of a row must stand in the order of the section's columns,
            // and there may be no more of them, since the loop below looks up the column by the
            // same index.
            for (Reply value : row) insert.texts.push_back(value.asText());
        }
    }
    // Only after the texts are complete, because a growing vector moves its strings, and the
    // values are made from them.
    for (Insert& insert : inserts)
        for (size_t i = 0; i < insert.texts.size(); ++i) {
            // Numbers are converted here, outside the measured time: "1234" becomes 1234, and a
            // text without a number becomes 0.
            if (insert.section->columns[i].type == state::Column::Text)
                insert.values.emplace_back(insert.texts[i]);
            else insert.values.emplace_back(std::atoi(insert.texts[i].c_str()));
        }
    return inserts;
}

}  // namespace

int main() {
    auto folder = std::filesystem::temp_directory_path() / "state-bench";
    std::filesystem::remove_all(folder);
    if (!phone::start({.folder = folder, .versionCode = 512, .drawing = false}) || !DBManager::getInstance())
        return 1;
    fill();

    double rows = milliseconds(stepThroughRows);
    double upload = milliseconds([] { StateUpload::build(); });
    std::printf("export  %.2f ms, stepping through its rows %.2f ms: %.2f times\n", upload, rows,
                upload / rows);

    // The same number that fill() gave the account.
    GameManager::getInstance()->setUserNo(1);
    double send = milliseconds([] { LoginManager::save(); }, [] { StateSender::forget(); });
    std::optional<StateUpload> state;
    // Each round gets 5,000 new log rows and an upload of its own, so that an answer never meets a
    // state that was accepted before. None of this is timed.
    auto next = [&] { fillLog(), state = StateUpload::build(); };
    double accept = milliseconds([&] { (void)state->accepted(); }, next);
    std::printf("an upload takes %.2f ms of the game, its answer %.2f ms\n", send, accept);

    // Fetched before the first wipe, which deletes the data that it is made from.
    std::string document = *DBManager::getUserDataJson();
    auto inserts = insertsOf(Reply::parse(document));
    // Before each round of both measurements, so that rows go into emptied tables and don't meet
    // those of the round before.
    auto wipe = [] { (void)DBManager::deleteUserData(); };
    double bare = milliseconds(
        [&] {
            db::Scope scope;
            for (const Insert& insert : inserts)
                (void)db::exec("bench", db::Sql::built(insert.section->write),
                               std::span<const db::Value>(insert.values));
            (void)scope.commit();
        },
        wipe);
    // Gets the document as text, so reading it counts here, while the bare inserts had their
    // values ready.
    double restore = milliseconds([&] { (void)DBManager::setUserData(document, 1, "Mina"); }, wipe);
    std::printf("restore %.2f ms, its %zu inserts alone %.2f ms: %.2f times\n", restore, inserts.size(), bare,
                restore / bare);
    std::filesystem::remove_all(folder);
    phone::end(0);
}
