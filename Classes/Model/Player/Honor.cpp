/*
 * Counts what the player has done in TB_HONOR and raises an honor's level as the count reaches its
 * goals. updateHonorDataSet puts in the rows; an update then reads one through rising(), changes
 * it in memory and writes it back with store(), in one db::Scope with the title of a new level. As
 * rising() passes over an honor at level 5, its count stands still from then on. Two days of the
 * calendar and the sorting of egg pieces are kept here too.
 */
#include "Classes/Model/Player/Honor.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Title.h"

#include <algorithm>

using Goals = std::array<int, 5>;

// Of the honors from 1 on.
static constexpr Goals goalsOf[] = {
    {10, 100, 500, 2500, 10000},
    {10, 100, 500, 2500, 10000},
    {10, 100, 500, 2500, 10000},
    {5, 25, 100, 250, 1000},
    {5, 25, 50, 100, 300},
    {1, 5, 10, 25, 50},
    {1, 5, 10, 25, 50},
    {25, 100, 250, 1000, 2500},
    {100, 500, 1000, 5000, 10000},
    {1, 3, 5, 7, 10},
    {5, 10, 15, 30, 60},
    {10, 25, 50, 75, 100},
    {5, 15, 30, 60, 120},
    {5, 10, 15, 30, 60},
    {5, 10, 15, 30, 60},
    {50, 250, 1000, 2500, 5000},
    {1, 10, 100, 500, 2500},
    {1, 5, 25, 50, 100},
    {1, 5, 25, 50, 100},
    {1, 5, 25, 50, 100},
    {25, 50, 100, 250, 1000},
    {1, 2, 5, 8, 13},
    {5, 25, 100, 250, 1000},
    {2, 5, 10, 20, 50},
    {5, 25, 100, 250, 1000},
};

static Ref<Honor> readHonor(const db::Row& row) {
    Ref<Honor> honor = Honor::create();
    auto& goals = honor->goals;
    row.read(0, honor->no, honor->count, goals[0], goals[1], goals[2], goals[3], goals[4], honor->level);
    honor->level = std::clamp(honor->level, 0, 5);  // a restored state can hold any
    return honor;
}

std::vector<Ref<Honor>> Honor::getMyHonors() {
    return db::list(
        "Honor::getMyHonors",
        "SELECT HONOR_NO, HONOR_CNT, HONOR_GOAL1, HONOR_GOAL2, HONOR_GOAL3, HONOR_GOAL4, HONOR_GOAL5, "
        "HONOR_LEVEL FROM TB_HONOR",
        readHonor);
}

// One that can still rise; null when it can't, isn't there or can't be read.
static Ref<Honor> rising(const db::Op& op, int no) {
    // The level is also the index of the goal to reach next, so the bounds 0 and 4 in the query
    // are what keeps goals.at(level) within its five places.
    auto honors =
        db::list(op,
                 "SELECT HONOR_NO, HONOR_CNT, HONOR_GOAL1, HONOR_GOAL2, HONOR_GOAL3, HONOR_GOAL4, "
                 "HONOR_GOAL5, HONOR_LEVEL FROM TB_HONOR WHERE HONOR_NO = ? AND HONOR_LEVEL BETWEEN 0 AND 4",
                 readHonor, no);
    return honors.empty() ? nullptr : honors[0];
}

static bool store(const db::Op& op, const Honor& honor) {
    return db::exec(op, "UPDATE TB_HONOR SET HONOR_CNT = ?, HONOR_LEVEL = ? WHERE HONOR_NO = ?", honor.count,
                    honor.level, honor.no);
}

// The count, its level and the level's title go together: a step that fails is taken again by the next one.
bool Honor::updateMyHonor(int no) {
    Ref<Honor> honor = rising("Honor::updateMyHonor1", no);
    if (!honor) return false;
    if (honor->count == INT32_MAX) return false;
    // Compares with the goals stored in the row. With goals 10, 100 and so on, a count of 9 at
    // level 0 becomes 10, equals goals[0] and gives level 1; the next level then waits for 100.
    bool reached = ++honor->count == honor->goals.at(static_cast<size_t>(honor->level));
    if (reached) ++honor->level;
    db::Scope scope;
    // The chain stops at the first failure and so before commit(), which leaves count, level and
    // title as they were. True means that the new level is stored.
    return store("Honor::updateMyHonor2", *honor) && (!reached || Title::earn(no, honor->level)) &&
           scope.commit() && reached;
}

// The hook runs after the commit, so a level that could not be stored is not shown.
bool Honor::earn(int no) {
    bool reached = updateMyHonor(no);
    if (reached) screenHooks.honorReached(no);
    return reached;
}

