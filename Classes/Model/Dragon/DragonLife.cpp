#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>

// --- coming -------------------------------------------------------------------------------------------

static bool insertDragon(const db::Op& op, int no, const Dragon::Stats& stats, int level, int capsule,
                         bool isMain) {
    return db::exec(op,
                    "INSERT INTO TB_MYDRAGONS (D_NO, D_FOOD, D_VISIBLE, D_EXP, D_HP, D_ATT, D_DEF, D_LEVEL, "
                    "D_CAPSULE) VALUES (?, 100, ?, 0, ?, ?, ?, ?, ?)",
                    no, isMain, stats.hp, stats.att, stats.def, level, capsule);
}

// From half of it on.
static int halfOrMore(int most) { return (most + randomInt(0, most - 1)) / 2; }

static Dragon::Stats hatchedStats(const Species& species) {
    int no = species.no, hp = species.hp, att = species.att, def = species.def;
    if (no == 34)
        return {std::max(195 + randomInt(0, 14), hp - 21), std::max(27 + randomInt(0, 2), att - 6),
                std::max(12 + randomInt(0, 2), def - 6)};
    bool isHardy = no >= 97 && no <= 99;
    return {std::max(isHardy ? hp - 30 + randomInt(0, 29) : halfOrMore(hp), hp - 21),
            std::max(halfOrMore(att), att - 6), std::max(halfOrMore(def), def - 6)};
}

bool Dragon::hatchDragon(int no) {
    Dragon* kind = getDragon(no);
    if (!kind) return false;
    SoundManager::getInstance()->preloadEffect("hatch.mp3");
    SoundManager::getInstance()->playEffect("hatch.mp3");
    if (!insertDragon("Dragon::hatchDragon", no, hatchedStats(kind->getSpecies()), 1, 0, true)) return false;
    updateDragonBook(2, no);
    Quest::updateQuestStatus("H");
    Reason reason("부화");
    UserStatus::increaseTotalRankPoint(2000);
    return true;
}

bool Dragon::rewardedDragon(int no, const Stats& stats, int capsule, int level) {
    return insertDragon("Dragon::rewardDragon", no, stats, level, capsule, false);
}

bool Dragon::addDragon(int no) {
    constexpr int level = 15;
    Dragon* kind = getDragon(no);
    if (!kind) return false;
    Stats best = bestAt(*kind, 0, level);
    if (!insertDragon("Dragon::addDragon", no, {best.hp - 4, best.att - 2, best.def - 2}, level, 0, false))
        return false;
    updateDragonBook(3, no);
    return true;
}

// --- going --------------------------------------------------------------------------------------------

// The next dragon to come may get the tag of the one that went: nothing may still refer to it.
bool Dragon::deleteMyDragon(int tag, int newMainTag) {
    db::Scope scope;
    bool hasSpirits = !db::columns("TB_MYSPIRITS").empty();
    return db::exec("Dragon::deleteMyDragon1", "DELETE FROM TB_MYDRAGONS WHERE D_TAG = ?", tag) &&
           db::exec("Dragon::deleteMyDragon2", "UPDATE TB_MYDRAGONS SET D_VISIBLE = 1 WHERE D_TAG = ?",
                    newMainTag) &&
           (!hasSpirits || db::exec("Dragon::deleteMyDragon3",
                                    "UPDATE TB_MYSPIRITS SET dragon_tag = -1, is_dragon_tag = 0 "
                                    "WHERE dragon_tag = ?",
                                    tag)) &&
           scope.commit();
}

// --- the main one -------------------------------------------------------------------------------------

bool Dragon::setVisibleDragon(int tag) {
    return db::exec("Dragon::setVisibleDragon", "UPDATE TB_MYDRAGONS SET D_VISIBLE = (D_TAG = ?)", tag);
}

void Dragon::changeVisible() {
    setVisibleDragon(db::value("Dragon::changeVisible",
                               "SELECT D_TAG FROM TB_MYDRAGONS WHERE D_VISIBLE = 0 "
                               "AND D_TAG NOT IN (SELECT DRAGON_TAG1 FROM TB_DRAGON_BREED) "
                               "AND D_TAG NOT IN (SELECT DRAGON_TAG2 FROM TB_DRAGON_BREED) "
                               "ORDER BY D_LEVEL DESC LIMIT 1",
                               0));
}

void Dragon::updateVisible() {
    (void)db::exec("Dragon::updateVisible",
                   "UPDATE TB_MYDRAGONS SET D_VISIBLE = 1 "
                   "WHERE D_TAG = (SELECT min(D_TAG) FROM TB_MYDRAGONS) "
                   "AND NOT EXISTS (SELECT 1 FROM TB_MYDRAGONS WHERE D_VISIBLE = 1)");
}

