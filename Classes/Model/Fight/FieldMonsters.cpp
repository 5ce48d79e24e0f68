#include "Classes/Model/Fight/FieldMonsters.h"

#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Fight/FightHooks.h"
#include "Classes/Model/Fight/StoryFight.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/World/Monster.h"
#include "engine/files/settings.h"

#include <algorithm>

using enum FieldType;

// --- bosses -----------------------------------------------------------------------------------------

static bool happensRarely() { return roll(20) <= 2; }

// While the main story waits for its fight in a field, no boss that was beaten shows up there.
static bool meetsMapBoss(FieldType type, const Dragon& dragon) {
    static constexpr int storyFights[] = {4, 12, 8, 14, 6, -100};
    int no = static_cast<int>(onMap(type)) - static_cast<int>(Forest);
    bool isBeaten = dragon.getBossCleared() > no;
    if (isBeaten && ScenarioManager::getMyScenarioStatus() != storyFights[no] && happensRarely()) return true;
    if (isWarField(type)) return happensRarely();
    return !isBeaten && dragon.getLevel() >= 5 * (no + 1);
}

// In the sky, the story has its boss wait until it was beaten once.
static bool meetsSkyBoss(FieldType type) {
    static constexpr struct {
        FieldType type;
        int due, after;
        const char* beaten;
    } bosses[] = {
        {RuinedCastle, 10, 11, "field3B"}, {DryPlain, 15, 15, "field2B"}, {SkyMine, 5, 5, "field1B"}};
    int story = ScenarioManager::getSkyCastleScenarioStatus();
    for (const auto& boss : bosses)
        if (boss.type == type)
            return story == boss.due ? settings::get(boss.beaten, 0) == 0
                                     : story > boss.after && happensRarely();
    return false;
}

bool meetsBoss(FieldType type, const Dragon& dragon) {
    if (isBetween(type, Forest, WarRainbow)) return meetsMapBoss(type, dragon);
    if (isBetween(type, Altar, Tree) || isBetween(type, StarReef, StoneReef)) return happensRarely();
    return meetsSkyBoss(type);
}

// --- levels -----------------------------------------------------------------------------------------

namespace {
struct Levels {
    int lowest, count = 1;
};
}  // namespace

static Levels levelsOf(FieldType type, bool isBoss, int dragons, int usual) {
    if (isWarField(type) || type == UnderCastle || (isMapField(type) && isBoss)) return {dragons};
    if (isMapField(type)) return {(static_cast<int>(type) - static_cast<int>(Forest)) * 5 + 1, 5};
    if (isSkyField(type)) return {35, 6};
    if (type == Altar) return isBoss ? Levels{35, 2} : Levels{34, 3};
    if (type == Tomb) return isBoss ? Levels{28, 2} : Levels{27, 3};
    if (type == Tree) return isBoss ? Levels{32, 2} : Levels{31, 3};
    return {type == Tutorial ? 1 : usual};
}

void setMonsterLevel(Monster& monster, const Encounter& encounter, const Dragon& dragon) {
    Levels levels = levelsOf(encounter.type, encounter.isBoss, dragon.getLevel(), monster.getLevel());
    monster.setLevel(levels.lowest + roll(levels.count));
}

// --- strength ---------------------------------------------------------------------------------------

namespace {

// One of a monster's three values, and what goes into it.
struct Value {
    int base, weight;  // of the catalogue; the weight is for each level
    int bonus;         // what the dragon carries for the same value
};

int inDungeon(const Value& v, int level, int each) {
    return v.base - v.weight + roll(2 * v.weight) + (level - 31) * each;
}

int inStory(const Value& v, int level) {
    double grown = v.base + v.weight * level * (1 - roll(10) / 100.0);
    return static_cast<int>(grown + roll(v.bonus + 1) / 3 + 1 + v.bonus / 5);
}

int inCastle(const Value& v, int level, int stage) {
    return static_cast<int>(inStory(v, level) * (stage / 80.0 + 0.7));
}

// The three values share what the monster has by their ratios.
double inWar(const Monster::War& war, int ratio, const Value& v, int level) {
    int all = std::max(war.hpRatio + war.attRatio + war.defRatio, 1);
    return static_cast<double>(ratio) / all *
           ((roll(61) + 50) / 10.0 * level + 0.8 * war.gemBonus * v.bonus + roll(31) + 10);
}

int ofBoss(const Value& v, int level, int share) {
    int bonus = v.bonus * 4 / 5;
    return v.base + 1 + roll(bonus + 1) / 2 + v.weight * level / share + level * (roll(v.weight) + 1) / 2 +
           bonus / 2;
}

int bossHp(const Value& v, int level) {
    int bonus = v.bonus * 4 / 5;
    return v.base + 1 + roll(bonus + 1) / 4 + v.weight * level / 2 + level * (roll(v.weight) + 1) / 2 +
           bonus / 5;
}

int usual(const Value& v, int level) {
    return roll(v.base) / 2 + v.base / 2 + 1 + v.weight * level / 2 + level * (roll(v.weight) + 1) / 2;
}

void setValues(Monster& monster, int hp, int att, int def) {
    monster.setHp(hp);
    monster.setInitialHp(hp);
    monster.setAtt(att);
    monster.setDef(def);
}

}  // namespace

void setStoryStat(Monster& monster, const StoryFight& fight, Dragon& dragon) {
    int level = dragon.getLevel();
    monster.setLevel(level);
    if (fight.att) return setValues(monster, fight.hp ? fight.hp : monster.getHp(), fight.att, fight.def);
    setValues(monster, inStory({monster.getHp(), monster.getHpWeight(), dragon.getBonusHp()}, level),
              inStory({monster.getAtt(), monster.getAttWeight(), dragon.getBonusAtt()}, level),
              inStory({monster.getDef(), monster.getDefWeight(), dragon.getBonusDef()}, level));
}

void setMonsterStat(Monster& monster, const Encounter& encounter, Dragon& dragon) {
    setMonsterLevel(monster, encounter, dragon);
    auto [type, isBoss, stage] = encounter;
    int level = monster.getLevel();
    Value hp{monster.getHp(), monster.getHpWeight(), dragon.getBonusHp()};
    Value att{monster.getAtt(), monster.getAttWeight(), dragon.getBonusAtt()};
    Value def{monster.getDef(), monster.getDefWeight(), dragon.getBonusDef()};
    auto set = [&](int newHp, int newAtt, int newDef) { setValues(monster, newHp, newAtt, newDef); };
    if (isBetween(type, Altar, Tree)) {
        set(inDungeon(hp, level, 8), inDungeon(att, level, 3), inDungeon(def, level, 2));
    } else if (type == UnderCastle) {
        set(inCastle(hp, level, stage), inCastle(att, level, stage), inCastle(def, level, stage));
    } else if (isWarField(type)) {
        const Monster::War& war = monster.getWar();
        set(static_cast<int>(inWar(war, war.hpRatio, hp, level) * 4),
            static_cast<int>(inWar(war, war.attRatio, att, level)),
            static_cast<int>(inWar(war, war.defRatio, def, level)));
    } else if (isBoss) {
        set(bossHp(hp, level), ofBoss(att, level, 4), ofBoss(def, level, 3));
    } else {
        set(usual(hp, level), usual(att, level), usual(def, level));
    }
}
