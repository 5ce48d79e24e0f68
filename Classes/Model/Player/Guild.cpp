/*
 * Holds the player's guild in memory and keeps its bufs and missions in the database. The guild
 * object is shared through getInstance(), while the functions for bufs and missions are queries
 * that keep nothing in it. Lists from the server are written row by row in one scope, and single
 * changes go through small updates by buf number or mission type. The master data, which tells
 * what a buf gives and what a level costs, is stored through CatalogueTable and read by the same
 * queries.
 */
#include "Classes/Model/Player/Guild.h"

#include "Classes/Model/World/Catalogue.h"

// --- the player's guild ------------------------------------------------------------------------------

Guild* Guild::getInstance() {
    // The Ref is made once and never deleted, so the guild stays alive until the program ends.
    static const auto& own = *new Ref<Guild>(create());
    return own;
}

// Only the GuildFacts part goes back to its defaults. The object itself remains, and pointers from
// getInstance() stay valid.
void Guild::deleteInstance() { static_cast<GuildFacts&>(*getInstance()) = {}; }

void Guild::setMatrix(const Reply& costs) {
    // The 25 costs come grade by grade, five levels each: index 7 lands in [1][2], which
    // getMatrix() returns for level 3 and grade 2.
    for (size_t i = 0; i < 25; ++i) upgradeCosts[i / 5][i % 5] = costs[i].integer("value");
}

// Level and grade count from 1 and are swapped for the lookup. Outside 1 to 5 the answer is 0,
// which a caller can't tell from a cost of 0.
int Guild::getMatrix(int level, int grade) const {
    bool known = level >= 1 && level <= 5 && grade >= 1 && grade <= 5;
    return known ? upgradeCosts[static_cast<size_t>(grade - 1)][static_cast<size_t>(level - 1)] : 0;
}

// --- what it gives its members -----------------------------------------------------------------------

static Guild::Buf readBuf(const db::Row& row) {
    Guild::Buf buf;
    row.read(0, buf.no, buf.level, buf.amount, buf.name);
    return buf;
}

std::vector<Guild::Buf> Guild::getBufInfo(int level, int no) {
    return db::list(
        "Guild::getBufInfo",
        "SELECT BUF_NO, BUF_LEVEL, BUF_AMOUNT, BUF_NAME FROM TB_GUILD_BUF WHERE BUF_LEVEL = ? AND "
        "BUF_NO = ?",
        readBuf, level, no);
}

std::vector<Guild::Buf> Guild::getBufData() {
    // The player's table has no amount or name; 0 and '' fill their places for readBuf().
    // getBufInfo() has the real ones for a number and level.
    return db::list("Guild::getBufData1", "SELECT BUF_NO, BUF_LEVEL, 0, '' FROM TB_GUILD_BUF_STATE", readBuf);
}

// Unlike the overload without a level, this reads the catalogue: the bufs that belong to that
// guild level, whatever the player's guild has.
std::vector<Guild::Buf> Guild::getBufData(int guildLevel) {
    return db::list("Guild::getBufData2",
                    "SELECT BUF_NO, BUF_LEVEL, BUF_AMOUNT, BUF_NAME FROM TB_GUILD_BUF WHERE GUILD_LEVEL = ?",
                    readBuf, guildLevel);
}

int Guild::loadBufLevel(int no) {
    // A buf without a row counts as level 0.
    return db::value("Guild::loadBufLevel", "SELECT BUF_LEVEL FROM TB_GUILD_BUF_STATE WHERE BUF_NO = ?", 0,
                     no);
}

bool Guild::updateBufLevel(int no, int level) {
    // Changes an existing row only; a buf that setBufData() hasn't stored isn't added here.
    return db::exec("Guild::updateBufLevel", "UPDATE TB_GUILD_BUF_STATE SET BUF_LEVEL = ? WHERE BUF_NO = ?",
                    level, no);
}

