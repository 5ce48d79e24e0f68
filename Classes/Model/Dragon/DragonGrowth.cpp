#include "Classes/Model/Dragon/DragonGrowth.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Item/Item.h"
#include "engine/base/random.h"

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

static const Evolution& evolution(const Dragon& dragon) {
    static constexpr Evolution none{};
    int type = dragon.getChangeType();
    return type >= 0 && type < std::ssize(evolutions) ? evolutions[type] : none;
}
static const Ranges& start(const Dragon& dragon, int step) { return evolution(dragon).start[step == 2]; }
static const Ranges& gain(const Dragon& dragon, int step) { return evolution(dragon).gain[step == 2]; }

static int bound(const Range& range, int index) { return index == 0 ? range.low : range.high; }

int getChangeDefaultHP(const Dragon& dragon, int index, int step) {
    return bound(start(dragon, step).hp, index);
}
int getChangeDefaultATT(const Dragon& dragon, int index, int step) {
    return bound(start(dragon, step).att, index);
}
int getChangeDefaultDEF(const Dragon& dragon, int index, int step) {
    return bound(start(dragon, step).def, index);
}
int getChangeUpgradeHP(const Dragon& dragon, int index, int step) {
    return bound(gain(dragon, step).hp, index);
}
int getChangeUpgradeATT(const Dragon& dragon, int index, int step) {
    return bound(gain(dragon, step).att, index);
}
int getChangeUpgradeDEF(const Dragon& dragon, int index, int step) {
    return bound(gain(dragon, step).def, index);
}

// --- how well it has grown ----------------------------------------------------------------------------

// Its values at this level if every level had brought the most.
Dragon::Stats bestAt(const Dragon& dragon, int step, int atLevel) {
    if (step == 0) {
        const Species& s = dragon.getSpecies();
        double levels = atLevel - 1;
        return {believable(s.hp - 1 + levels * (s.hpWeight - 1)),
                believable(s.att - 1 + levels * s.attWeight), believable(s.def - 1 + levels * s.defWeight)};
    }
    const Ranges &first = start(dragon, step), &more = gain(dragon, step);
    int levels = atLevel - (step == 2 ? 20 : 1);
    return {first.hp.high + levels * more.hp.high, first.att.high + levels * more.att.high,
            first.def.high + levels * more.def.high};
}

template<class Real> static Real rating(const Dragon& dragon, int step, int atLevel) {
    constexpr int weakOne = 53;
    Real best = step == 0 && dragon.getNo() == weakOne ? Real(6.775) : Real(7);
    Dragon::Stats most = bestAt(dragon, step, atLevel);
    return best - (Real(most.hp - dragon.getHp()) / 40 + Real(most.att - dragon.getAtt()) / 10 +
                   Real(most.def - dragon.getDef()) / 10);
}

template<class Real> static Real oneDecimal(Real rating) {
    return std::max(std::floor(rating * 10) / 10, Real(0));
}

int getChangeCompensation(const Dragon& dragon, int atLevel) {
    return static_cast<int>(std::max(rating<double>(dragon, 0, atLevel) + 0.5, 0.0));
}

static constexpr int bestSecondRating = 13;

int getChangeCompensation_upgrade(const Dragon& dragon) {
    double doubled = 2 * static_cast<double>(rating<float>(dragon, 1, 40));
    return static_cast<int>(std::clamp<double>(doubled, 0, bestSecondRating));
}

double getChangeCompensationDouble(const Dragon& dragon, int atLevel) {
    return dragon.getSpecies().no ? oneDecimal(rating<double>(dragon, 0, atLevel)) : 0;
}
double getChangeCompensationDouble_upgrade(const Dragon& dragon, int atLevel) {
    return oneDecimal(rating<float>(dragon, 1, atLevel));
}
double getChangeCompensationDouble_upgrade2(const Dragon& dragon, int atLevel) {
    return oneDecimal(rating<float>(dragon, 2, atLevel));
}

static int evolved(const Dragon& dragon, const Range& start, int step, int level, int each, int eachLater) {
    if (step == 2) return start.high + eachLater * (getChangeCompensation_upgrade(dragon) - bestSecondRating);
    return std::min(start.high, start.low + each * getChangeCompensation(dragon, level));
}

int getChangeHP(const Dragon& dragon, int step, int atLevel) {
    return evolved(dragon, start(dragon, step).hp, step, atLevel, 7, 8);
}
int getChangeATT(const Dragon& dragon, int step, int atLevel) {
    return evolved(dragon, start(dragon, step).att, step, atLevel, 2, 4);
}
int getChangeDEF(const Dragon& dragon, int step, int atLevel) {
    return evolved(dragon, start(dragon, step).def, step, atLevel, 2, 4);
}

// --- one more level -----------------------------------------------------------------------------------

static bool isOneOf(int no, std::initializer_list<int> list) { return std::ranges::count(list, no); }

static int calRandomNo(int a, int b, int c, int d) {
    double chances = 1.0 * (a - a / 2) * (b - b / 2) * (c - c / 2) - d;
    return randomInt(0, std::max(believable(chances), 1) - 1);
}

// The level brings the most there is. Players who wait for it get there: the chance rises with their count.
static bool isBestLevel(const Dragon& dragon) {
    const Species& species = dragon.getSpecies();
    int waited = Item::loadLvDownCnt();
    return (dragon.getCapsule()
                ? calRandomNo(80, 1, 1, waited)
                : calRandomNo(species.hpWeight - 1, species.attWeight, species.defWeight, waited)) == 0;
}

