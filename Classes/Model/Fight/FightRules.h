#pragma once

#include "Classes/Manager/Scrambled.h"

#include <algorithm>
#include <optional>

class Dragon;
class Monster;

// One side of a fight. A bonus is what gems, charms and drinks add to the value beside it.
struct Fighter {
    static Fighter of(Dragon& dragon);
    static Fighter of(const Monster& monster, const Dragon& opponent);

    Scrambled hp, fullHp;
    Scrambled att, bonusAtt, def, bonusDef;
    int critical = 0;      // percent of its blows, at least
    int dodge = 0;         // percent of the other one's blows, beyond the few that always miss
    bool triples = false;  // a critical hit may count three times
    bool heals = false;    // its critical hits feed it, and hurt only by what it can't take any more
    bool poisons = false;
};

// After its first and second defeat in a row, monsters hurt a dragon less often badly.
void countFight(const Dragon& dragon, bool won);

// One blow and what it leaves: the outcome of the rules, or a step that a server tells.
struct Blow {
    enum Side { ByDragon = 1, ByMonster = 2 };
    enum Kind { Normal = 1, Critical, Triple, Double };
    enum Guard { Hit, Dodged, Blocked };

    Side by = ByDragon;
    Kind kind = Normal;
    Guard guard = Hit;
    int damage = 0;
    int dragonHp = 0, monsterHp = 0;
    bool heals = false;  // the monster
    int spilled = 0;     // of a healing blow: what has hurt the dragon after all
    int poison = 0;      // works on the dragon after the blow: dragonHp doesn't have it yet

    int dragonHpInTheEnd() const { return std::max(0, dragonHp - poison); }
    bool isWon() const { return monsterHp <= 0; }
    bool isOver() const { return isWon() || dragonHpInTheEnd() <= 0; }
};

// The fight of a dragon with a monster, blow by blow. Who has struck is likely to be struck next, and who is
// struck again and again hits and blocks better.
class FightRules {
public:
    FightRules(Fighter dragon, Fighter monster);
    FightRules() : isMaze(true) {}  // of several on each side

    Blow next();
    Blow next(Fighter dragon, Fighter monster);  // others meet; what the sides are used to stays

    static int calc_dmg(int att, int bonusAtt, int def, int bonusDef);

private:
    struct Side {
        Fighter fighter;
        int streak = 0;  // its blows since the other one's last; then 1
    };
    static Blow::Kind drawKind(const Side& striker, const Side& struck, bool isDragon);
    static Blow::Guard drawGuard(const Side& striker, const Side& struck);
    static int damage(const Fighter& striker, const Fighter& struck, const Blow& blow);
    void hurt(Blow& blow);
    void turn(const Blow& blow);

    Side dragon, monster;
    int dragonsChance = 10;  // of 20, to strike next
    std::optional<Blow::Side> last;
    bool isMaze = false;
};