// Keeps the better value and its level. A new level earns its title, and those below it when a jump over
// levels is usual.
static bool keepBest(const char* tag, int no, int value, const Goals& goals, bool allTitles) {
    Ref<Honor> honor = rising(tag, no);
    if (!honor) return false;
    // The number of goals that the value has reached, a goal that is met exactly included. With 5,
    // 25, 50, 100, 300 a value of 25 or 30 gives 2, and 4 gives 0.
    int level = static_cast<int>(std::upper_bound(goals.begin(), goals.end(), value) - goals.begin());
    // Has to be asked before the next lines overwrite the old level.
    bool reached = level > honor->level;
    honor->count = std::max(honor->count, value);
    honor->level = std::max(honor->level, level);
    db::Scope scope;
    if (!store(tag, *honor)) return false;
    // For 60 friends the level is 3 and titles 1, 2 and 3 are earned; without allTitles the loop
    // runs once, for the level itself. It runs also when the level has not changed.
    for (int title = allTitles ? 1 : honor->level; title <= honor->level; ++title)
        if (!Title::earn(no, title)) return false;
    return scope.commit() && reached;
}

bool Honor::updateMyHonor05(int no, int value) {
    return keepBest("Honor::updateMyHonor05", no, value, goalsOf[5 - 1], false);
}

bool Honor::updateMyHonor12(int value) {
    return keepBest("Honor::updateMyHonor12", 12, value, goalsOf[12 - 1], true);
}

int Honor::loadAchievementLevel(int no) {
    return db::value("Honor::loadAchievementLevel", "SELECT HONOR_LEVEL FROM TB_HONOR WHERE HONOR_NO = ?", 0,
                     no);
}

int Honor::getMyHonorCnt() {
    return db::value("Honor::getMyHonorCnt", "SELECT sum(HONOR_LEVEL) FROM TB_HONOR", 0);
}

bool Honor::successHonor22() {
    auto main = Dragon::loadMyVisibleDragonInfo();
    if (!main) return false;
    const Dragon::Stats& best = main->species;
    // All three must match exactly: if the species has 10, 8 and 6, the dragon needs 9, 7 and 5.
    return main->own == Dragon::Stats{best.hp - 1, best.att - 1, best.def - 1};
}

bool Honor::updateHonorDataSet() {
    db::Scope scope;
    int no = 0;
    // An honor's number is its place in the table, counted from 1. New honors belong at the end,
    // since one put in between would shift the numbers after it.
    for (const Goals& goals : goalsOf)
        if (!db::exec("Honor::updateHonorDataSet",
                      "INSERT OR IGNORE INTO TB_HONOR (HONOR_NO, HONOR_GOAL1, HONOR_GOAL2, HONOR_GOAL3, "
                      "HONOR_GOAL4, HONOR_GOAL5) VALUES (?, ?, ?, ?, ?, ?)",
                      ++no, goals[0], goals[1], goals[2], goals[3], goals[4]))
            return false;
    return scope.commit();
}

int Honor::loadHonorGiftData() {
    return db::value("Honor::loadHonorGiftData", "SELECT HONOR_GIFT_DATE FROM TB_HONOR_DATE", 0);
}

int Honor::loadHonorCaveData() {
    return db::value("Honor::loadHonorCaveData", "SELECT HONOR_CAVE_DATE FROM TB_HONOR_DATE", 0);
}

// The table's one row holds both days.
static void storeDay(const char* tag, db::Sql update, int day) {
    (void)db::storeOnly(tag,
                        "INSERT INTO TB_HONOR_DATE (HONOR_CAVE_DATE, HONOR_GIFT_DATE) SELECT 0, 0 "
                        "WHERE NOT EXISTS (SELECT 1 FROM TB_HONOR_DATE)",
                        update, day);
}

void Honor::updateHonorGiftDate(int day) {
    storeDay("Honor::updateHonorGiftDate", "UPDATE TB_HONOR_DATE SET HONOR_GIFT_DATE = ?", day);
}

void Honor::updateHonorCaveDate(int day) {
    storeDay("Honor::updateHonorCaveDate", "UPDATE TB_HONOR_DATE SET HONOR_CAVE_DATE = ?", day);
}

// No egg's first piece is found as an item.
bool Honor::onReceiveEggPiece(int item, int count) {
    // Five items in a row make up one egg. The item 7 places after firstItem gives egg 7 / 5 + 1 =
    // 2 and piece 7 % 5 + 1 = 3.
    int place = item - EggPiece::firstItem, egg = place / 5 + 1, piece = place % 5 + 1;
    return EggPiece::isItem(item) && piece != 1 && EggPiece::addFound(egg, piece, count);
}