std::optional<Dragon::Compared> Dragon::loadMyVisibleDragonInfo() {
    Dragon* main = getVisibleDragon();
    if (!main) return {};
    const Species& kind = *main->species;
    return Compared{{main->hp, main->att, main->def}, {kind.hp, kind.att, kind.def}};
}

bool Dragon::checkWarDragon() {
    return db::value("Dragon::checkWarDragon", "SELECT count(*) FROM TB_MYDRAGONS WHERE D_LEVEL >= 20", 0) >
           0;
}

// --- what it has learned ------------------------------------------------------------------------------

int Dragon::getDragonExp() const {
    return db::value("Dragon::getDragonExp", "SELECT D_EXP FROM TB_MYDRAGONS WHERE D_TAG = ?", 0, tag);
}

void Dragon::updateExp(int to) {
    (void)db::exec("Dragon::updateExp", "UPDATE TB_MYDRAGONS SET D_EXP = ? WHERE D_VISIBLE = 1", to);
}

bool Dragon::setMyDragonList(const Stats& stats, int toLevel, int toExp, int toCapsule) {
    db::Scope scope;
    bool stored = db::exec("Dragon::setMyDragonList",
                           "UPDATE TB_MYDRAGONS SET D_HP = ?, D_ATT = ?, D_DEF = ?, D_LEVEL = ?, D_EXP = ? "
                           "WHERE D_TAG = ?",
                           stats.hp, stats.att, stats.def, toLevel, toExp, tag);
    if (stored && toCapsule > 0)
        stored = db::exec("Dragon::setMyDragonList",
                          "UPDATE TB_MYDRAGONS SET D_CAPSULE = ?, D_HP_PREV = 0, D_ATT_PREV = 0, "
                          "D_DEF_PREV = 0 WHERE D_TAG = ?",
                          toCapsule, tag);
    if (!stored || !scope.commit()) return false;
    constexpr int perfectHatchling = 22;
    if (toLevel == 1 && Honor::successHonor22()) Honor::earn(perfectHatchling);
    return true;
}

bool Dragon::setPrevStats(const Stats& stats) {
    return db::exec("Dragon::setPrevStats",
                    "UPDATE TB_MYDRAGONS SET D_HP_PREV = ?, D_ATT_PREV = ?, D_DEF_PREV = ? "
                    "WHERE D_VISIBLE = 1",
                    stats.hp, stats.att, stats.def);
}

bool Dragon::saveLevelUpLog(const std::string& name, int tag, int levelBefore, int levelAfter,
                            const Stats& before, const Stats& after, const std::string& reason) {
    return db::exec("Dragon::saveLevelUpLog",
                    "INSERT INTO TB_LV_LOG (D_NAME, D_TAG, D_LEVEL, D_STAT_PREV, D_STAT, LOG, REG_DATE) "
                    "VALUES (?, ?, ?, ?, ?, ?, ?)",
                    name, tag, format("%d - %d", levelBefore, levelAfter),
                    format("%d|%d|%d", before.hp, before.att, before.def),
                    format("%d|%d|%d", after.hp, after.att, after.def), reason, Util::localTime());
}

// --- care and health ----------------------------------------------------------------------------------

void Dragon::updateDFood(int amount) {
    constexpr int full = 100;
    food = amount == full ? full : std::min(food + amount, full);
    (void)db::exec("Dragon::updateDFood", "UPDATE TB_MYDRAGONS SET D_FOOD = ? WHERE D_TAG = ?", food, tag);
}

void Dragon::updateDStun(int value) {
    stun = value;
    (void)db::exec("Dragon::updateDStun",
                   "UPDATE TB_MYDRAGONS SET D_Stun = ?, D_CURE = 0, D_CURE_TIME = 0 WHERE D_TAG = ?", value,
                   tag);
}

bool Dragon::updateCure(int tag, int cure, int64_t endTime) {
    return db::exec("Dragon::updateCure",
                    "UPDATE TB_MYDRAGONS SET D_CURE = ?, D_CURE_TIME = ? WHERE D_TAG = ?", cure, endTime,
                    tag);
}

bool Dragon::updateDInjured(int tag, int injured, int64_t endTime) {
    return db::exec("Dragon::updateDInjured",
                    "UPDATE TB_MYDRAGONS SET D_Stun = ?1, D_INJURED = ?1, D_CURE_TIME = ?2 WHERE D_TAG = ?3",
                    injured, endTime, tag);
}

bool Dragon::updateDTrapped(int tag, int trapped, int64_t endTime) {
    return db::exec("Dragon::updateDTrapped",
                    "UPDATE TB_MYDRAGONS SET D_Stun = ?1, D_TRAPPED = ?1, D_CURE_TIME = ?2 WHERE D_TAG = ?3",
                    trapped, endTime, tag);
}