bool Guild::setBufData(const Reply& list) {
    db::Scope scope;
    // Bufs that the list doesn't name keep their rows. An error on any of them returns before the
    // commit, so the list is stored whole or not at all.
    for (Reply buf : list)
        if (!db::exec("Guild::setBufData",
                      "INSERT OR REPLACE INTO TB_GUILD_BUF_STATE (BUF_NO, BUF_LEVEL) VALUES (?, ?)",
                      buf.integer("bNo"), buf.integer("bLv")))
            return false;
    return scope.commit();
}

int Guild::getNextLevelExp(int guildLevel) {
    // A level that the table lacks gives 0, so 0 doesn't mean that the next level is free.
    return db::value("Guild::getNextLevelExp", "SELECT EXP FROM TB_GUILD_EXP WHERE LEVEL = ?", 0, guildLevel);
}

// --- missions ----------------------------------------------------------------------------------------

static Guild::Mission readMission(const db::Row& row) {
    Guild::Mission one;
    row.read(0, one.type, one.target, one.current, one.total, one.cleared, one.abandoned, one.level,
             one.reward, one.ruby);
    return one;
}

std::vector<Guild::Mission> Guild::getMissionData() {
    return db::list("Guild::getMissionData1",
                    "SELECT MISSION_TYPE, TYPE_NO, CUR_CNT, TOTAL_CNT, CLEAR, ABANDON, LEVEL, REWARD, RUBY "
                    "FROM TB_GUILD_MISSION",
                    readMission);
}

// Finds a mission by its row number. A cleared one is still found, an abandoned one is not.
std::optional<Guild::Mission> Guild::getMissionData(int row) {
    auto found =
        db::list("Guild::getMissionData2",
                 "SELECT MISSION_TYPE, TYPE_NO, CUR_CNT, TOTAL_CNT, CLEAR, ABANDON, LEVEL, REWARD, RUBY "
                 "FROM TB_GUILD_MISSION WHERE r_no = ? AND ABANDON = 0",
                 readMission, row);
    return found.empty() ? std::nullopt : std::optional(found[0]);
}

// Only missions still running: neither cleared nor abandoned.
std::vector<Guild::Mission> Guild::getCurrentMission(std::string_view type) {
    return db::list("Guild::getCurrentMission",
                    "SELECT MISSION_TYPE, TYPE_NO, CUR_CNT, TOTAL_CNT, CLEAR, ABANDON, LEVEL, REWARD, RUBY "
                    "FROM TB_GUILD_MISSION WHERE MISSION_TYPE = ? AND CLEAR = 0 AND ABANDON = 0",
                    readMission, type);
}

// Field fights are counted by the game's field numbers, of which the missions know only some, as 1 to 12.
static int missionField(int field) {
    // The place in this list is the mission's number, so the order matters: field 11 gives 1, 31
    // gives 7 and 38 gives 12. A field that isn't listed comes back unchanged.
    static constexpr int fields[] = {11, 12, 13, 14, 15, 16, 31, 29, 30, 36, 37, 38};
    auto found = std::find(std::begin(fields), std::end(fields), field);
    return found == std::end(fields) ? field : static_cast<int>(found - fields) + 1;
}

bool Guild::updateMission(std::string_view type, int target, int count) {
    // A count above 0 replaces the progress, anything else adds one: from 4, a count of 9 gives 9
    // and a count of 0 gives 5. The parameters are numbered because the count is used twice.
    // Reaching the total doesn't set CLEAR; updateClear() does that.
    return db::exec("Guild::updateMission",
                    "UPDATE TB_GUILD_MISSION SET CUR_CNT = CASE WHEN ?1 > 0 THEN ?1 ELSE CUR_CNT + 1 END "
                    "WHERE MISSION_TYPE = ?2 AND TYPE_NO = ?3",
                    count, type, type == "A" ? missionField(target) : target);
}

