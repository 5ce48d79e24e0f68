/*
 * Plays a fight blow by blow between two sets of values taken from a dragon and a monster. Each
 * call of next draws who strikes, then the kind of blow and the guard, works out the damage, books
 * it and shifts the odds for the next turn. The streaks, the odds and the last striker carry over
 * between calls, so the blows must be asked for in order. Past defeats, kept in the settings,
 * soften the monster at the start.
 */
#include "Classes/Model/Fight/FightRules.h"

#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Monster.h"
#include "engine/files/settings.h"

// --- the fighters -----------------------------------------------------------------------------------

Fighter Fighter::of(Dragon& dragon) {
    constexpr int usual = 25, tripler = 53;
    return {.hp = dragon.getHp(),
            .fullHp = dragon.getInitialHp(),
            .att = dragon.getAtt(),
            .bonusAtt = dragon.getBonusAtt(),
            .def = dragon.getDef(),
            .bonusDef = dragon.getBonusDef(),
            .critical = usual + dragon.getBonusCritical(),
            .dodge = dragon.getBonusDodge(),
            .triples = dragon.getNo() == tripler};
}

static constexpr auto beatenTag = "DragonDieTag", defeats = "DragonDieCount";

// Only one dragon is remembered; for any other the count is 0, and its next defeat replaces the
// one stored.
static int defeatsOf(const Dragon& dragon) {
    return settings::get(beatenTag, -1) == dragon.getTag() ? settings::get(defeats, 0) : 0;
}

void countFight(const Dragon& dragon, bool won) {
    int count = defeatsOf(dragon) + 1;
    settings::set(beatenTag, won ? -1 : dragon.getTag());
    settings::set(defeats, won ? -1 : count);
}

Fighter Fighter::of(const Monster& monster, const Dragon& opponent) {
    // After one defeat the monster's critical chance falls from 30 to 20, after two to 10. From
    // the third on it is 30 again.
    constexpr int usual = 30, afterDefeat[] = {usual, 20, 10};
    int beaten = defeatsOf(opponent);
    return {.hp = monster.getHp(),
            .fullHp = monster.getInitialHp(),
            .att = monster.getAtt(),
            .def = monster.getDef(),
            .critical = beaten < std::ssize(afterDefeat) ? afterDefeat[beaten] : usual};
}

// --- a blow -----------------------------------------------------------------------------------------

FightRules::FightRules(Fighter dragon, Fighter monster) :
    dragon{std::move(dragon)},
    monster{std::move(monster)} {}

Blow FightRules::next() {
    // The chance is out of 20: at 20 or more the dragon is sure to strike, at 0 or below the
    // monster is.
    bool isDragon = roll(20) < dragonsChance;
    Side &striker = isDragon ? dragon : monster, &struck = isDragon ? monster : dragon;
    Blow blow{.by = isDragon ? Blow::ByDragon : Blow::ByMonster};
    blow.kind = drawKind(striker, struck, isDragon);
    blow.guard = drawGuard(striker, struck);
    blow.damage = damage(striker.fighter, struck.fighter, blow);
    hurt(blow);
    turn(blow);
    // Raised only after the draws, which must see the streaks as they were before this blow.
    ++striker.streak;
    struck.streak = 1;
    return blow;
}

// Swaps in new values but keeps streaks, odds and the last striker, so the fight goes on where it
// was.
Blow FightRules::next(Fighter ours, Fighter theirs) {
    dragon.fighter = std::move(ours);
    monster.fighter = std::move(theirs);
    return next();
}

Blow::Kind FightRules::drawKind(const Side& striker, const Side& struck, bool isDragon) {
    constexpr int doubles = 4;
    // A long row of blows makes the answer fiercer: if the other side's streak has grown to 4, a
    // critical chance of 25 becomes 41.
    int luck = roll(100), criticals = striker.fighter.critical + struck.streak * struck.streak;
    if (luck < criticals) return striker.fighter.triples && roll(5) == 0 ? Blow::Triple : Blow::Critical;
    return isDragon && luck < criticals + doubles ? Blow::Double : Blow::Normal;
}

