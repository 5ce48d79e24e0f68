#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "engine/base/random.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cmath>

// --- evolution: one row for each capsule type ---------------------------------------------------------

namespace {
struct Range {
    int low, high;
};
struct Ranges {
    Range hp, att, def;
};
struct Evolution {
    Ranges start[2], gain[2];  // in the first and the second capsule: at its beginning, with each level
};
}  // namespace

static constexpr Evolution evolutions[] = {
    {{{{50, 99}, {5, 19}, {5, 19}}, {{432, 432}, {105, 105}, {67, 67}}},
     {{{10, 20}, {2, 3}, {1, 2}}, {{10, 17}, {2, 4}, {1, 2}}}},
    {{{{60, 109}, {5, 19}, {5, 19}}, {{204, 204}, {86, 86}, {143, 143}}},
     {{{5, 9}, {2, 3}, {2, 5}}, {{2, 5}, {2, 3}, {1, 6}}}},
    {{{{60, 109}, {5, 19}, {5, 19}}, {{204, 204}, {162, 162}, {67, 67}}},
     {{{5, 9}, {3, 6}, {1, 2}}, {{2, 5}, {2, 7}, {1, 2}}}},
    {{{{60, 109}, {5, 19}, {5, 19}}, {{204, 204}, {124, 124}, {105, 105}}},
     {{{5, 9}, {2, 5}, {2, 3}}, {{2, 5}, {2, 5}, {2, 4}}}},
    {{{{60, 109}, {5, 19}, {5, 19}}, {{356, 356}, {124, 124}, {67, 67}}},
     {{{9, 13}, {2, 5}, {1, 2}}, {{6, 13}, {3, 5}, {1, 2}}}},
    {{{{60, 109}, {5, 19}, {5, 19}}, {{356, 356}, {67, 67}, {124, 124}}},
     {{{9, 13}, {2, 3}, {1, 4}}, {{6, 13}, {1, 2}, {3, 5}}}},
};

static const Evolution& evolution(const Dragon* dragon) {
    static constexpr Evolution none{};
    int type = dragon->getChangeType();
    return type >= 0 && type < std::ssize(evolutions) ? evolutions[type] : none;
}
static const Ranges& start(const Dragon* dragon, int step) { return evolution(dragon).start[step == 2]; }
static const Ranges& gain(const Dragon* dragon, int step) { return evolution(dragon).gain[step == 2]; }

static int bound(const Range& range, int index) { return index == 0 ? range.low : range.high; }

int Dragon::getChangeDefaultHP(int index, int step) const { return bound(start(this, step).hp, index); }
int Dragon::getChangeDefaultATT(int index, int step) const { return bound(start(this, step).att, index); }
int Dragon::getChangeDefaultDEF(int index, int step) const { return bound(start(this, step).def, index); }
int Dragon::getChangeUpgradeHP(int index, int step) const { return bound(gain(this, step).hp, index); }
int Dragon::getChangeUpgradeATT(int index, int step) const { return bound(gain(this, step).att, index); }
int Dragon::getChangeUpgradeDEF(int index, int step) const { return bound(gain(this, step).def, index); }

// --- how well it has grown ----------------------------------------------------------------------------

// Its values at this level if every level had brought the most.
Dragon::Stats Dragon::bestAt(int step, int atLevel) const {
    if (step == 0) {
        const Species& s = *species;
        double levels = atLevel - 1;
        return {believable(s.hp - 1 + levels * (s.hpWeight - 1)),
                believable(s.att - 1 + levels * s.attWeight), believable(s.def - 1 + levels * s.defWeight)};
    }
    const Ranges &first = start(this, step), &more = gain(this, step);
    int levels = atLevel - (step == 2 ? 20 : 1);
    return {first.hp.high + levels * more.hp.high, first.att.high + levels * more.att.high,
            first.def.high + levels * more.def.high};
}