bool Guild::updateMissionData(const Reply& list) {
    db::Scope scope;
    // Missions missing from the list stay in the table; deleteMission() and deleteGuildData() are
    // what remove them.
    for (Reply mission : list)
        if (!db::exec(
                "Guild::updateMissionData",
                "INSERT OR REPLACE INTO TB_GUILD_MISSION (r_no, MISSION_TYPE, TYPE_NO, CUR_CNT, TOTAL_CNT, "
                "CLEAR, ABANDON, TIME, LEVEL, REWARD, RUBY) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                mission.integer("r_no"), mission.text("type"), mission.integer("typeNo"),
                mission.integer("curCnt"), mission.integer("maxCnt"), mission.integer("clear"),
                mission.integer("abandon"), mission.big("time"), mission.integer("level"),
                mission.integer("reward"), mission.integer("ruby")))
            return false;
    return scope.commit();
}

bool Guild::deleteMission(std::string_view type) {
    return db::exec("Guild::deleteMission", "DELETE FROM TB_GUILD_MISSION WHERE MISSION_TYPE = ?", type);
}

bool Guild::updateClear(std::string_view type) {
    // Marks every mission of the type, as updateAbandon() and initializeMission() also do, not a
    // single row.
    return db::exec("Guild::updateClear", "UPDATE TB_GUILD_MISSION SET CLEAR = 1 WHERE MISSION_TYPE = ?",
                    type);
}

bool Guild::updateAbandon(std::string_view type) {
    return db::exec("Guild::updateAbandon", "UPDATE TB_GUILD_MISSION SET ABANDON = 1 WHERE MISSION_TYPE = ?",
                    type);
}

bool Guild::initializeMission(std::string_view type) {
    // Only the progress starts over; the marks for cleared and abandoned stay as they are.
    return db::exec("Guild::initializeMission",
                    "UPDATE TB_GUILD_MISSION SET CUR_CNT = 0 WHERE MISSION_TYPE = ?", type);
}

int Guild::getMissionSuccessCount() {
    return db::value("Guild::getMissionSuccessCount", "SELECT MISSION_COUNT FROM TB_GUILD_MISSION_COUNT", 0);
}

void Guild::updateMissionCountData(int count) {
    (void)db::exec("Guild::updateMissionCountData",
                   "INSERT OR REPLACE INTO TB_GUILD_MISSION_COUNT (r_no, MISSION_COUNT) "
                   "VALUES (ifnull((SELECT r_no FROM TB_GUILD_MISSION_COUNT), 1), ?)",
                   count);
}

bool Guild::deleteGuildData() {
    db::Scope scope;
    // The second table is cleared only if the first one was, and neither change is committed
    // alone. The mission count and the master data are left as they are.
    return db::exec("Guild::deleteGuildData1", "DELETE FROM TB_GUILD_MISSION") &&
           db::exec("Guild::deleteGuildData2", "DELETE FROM TB_GUILD_BUF_STATE") && scope.commit();
}

// --- the master data ---------------------------------------------------------------------------------

bool Guild::updateGuildBufDataSet(const Reply& rows) {
    // Built on the first call and kept. BUF_NAME is the one column marked as text.
    static const CatalogueTable table("TB_GUILD_BUF", {{"ID"},
                                                       {"BUF_NO"},
                                                       {"BUF_NAME", CatalogueTable::Text},
                                                       {"BUF_LEVEL"},
                                                       {"BUF_AMOUNT"},
                                                       {"GUILD_LEVEL"}});
    return table.store("Guild::updateGuildBufDataSet", rows);
}

bool Guild::updateGuildExpDataSet(const Reply& rows) {
    static const CatalogueTable table("TB_GUILD_EXP", {{"LEVEL"}, {"EXP"}});
    return table.store("Guild::updateGuildExpDataSet", rows);
}

bool Guild::updateStorageListData(const Reply& rows) {
    static const CatalogueTable table("TB_GUILD_STORAGE_LIST", {{"ITEM_NO"}});
    return table.store("Guild::updateStorageListData", rows);
}