void Dragon::updateCured() {
    constexpr int duration = 3599;
    int64_t now = Clock::seconds();
    (void)db::exec("Dragon::updateCured1",  // the device's clock was set back
                   "UPDATE TB_MYDRAGONS SET D_CURE_TIME = ?1 WHERE D_CURE != 0 AND D_CURE_TIME > ?1", now);
    (void)db::exec("Dragon::updateCured2",  // the saved state doesn't say since when they rest
                   "UPDATE TB_MYDRAGONS SET D_Stun = 0, D_CURE = 0, D_CURE_TIME = 0 "
                   "WHERE D_Stun != 0 AND (D_CURE != 0 OR D_CURE_TIME != 0) AND D_CURE_TIME <= ?",
                   now - duration);
}

void Dragon::updateStunAllOff() {
    (void)db::exec("Dragon::updateStunAllOff", "UPDATE TB_MYDRAGONS SET D_Stun = 0, D_CURE = 0");
}

void Dragon::updateStunDate() {
    (void)db::exec("Dragon::updateStunDate", "UPDATE TB_USER SET FIRST_STUN = ?", Util::today());
}

// --- what it has reached, wears and suffers -------------------------------------------------------------

void Dragon::updateBossCleared() {
    static constexpr db::Sql next[] = {
        "UPDATE TB_MYDRAGONS SET D_CLEAR_BOSS1 = 1 WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_CLEAR_BOSS2 = 1 WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_CLEAR_BOSS3 = 1 WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_CLEAR_BOSS4 = 1 WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_CLEAR_BOSS5 = 1 WHERE D_TAG = ?",
        "UPDATE TB_MYDRAGONS SET D_CLEAR_BOSS6 = 1 WHERE D_TAG = ?",
    };
    if (bossesCleared < std::ssize(next))
        (void)db::exec("Dragon::updateBossCleared", next[bossesCleared], tag);
}

bool Dragon::updateDragonSkin(int to) {
    return db::exec("Dragon::updateDragonSkin", "UPDATE TB_MYDRAGONS SET D_SKIN = ? WHERE D_TAG = ?", to,
                    tag);
}

void Dragon::updateBlackMagic(int slot, const std::string& curse) {
    if (db::exec("Dragon::updateBlackMagic",
                 slot == 2 ? db::Sql("UPDATE TB_MYDRAGONS SET D_MAGIC2 = ? WHERE D_TAG = ?")
                           : db::Sql("UPDATE TB_MYDRAGONS SET D_MAGIC1 = ? WHERE D_TAG = ?"),
                 curse, tag))
        magic[slot == 2] = curse;
}

void Dragon::resetDragonBlackMagic() {
    (void)db::exec("Dragon::updateBlackMagic",
                   "UPDATE TB_MYDRAGONS SET D_MAGIC1 = 'N', D_MAGIC2 = 'N' WHERE D_TAG = ?", tag);
}

void Dragon::resetBlackMagic() {
    settings::set("towerLevel", 0);
    settings::flush();
    (void)db::exec("Dragon::updateBlackMagic", "UPDATE TB_MYDRAGONS SET D_MAGIC1 = 'N', D_MAGIC2 = 'N'");
}

void Dragon::updateCrazy(int value) {
    (void)db::exec("Dragon::updateCrazy", "UPDATE TB_MYDRAGONS SET D_CRAZY = ? WHERE D_TAG = ?", value, tag);
}

void Dragon::resetCrazy() { (void)db::exec("Dragon::resetCrazy", "UPDATE TB_MYDRAGONS SET D_CRAZY = 0"); }

bool Dragon::updateAcc1(int tag, int accessoryTag, int rate) {
    db::Scope scope;
    return db::exec("Dragon::updateAcc1", "UPDATE TB_MYDRAGONS SET D_ACC1 = ? WHERE D_TAG = ?", accessoryTag,
                    tag) &&
           db::exec("Dragon::updateAcc2", "UPDATE TB_ACCESSORIES SET ITEM_RATE = ? WHERE ITEM_TAG = ?", rate,
                    accessoryTag) &&
           scope.commit();
}

// The newest dragon keeps it.
void Dragon::removeMultipleAcc() {
    (void)db::exec("Dragon::removeMultipleAcc",
                   "UPDATE TB_MYDRAGONS SET D_ACC1 = 0 WHERE D_ACC1 > 0 AND D_TAG NOT IN "
                   "(SELECT max(D_TAG) FROM TB_MYDRAGONS WHERE D_ACC1 > 0 GROUP BY D_ACC1)");
}