static int draw(const Range& range, bool best) {
    return best ? range.high : randomInt(range.low, range.high);
}

static constexpr int lateBloomer = 108;  // grows on in its capsules as it did before

static Dragon::Stats bestAtNextLevel(const Dragon& dragon) {
    return bestAt(dragon, 0, dragon.getLevel() + 1);
}

int dragonNewHp(const Dragon& dragon) {
    int no = dragon.getNo(), hp = dragon.getHp(), capsule = dragon.getCapsule();
    int weight = dragon.getSpecies().hpWeight;
    if (capsule && no != lateBloomer) return hp + draw(gain(dragon, capsule).hp, isBestLevel(dragon));
    int more = isBestLevel(dragon) ? weight - 1 : randomInt(0, weight - 1);
    // Who has fallen far behind catches up.
    if (!capsule && bestAtNextLevel(dragon).hp - hp - more >= 80) more = weight - 1;
    if (more == 0 && no == lateBloomer) return hp + 8;
    if (more == 0 && !capsule && no >= 100 && no <= 105) return hp + 6;
    return hp + (more + weight) / 2;
}

int dragonNewAtt(const Dragon& dragon) {
    if (Item::loadLvUpCnt() == 2) {
        Item::initLvDownItemCount();
        Item::updateLvUpCnt(0);
    } else {
        Item::updateLvUpCnt(1);
    }
    int att = dragon.getAtt(), weight = dragon.getSpecies().attWeight;
    if (int capsule = dragon.getCapsule()) return att + draw(gain(dragon, capsule).att, isBestLevel(dragon));
    int more = isBestLevel(dragon) ? weight : randomInt(1, weight);
    if (bestAtNextLevel(dragon).att - att - more > 9) more = weight;
    bool canBeOne = weight == 1 || weight == 6 || isOneOf(dragon.getNo(), {92, 93, 94, 105, 107, 108});
    return att + (canBeOne ? more : std::max(more, 2));
}

int dragonNewDef(const Dragon& dragon) {
    int def = dragon.getDef(), weight = dragon.getSpecies().defWeight;
    if (int capsule = dragon.getCapsule()) return def + draw(gain(dragon, capsule).def, isBestLevel(dragon));
    int more = isBestLevel(dragon) ? weight : randomInt(1, weight);
    if (bestAtNextLevel(dragon).def - def - more > 8) more = weight;
    bool isTwoAtLeast = isOneOf(dragon.getNo(), {92, 93, 94, 97, 98, 99, 105, 107});
    return def + (isTwoAtLeast ? std::max(more, 2) : more);
}

int dragonNewHp_item(const Dragon& dragon) {
    if (int capsule = dragon.getCapsule()) return dragon.getHp() + draw(gain(dragon, capsule).hp, false);
    constexpr int sure = 7;
    const Species& species = dragon.getSpecies();
    int weight = species.hpWeight;
    int most = weight >= 11 && weight <= 13 ? weight - 8 : 2;
    bool isBest = calRandomNo(sure + most, species.attWeight, species.defWeight, Item::loadLvDownCnt()) == 0;
    return dragon.getHp() + sure + (isBest ? most : randomInt(0, most));
}

int dragonNewAtt_item(const Dragon& dragon) { return dragon.getAtt() + getMaxAtt(dragon); }
int dragonNewDef_item(const Dragon& dragon) { return dragon.getDef() + getMaxDef(dragon); }

int getMaxHp(const Dragon& dragon) {
    int capsule = dragon.getCapsule();
    return capsule && dragon.getNo() != lateBloomer ? gain(dragon, capsule).hp.high
                                                    : dragon.getSpecies().hpWeight - 1;
}
int getMaxAtt(const Dragon& dragon) {
    int capsule = dragon.getCapsule();
    return capsule ? gain(dragon, capsule).att.high : dragon.getSpecies().attWeight;
}
int getMaxDef(const Dragon& dragon) {
    int capsule = dragon.getCapsule();
    return capsule ? gain(dragon, capsule).def.high : dragon.getSpecies().defWeight;
}

// --- experience ---------------------------------------------------------------------------------------

Progress changeLevelAndExp(const Dragon& dragon, int gained, int fromLevel, bool eventCounts) {
    const GameManager* game = GameManager::getInstance();
    int64_t left = gained;
    if (eventCounts) left *= believable(1.0 * game->goldAndExpMultiplier * game->expMultiplier2);
    left += dragon.getExp();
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

// --- repairs ------------------------------------------------------------------------------------------

void updateCapsul2Stat() {
    (void)db::exec("Dragon::updateCapsule2Stat",
                   "UPDATE TB_MYDRAGONS SET D_HP_PREV = 0, D_ATT_PREV = 0, D_DEF_PREV = 0 "
                   "WHERE D_CAPSULE = 2 AND D_LEVEL = 20");
}

// Some had gained one defence too much at each level.
void updateDragonWrongDef() {
    for (const Ref<Dragon>& one : Dragon::getMyDragons()) {
        int levels = one->getLevel() - 1, most = bestAt(*one, 0, one->getLevel()).def, def = one->getDef();
        if (levels < 1 || one->getCapsule() || def <= most || def > most + levels) continue;
        (void)db::exec("Dragon::updateDragonWrongDef", "UPDATE TB_MYDRAGONS SET D_DEF = ? WHERE D_TAG = ?",
                       most, one->getTag());
    }
}
