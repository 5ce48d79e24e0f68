// Whether the sample world is fair: new dragons go through the first fields.
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Fight/FieldMonsters.h"
#include "Classes/Model/Fight/FieldRewards.h"
#include "Classes/Model/Fight/FightRules.h"
#include "Classes/Model/World/Monster.h"
#include "tests/support/sample_world.h"

namespace {

using enum FieldType;

struct Station {
    FieldType type;
    int opensAt;              // a dragon's level
    std::array<int, 3> gems;  // that a player has by then: attack, defence, hit points
};
constexpr Station stations[] = {
    {Forest, 1, {}},
    {Beach, 5, {5, 8, 81}},
    {FireMountain, 10, {6, 9, 82}},
    {SnowMountain, 15, {7, 10, 83}},
    {CloudCastle, 20, {7, 10, 83}},
    {Rainbow, 25, {37, 34, 46}},
};
constexpr int firstDragons[] = {3, 5, 11, 15};

class Journey : public SampleWorld {
protected:
    // As it hatches, and then level by level.
    static Ref<Dragon> grown(int species, int level) {
        EXPECT_TRUE(Dragon::setVisibleDragon(0) && Dragon::hatchDragon(species));
        Ref<Dragon> dragon = Dragon::getVisibleDragon();
        while (dragon->getLevel() < level) grow(*dragon);
        return dragon;
    }
    static void grow(Dragon& dragon) {
        Dragon::Stats stats{dragonNewHp(dragon), dragonNewAtt(dragon), dragonNewDef(dragon)};
        dragon.setHp(stats.hp);
        dragon.setAtt(stats.att);
        dragon.setDef(stats.def);
        dragon.setLevel(dragon.getLevel() + 1);
        EXPECT_TRUE(dragon.setMyDragonList(stats, dragon.getLevel(), dragon.getExp(), 0));
    }

    static void equip(Dragon& dragon, const Station& station) {
        for (size_t slot = 0; slot < station.gems.size(); ++slot)
            dragon.setGem(static_cast<int>(slot), station.gems[slot]);
    }

    static Ref<Monster> meet(const Station& station, bool isBoss, Dragon& dragon) {
        const FightField& field = FightField::of(station.type);
        Ref<Monster> monster = Monster::createRandomMonster(isBoss ? field.boss : field.monsters);
        setMonsterStat(*monster, {station.type, isBoss}, dragon);
        return monster;
    }

    static bool wins(const Station& station, bool isBoss, Dragon& dragon, const Monster& monster) {
        Fighter own = Fighter::of(dragon), other = Fighter::of(monster, dragon);
        own.hp = own.hp + dragon.getBonusHp();
        other.heals = isBoss && station.type == CloudCastle;
        FightRules rules(own, other);
        Blow blow = rules.next();
        while (blow.dragonHpInTheEnd() > 0 && blow.monsterHp > 0) blow = rules.next();
        return blow.monsterHp <= 0;
    }

    // Percent of fights that the first dragons win at a level.
    static int victories(const Station& station, bool isBoss, int level) {
        constexpr int fights = 200;
        int won = 0;
        for (int species : firstDragons) {
            Ref<Dragon> dragon = grown(species, level);
            equip(*dragon, station);
            for (int i = 0; i < fights; ++i)
                won += wins(station, isBoss, *dragon, *meet(station, isBoss, *dragon));
        }
        return won * 100 / (fights * static_cast<int>(std::size(firstDragons)));
    }
};

TEST_F(Journey, NewDragonsHoldTheirOwn) {
    for (const Station& station : stations) {
        SCOPED_TRACE(FightField::of(station.type).name);
        int easy = victories(station, false, station.opensAt);
        // The boss comes once the next field is near.
        int hard = victories(station, true, station.opensAt + 4);
        EXPECT_GE(easy, station.type == Forest ? 95 : 80);
        EXPECT_GE(hard, 50);
        EXPECT_LE(hard, 98) << "a boss should be one";
    }
}

// An exploration costs one point of energy. There are ten to begin with, and twenty more each hour.
TEST_F(Journey, LevelsComeWhileTheGameIsFun) {
    Ref<Dragon> dragon = grown(firstDragons[0], 1);
    int explorations = 0;
    auto explore = [&] {
        enum { Nothing = 1, AMonster };
        const Station* station = stations;
        while (station + 1 != std::end(stations) && station[1].opensAt <= dragon->getLevel()) ++station;
        equip(*dragon, *station);
        int met = Random::getInstance()->getRandomNumber("ADV");
        Exploration way{.type = station->type, .dragon = dragon};
        if (met != AMonster) return FieldRewards::getDragonExp(way, met == Nothing);
        way.monster = meet(*station, false, *dragon);
        return wins(*station, false, *dragon, *way.monster) ? FieldRewards::updateDragonExp(way, 0, 0)
                                                            : FieldRewards::Gain{};
    };
    struct {
        int level, least, most;
    } paces[] = {{2, 1, 6}, {5, 8, 25}, {10, 25, 75}, {20, 90, 250}, {30, 160, 450}};
    for (auto& [level, least, most] : paces) {
        while (dragon->getLevel() < level && ++explorations <= most) {
            FieldRewards::Gain gain = explore();
            while (dragon->getLevel() < gain.level) grow(*dragon);
        }
        EXPECT_GE(explorations, least) << "level " << level;
        EXPECT_LE(explorations, most) << "level " << level;
    }
}

}  // namespace