template<class Real> Real Dragon::rating(int step, int atLevel) const {
    constexpr int weakOne = 53;
    Real best = step == 0 && number == weakOne ? Real(6.775) : Real(7);
    Stats most = bestAt(step, atLevel);
    return best - (Real(most.hp - hp) / 40 + Real(most.att - att) / 10 + Real(most.def - def) / 10);
}

template<class Real> static Real oneDecimal(Real rating) {
    return std::max(std::floor(rating * 10) / 10, Real(0));
}

int Dragon::getChangeCompensation(int atLevel) const {
    return static_cast<int>(std::max(rating<double>(0, atLevel) + 0.5, 0.0));
}

static constexpr int bestSecondRating = 13;

int Dragon::getChangeCompensation_upgrade() const {
    double doubled = 2 * static_cast<double>(rating<float>(1, 40));
    return static_cast<int>(std::clamp<double>(doubled, 0, bestSecondRating));
}

double Dragon::getChangeCompensationDouble(int atLevel) const {
    return species->no ? oneDecimal(rating<double>(0, atLevel)) : 0;
}
double Dragon::getChangeCompensationDouble_upgrade(int atLevel) const {
    return oneDecimal(rating<float>(1, atLevel));
}
double Dragon::getChangeCompensationDouble_upgrade2(int atLevel) const {
    return oneDecimal(rating<float>(2, atLevel));
}

static int evolved(const Dragon* dragon, const Range& start, int step, int level, int each, int eachLater) {
    if (step == 2)
        return start.high + eachLater * (dragon->getChangeCompensation_upgrade() - bestSecondRating);
    return std::min(start.high, start.low + each * dragon->getChangeCompensation(level));
}

int Dragon::getChangeHP(int step, int atLevel) const {
    return evolved(this, start(this, step).hp, step, atLevel, 7, 8);
}
int Dragon::getChangeATT(int step, int atLevel) const {
    return evolved(this, start(this, step).att, step, atLevel, 2, 4);
}
int Dragon::getChangeDEF(int step, int atLevel) const {
    return evolved(this, start(this, step).def, step, atLevel, 2, 4);
}

// --- one more level -----------------------------------------------------------------------------------

static bool isOneOf(int no, std::initializer_list<int> list) { return std::ranges::count(list, no); }

int Dragon::calRandomNo(int a, int b, int c, int d) {
    double chances = 1.0 * (a - a / 2) * (b - b / 2) * (c - c / 2) - d;
    return randomInt(0, std::max(believable(chances), 1) - 1);
}

// The level brings the most there is. Players who wait for it get there: the chance rises with their count.
bool Dragon::isBestLevel(int hpWeight) const {
    int waited = Item::loadLvDownCnt();
    return (capsule ? calRandomNo(80, 1, 1, waited)
                    : calRandomNo(hpWeight, species->attWeight, species->defWeight, waited)) == 0;
}

static int draw(const Range& range, bool best) {
    return best ? range.high : randomInt(range.low, range.high);
}

static constexpr int lateBloomer = 108;  // grows on in its capsules as it did before

int Dragon::dragonNewHp() const {
    int weight = species->hpWeight;
    if (capsule && number != lateBloomer) return hp + draw(gain(this, capsule).hp, isBestLevel(0));
    int more = isBestLevel(weight - 1) ? weight - 1 : randomInt(0, weight - 1);
    // Who has fallen far behind catches up.
    if (!capsule && bestAt(0, level + 1).hp - hp - more >= 80) more = weight - 1;
    if (more == 0 && number == lateBloomer) return hp + 8;
    if (more == 0 && !capsule && number >= 100 && number <= 105) return hp + 6;
    return hp + (more + weight) / 2;
}

int Dragon::dragonNewAtt() const {
    if (Item::loadLvUpCnt() == 2) {
        Item::initLvDownItemCount();
        Item::updateLvUpCnt(0);
    } else {
        Item::updateLvUpCnt(1);
    }
    if (capsule) return att + draw(gain(this, capsule).att, isBestLevel(0));
    int weight = species->attWeight;
    int more = isBestLevel(species->hpWeight - 1) ? weight : randomInt(1, weight);
    if (bestAt(0, level + 1).att - att - more > 9) more = weight;
    bool canBeOne = weight == 1 || weight == 6 || isOneOf(number, {92, 93, 94, 105, 107, 108});
    return att + (canBeOne ? more : std::max(more, 2));
}

