#pragma once

#include "Classes/Manager/Reply.h"

#include <optional>
#include <string>
#include <vector>

// What a spirit adds to the dragon that carries it.
struct SpiritBonus {
    enum Kind : int { AttPercent = 1, DefPercent, HpPercent, Att, Def, Hp };
    int dragonTag;
    Kind kind;
    int amount;
};

// One of the things that a spirit can do for its dragon.
struct SpiritPassiveInfo {
    SpiritBonus::Kind type;
    int level;
    int value = 0;  // grows as the spirit is enhanced
};

// A spirit that a dragon can carry: one of the player's, or a species of the catalogue. What is changed in it
// is stored by addSpirit and updateSpirit. App versions up to 400 know of none.
class Spirit {
public:
    using List = std::vector<Spirit>;
    static constexpr int mostEnhanced = 5;

    int keyNo = 0;  // the first one of a player has 0
    int spiritNo = 0;
    std::string name, comment;
    int degree = 0, element = 0;  // 0 earth, 1 fire, 2 water, 3 wind, 4 dark, 5 light
    int level = 1, exp = 0;       // all that it ever learned
    int turnCount = 7, health = 100, damage = 25, skillType = 0, cost = 50;
    int enhance = 1, enhanceVal = 0;
    int dragonTag = -1;        // it stays with its first dragon for good; -1: it has none yet
    bool isDragonTag = false;  // and is carried by it now
    std::vector<SpiritPassiveInfo> passives;

    int getMaxLevel() const { return degree * 5; }
    struct Progress {
        int exp, needed;
        float percent;
    };
    Progress getProgress() const;  // towards the next level; at the last one, all of that

    // --- the player's, by their key number
    static List getSpiritArr(bool sorted = false);     // sorted: the greatest first
    static List getSpiritArrAtElementNo(int element);  // likewise
    static List getSpiritArrFor(int dragonTag);        // those that it may carry, likewise
    enum class Order { Element = 1, Level, Degree };
    static List getSpiritArrOrderBy(Order order, bool ascending);
    static std::optional<Spirit> getSpiritAtKeyNo(int keyNo);
    static std::optional<Spirit> getSpiritAtTaggedDragon(int dragonTag);  // that it carries
    static std::vector<SpiritBonus> getBonuses();                         // of all that are carried

    [[nodiscard]] static bool addSpirit(Spirit& spirit);  // gives it its key number
    [[nodiscard]] static bool updateSpirit(Spirit& spirit);
    [[nodiscard]] static bool deleteSpiritAtNo(int keyNo);
    [[nodiscard]] static bool equip(int keyNo, int dragonTag);    // in place of the one it carries
    static int updateSpiritLevelAtExp(Spirit& spirit, int gain);  // gives the level it has then

    // --- the catalogue
    static List getSpiritForBookAtElement(int element);
    static std::optional<Spirit> getSpiritForBookAtNo(int spiritNo);
    static int getMaxExpAtDegreeAndLevel(int degree, int level);       // that this level takes
    static int getSumOfMaxExpAtDegreeAndLevel(int degree, int level);  // all up to this level
    [[nodiscard]] static bool updateSpiritDataSet(const Reply& rows);
    [[nodiscard]] static bool updateExpDataSet(const Reply& rows);  // what each level of a degree takes
};