Blow::Guard FightRules::drawGuard(const Side& striker, const Side& struck) {
    int luck = roll(100), dodge = struck.fighter.dodge;
    // Without a bonus 5 of 100 blows are dodged. At a streak of 1 another 20 are blocked, and each
    // further blow in a row adds 5.
    if (luck <= dodge + 4) return Blow::Dodged;
    return luck < dodge + 20 + striker.streak * 5 ? Blow::Blocked : Blow::Hit;
}

int FightRules::calc_dmg(int att, int bonusAtt, int def, int bonusDef) {
    // The lower limit keeps the divisor positive if a negative bonus outweighs the rest.
    return static_cast<int>((att + bonusAtt) * 100.0 / std::max(1, def + bonusDef + 100));
}

int FightRules::damage(const Fighter& striker, const Fighter& struck, const Blow& blow) {
    if (blow.guard == Blow::Dodged) return 0;
    // In halves, to stay with whole numbers: a dragon's critical blow counts 1.5 times, a
    // monster's twice.
    int halves = blow.kind == Blow::Critical ? (blow.by == Blow::ByDragon ? 3 : 4)
               : blow.kind == Blow::Triple   ? 6
               : blow.kind == Blow::Double   ? 4
                                             : 2;
    int percent = 90 + roll(10);
    auto strength = [&](int value) { return value * percent / 100 * halves / 2; };
    bool blocked = blow.guard == Blow::Blocked;
    // With 285 attack against 100 defence and 10 bonus a hit does 135; blocked, the divisor grows
    // from 210 to 500 and it does 57.
    return calc_dmg(strength(striker.att), strength(striker.bonusAtt), struck.def * (blocked ? 3 : 1),
                    struck.bonusDef * (blocked ? 10 : 1));
}

void FightRules::hurt(Blow& blow) {
    Fighter &ours = dragon.fighter, &theirs = monster.fighter;
    if (blow.by == Blow::ByDragon) {
        theirs.hp = std::max(0, theirs.hp - blow.damage);
    } else {
        int hurts = blow.damage;
        blow.heals = theirs.heals && blow.kind == Blow::Critical;
        if (blow.heals) {
            // The monster feeds on the blow, and only what it can't hold hurts the dragon: at 80
            // of 100 with a damage of 50 it is full again and 30 spill over.
            int fed = theirs.hp + blow.damage;
            theirs.hp = std::min<int>(fed, theirs.fullHp);
            hurts = blow.spilled = fed - theirs.hp;
        }
        ours.hp = std::max(0, ours.hp - hurts);
        if (theirs.poisons) blow.poison = (ours.def + ours.bonusDef) / 5;
    }
    // The blow notes the dragon's health before the final reckoning, while the fight goes on with
    // the value after it.
    blow.dragonHp = ours.hp;
    blow.monsterHp = theirs.hp;
    ours.hp = blow.dragonHpInTheEnd();
}

// A double blow makes the dragon wait, a monster's critical one lets it answer.
void FightRules::turn(const Blow& blow) {
    bool isDragon = blow.by == Blow::ByDragon;
    if (blow.kind == Blow::Double) dragonsChance = 0;
    if (!isDragon && blow.kind == Blow::Critical) dragonsChance = 20;
    bool monsterWasLast = last == Blow::ByMonster;
    if (isDragon) dragonsChance = monsterWasLast ? dragonsChance - 2 : 3;
    else if (isMaze) dragonsChance = last == Blow::ByDragon ? dragonsChance + 2 : 17;
    else dragonsChance = monsterWasLast ? dragonsChance + 2 : 18;
    // Set last, since the odds above depend on who struck before this blow.
    last = blow.by;
}