int Dragon::dragonNewDef() const {
    if (capsule) return def + draw(gain(this, capsule).def, isBestLevel(0));
    int weight = species->defWeight;
    int more = isBestLevel(species->hpWeight - 1) ? weight : randomInt(1, weight);
    if (bestAt(0, level + 1).def - def - more > 8) more = weight;
    bool isTwoAtLeast = isOneOf(number, {92, 93, 94, 97, 98, 99, 105, 107});
    return def + (isTwoAtLeast ? std::max(more, 2) : more);
}

int Dragon::dragonNewHp_item() const {
    if (capsule) return hp + draw(gain(this, capsule).hp, false);
    constexpr int sure = 7;
    int weight = species->hpWeight;
    int most = weight >= 11 && weight <= 13 ? weight - 8 : 2;
    bool isBest =
        calRandomNo(sure + most, species->attWeight, species->defWeight, Item::loadLvDownCnt()) == 0;
    return hp + sure + (isBest ? most : randomInt(0, most));
}

int Dragon::dragonNewAtt_item() const { return att + getMaxAtt(); }
int Dragon::dragonNewDef_item() const { return def + getMaxDef(); }

int Dragon::getMaxHp() const {
    return capsule && number != lateBloomer ? gain(this, capsule).hp.high : species->hpWeight - 1;
}
int Dragon::getMaxAtt() const { return capsule ? gain(this, capsule).att.high : species->attWeight; }
int Dragon::getMaxDef() const { return capsule ? gain(this, capsule).def.high : species->defWeight; }

// --- experience ---------------------------------------------------------------------------------------

Dragon::Progress Dragon::changeLevelAndExp(int gained, int fromLevel, bool eventCounts) const {
    const GameManager* game = GameManager::getInstance();
    int64_t left = gained;
    if (eventCounts) left *= believable(1.0 * game->goldAndExpMultiplier * game->expMultiplier2);
    left += exp;
    int reached = fromLevel;
    (void)db::each(
        "Dragon::changeLevelAndExp", "SELECT LEVEL, EXP FROM TB_EXP WHERE LEVEL >= ? ORDER BY LEVEL",
        [&](const db::Row& row) {
            if (left < row.big(1)) return false;
            reached = row.integer(0) + 1;
            left -= row.big(1);
            return true;
        },
        fromLevel);
    return {reached, static_cast<int>(std::min<int64_t>(left, INT32_MAX))};
}

int Dragon::getDragonExp() const {
    return db::value("Dragon::getDragonExp", "SELECT D_EXP FROM TB_MYDRAGONS WHERE D_TAG = ?", 0, tag);
}

void Dragon::updateExp(int to) {
    (void)db::exec("Dragon::updateExp", "UPDATE TB_MYDRAGONS SET D_EXP = ? WHERE D_VISIBLE = 1", to);
}

// --- storing it ---------------------------------------------------------------------------------------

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

// --- repairs ------------------------------------------------------------------------------------------

void Dragon::updateCapsul2Stat() {
    (void)db::exec("Dragon::updateCapsule2Stat",
                   "UPDATE TB_MYDRAGONS SET D_HP_PREV = 0, D_ATT_PREV = 0, D_DEF_PREV = 0 "
                   "WHERE D_CAPSULE = 2 AND D_LEVEL = 20");
}

// Some had gained one defence too much at each level.
void Dragon::updateDragonWrongDef() {
    for (const Ref<Dragon>& one : getMyDragons()) {
        int levels = one->level - 1, most = one->bestAt(0, one->level).def;
        if (levels < 1 || one->capsule || one->def <= most || one->def > most + levels) continue;
        (void)db::exec("Dragon::updateDragonWrongDef", "UPDATE TB_MYDRAGONS SET D_DEF = ? WHERE D_TAG = ?",
                       most, one->tag);
    }
}
