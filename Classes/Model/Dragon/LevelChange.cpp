/*
 * Raises or lowers the level of the visible dragon, works out its new values and stores them with
 * the rewards and the price. LevelChange::apply leads: it settles the levels, notes the old
 * values, calls celebrate, then grow, and saves at the end. Growth by item, or by a fight outside
 * the tutorial's adventure, changes the dragon object itself, so whatever needs the old state must
 * be read before grow. An empty result means that the change couldn't be made or stored.
 */
#include "Classes/Model/Dragon/LevelChange.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/random.h"

#include <algorithm>

using enum LevelType;

static Dragon::Stats valuesOf(Dragon& dragon) { return {dragon.getHp(), dragon.getAtt(), dragon.getDef()}; }

static void giveRankPoints(int points, const char* why) {
    Reason reason(why);
    UserStatus::increaseTotalRankPoint(points);
}

// --- what the player gets for it ----------------------------------------------------------------------

static void celebrate(const Dragon& dragon, int from, int to) {
    // Both ends are tested because a fight can climb several levels at once: 9 to 11 reaches 10,
    // while 10 to 11 and a fall don't.
    auto reaches = [=](int level) { return from < level && to >= level; };
    // A dragon that comes back to the level after a fall has the values that it had before.
    bool isNew = dragon.getHpPrev() != 0 && dragon.getHpPrev() != dragon.getHp();
    if (reaches(35) && isNew) giveRankPoints(20000, "레벨 35달성");

    struct Milestone {
        int level, bookStage, points;
        const char *mission, *reason;
    };
    constexpr Milestone milestones[] = {{10, 3, 500, "C2", "레벨 10 달성"},
                                        {20, 4, 5000, "A", "레벨 20 달성"}};
    for (const Milestone& one : milestones) {
        if (!reaches(one.level)) continue;
        Quest::updateQuestStatus(one.mission);
        giveRankPoints(one.points, one.reason);
        updateDragonBook(one.bookStage, dragon.getNo());
        break;
    }
}

// --- how it grows -------------------------------------------------------------------------------------

static Dragon::Stats growByItem(const Dragon& dragon, LevelType type) {
    Dragon::Stats grown{dragonNewHp_item(dragon), dragonNewAtt_item(dragon), dragonNewDef_item(dragon)};
    // The tutorial's flag sets the gain in hit points to 9 for one growth, as it is cleared right
    // after.
    TutorialManager* tutorial = TutorialManager::getInstance();
    if (tutorial->getTripleMax()) grown.hp = dragon.getHp() + 9;
    tutorial->setTripleMax(false);
    // Mixed growth takes either attack or defence, drawn by chance, from the formula that fights
    // use; the other keeps the item's value.
    if (type == MixedGrowth && randomInt(0, 1)) grown.att = dragonNewAtt(dragon);
    else if (type == MixedGrowth) grown.def = dragonNewDef(dragon);
    return grown;
}

static void growByFight(Dragon& dragon) {
    Dragon::setPrevStats(valuesOf(dragon));
    dragon.setLevel(dragon.getLevel() + 1);
    // All three are worked out after the level has risen but before any is set, so that no formula
    // sees a half-changed dragon.
    int hp = dragonNewHp(dragon), att = dragonNewAtt(dragon), def = dragonNewDef(dragon);
    dragon.setHp(hp);
    dragon.setAtt(att);
    dragon.setDef(def);
    giveRankPoints(500, "레벨 업");
}

static Dragon::Stats grow(Dragon& dragon, LevelType type, int levels) {
    Dragon::Stats now = valuesOf(dragon);
    // A gift keeps its values: nobody has seen it grow.
    if (type == Down)
        return dragon.getHpPrev()
                 ? Dragon::Stats{dragon.getHpPrev(), dragon.getAttPrev(), dragon.getDefPrev()}
                 : now;
    // From level 4 to 7 the loop runs three times and brings 1500 rank points. In the tutorial's
    // adventure the gain is fixed instead, and the dragon's own level isn't touched here.
    if (type == Fight && !TutorialManager::getInstance()->getIsAdventure()) {
        while (levels-- > 0) growByFight(dragon);
        return valuesOf(dragon);
    }
    Dragon::setPrevStats(now);
    if (type == Fight) return {now.hp + 7, now.att + 1, now.def + 1};
    dragon.setLevel(dragon.getLevel() + 1);
    return growByItem(dragon, type);
}

// The level that it has reached already, to be shown once more: everything stays as it is.
static LevelChange lastOf(Dragon& dragon) {
    int level = dragon.getLevel();
    Dragon::Stats now = valuesOf(dragon),
                  before{dragon.getHpPrev(), dragon.getAttPrev(), dragon.getDefPrev()};
    // At level 1 both levels shown are 1. Without earlier hit points on record, the present values
    // serve as the old ones too.
    return {std::max(level - 1, 1),
            level,
            before.hp ? before : now,
            now,
            {getMaxHp(dragon), getMaxAtt(dragon), getMaxDef(dragon)}};
}

// --- storing it ---------------------------------------------------------------------------------------

static int expAfter(LevelType type, int level, int gathered) {
    if (type == Fight) return gathered;
    // A fall to level 10 or higher leaves 70 percent of that level's experience, so 700 of 1000.
    // Lower falls and growth by item start again at 0.
    return type == Down && level > 9 ? Exp::getLevelExp(level) * 7 / 10 : 0;
}

static bool pay(LevelType type) {
    // The index is the value of the LevelType, so the order must follow that enum. An entry of 0
    // means that nothing is taken.
    constexpr int prices[] = {17, 0, 40, 426};
    int item = prices[static_cast<int>(type)];
    return item == 0 || Item::updateUserItemByNo(item, -1);
}

std::optional<LevelChange> LevelChange::apply(LevelType type, int from, int to, int exp) {
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || (type == Down && dragon->getLevel() <= 1)) return {};
    // A from of 0 asks for one step from where the dragon stands: level 12 goes to 13, or to 11
    // for Down.
    if (from == 0) {
        from = dragon->getLevel();
        to = type == Down ? from - 1 : from + 1;
    }
    if (from == to) return lastOf(*dragon);
    int levels = type == Fight ? to - from : 1;
    LevelChange change{from, to, valuesOf(*dragon)};
    change.best = {getMaxHp(*dragon) * levels, getMaxAtt(*dragon) * levels, getMaxDef(*dragon) * levels};

    db::Scope scope;
    // This has to come before grow, since it compares the hit points that the dragon had until
    // now. It also stands inside the scope, together with the growth that earns the rewards.
    celebrate(*dragon, from, to);
    change.after = grow(*dragon, type, levels);
    if (type != Down) UserStatus::getInstance()->setHealth(UserStatus::fullHealth - UserStatus::getHealth());
    // Payment belongs to the chain: if the item can't be taken, the commit isn't reached and the
    // caller gets an empty result.
    if (!dragon->setMyDragonList(change.after, to, expAfter(type, to, exp), 0) || !pay(type) ||
        !Dragon::saveLevelUpLog(dragon->getName(), dragon->getTag(), from, to, change.before, change.after,
                                type == Down ? "DOWN" : "UP") ||
        !scope.commit())
        return {};
    return change;
}
