#include "Classes/Adventure/FightMission.h"
#include "Classes/Model/Fight/FightRules.h"
#include "engine/base/random.h"

#include <gmock/gmock.h>

#include <map>

namespace {

constexpr int strong = 1000000;

Fighter fighter(int hp, int att, int def) {
    return {.hp = hp, .fullHp = hp, .att = att, .def = def, .critical = 25};
}

// Calls back for each of many blows, with those that went before it; the last one first.
template<class F> void watch(const Fighter& dragon, const Fighter& monster, F see) {
    for (uint32_t seed = 1; seed <= 200; ++seed) {
        seedRandom(seed);
        FightRules rules(dragon, monster);
        std::vector<Blow> before;
        for (int i = 0; i < 25; ++i) {
            Blow blow = rules.next();
            see(blow, before);
            before.insert(before.begin(), blow);
        }
    }
}

TEST(FightRules, DamageFollowsTheKindOfBlowAndHowItIsTaken) {
    const std::map<std::tuple<Blow::Side, Blow::Kind, Blow::Guard>, std::pair<int, int>> expected{
        {{Blow::ByDragon, Blow::Normal, Blow::Hit}, {54, 59}},       // (200 + 40) * 0.9 to 0.99 / 4
        {{Blow::ByDragon, Blow::Critical, Blow::Hit}, {81, 88}},     // once and a half
        {{Blow::ByDragon, Blow::Double, Blow::Hit}, {108, 118}},     // twice
        {{Blow::ByDragon, Blow::Triple, Blow::Hit}, {162, 177}},     // three times
        {{Blow::ByDragon, Blow::Normal, Blow::Blocked}, {21, 23}},   // three times the defence
        {{Blow::ByMonster, Blow::Normal, Blow::Hit}, {81, 90}},      // 200 / (50 + 70 + 100)
        {{Blow::ByMonster, Blow::Critical, Blow::Hit}, {163, 180}},  // twice
        {{Blow::ByMonster, Blow::Normal, Blow::Blocked}, {18, 20}},  // 3 * 50 + 10 * 70
        {{Blow::ByMonster, Blow::Critical, Blow::Dodged}, {0, 0}},
        {{Blow::ByDragon, Blow::Critical, Blow::Dodged}, {0, 0}},
    };
    Fighter dragon = fighter(strong, 200, 50), monster = fighter(strong, 200, 300);
    dragon.bonusAtt = 40;
    dragon.bonusDef = 70;
    dragon.triples = true;
    std::map<std::tuple<Blow::Side, Blow::Kind, Blow::Guard>, std::pair<int, int>> seen;
    watch(dragon, monster, [&](const Blow& blow, auto&) {
        auto [range, isNew] = seen.try_emplace({blow.by, blow.kind, blow.guard}, blow.damage, blow.damage);
        auto& [least, most] = range->second;
        least = std::min(least, blow.damage);
        most = std::max(most, blow.damage);
    });
    for (auto& [kind, range] : expected)
        EXPECT_EQ(seen[kind], range) << std::get<0>(kind) << std::get<1>(kind) << std::get<2>(kind);
}

// In the maze, a side that has struck after the other one is likely to strike again.
TEST(FightRules, SidesOfTheMazeTakeTurnsMoreSlowly) {
    int answers = 0, chances = 0;
    for (uint32_t seed = 1; seed <= 2000; ++seed) {
        seedRandom(seed);
        FightRules rules;
        Fighter dragon = fighter(strong, 200, 50), monster = fighter(strong, 200, 300);
        Blow first = rules.next(dragon, monster), second = rules.next(dragon, monster);
        if (first.by != Blow::ByDragon || second.by != Blow::ByMonster || first.kind == Blow::Double ||
            second.kind == Blow::Critical)
            continue;
        ++chances;
        answers += rules.next(dragon, monster).by == Blow::ByDragon;
    }
    EXPECT_NEAR(answers / static_cast<double>(chances), 5.0 / 20, 0.06) << chances;
}

TEST(FightRules, WhoHasStruckIsLikelyToBeStruckNext) {
    int thirds = 0, chances = 0, answers = 0, monsters = 0;
    watch(fighter(strong, 20, 10), fighter(strong, 20, 10), [&](const Blow& blow, const auto& before) {
        if (before.size() < 3) return;
        bool isDragon = blow.by == Blow::ByDragon;
        Blow::Side last = before[0].by, second = before[1].by, third = before[2].by;
        if (last == Blow::ByMonster && before[0].kind == Blow::Critical && second == Blow::ByMonster)
            EXPECT_TRUE(isDragon) << "the monster has struck hard once more";
        if (last == Blow::ByDragon && before[0].kind == Blow::Double && second == Blow::ByMonster)
            EXPECT_FALSE(isDragon) << "the dragon has answered with a double blow";
        if (last == Blow::ByDragon && second == Blow::ByDragon && third == Blow::ByDragon)
            ++chances, thirds += isDragon;
        if (last == Blow::ByMonster && second == Blow::ByDragon) ++monsters, answers += isDragon;
    });
    EXPECT_LT(thirds, chances * 0.25);
    EXPECT_GT(answers, monsters * 0.85);
}

TEST(FightRules, LifeEndsAtNothing) {
    watch(fighter(90, 60, 10), fighter(90, 60, 10), [&](const Blow& blow, const auto& before) {
        int dragonHp = before.empty() ? 90 : before[0].dragonHp,
            monsterHp = before.empty() ? 90 : before[0].monsterHp;
        (blow.by == Blow::ByDragon ? monsterHp : dragonHp) -= blow.damage;
        EXPECT_EQ(blow.dragonHp, std::max(0, dragonHp));
        EXPECT_EQ(blow.monsterHp, std::max(0, monsterHp));
    });
}

TEST(FightRules, SomeMonstersHealThemselvesAndSomePoison) {
    Fighter healer = fighter(500, 200, 0), poisoner = fighter(strong, 20, 0);
    healer.heals = true;
    poisoner.poisons = true;
    int fed = 0, spilled = 0;
    watch(fighter(strong, 90, 100), healer, [&](const Blow& blow, const auto& before) {
        EXPECT_EQ(blow.heals, blow.by == Blow::ByMonster && blow.kind == Blow::Critical);
        if (!blow.heals || before.empty()) return;
        int before1 = before[0].monsterHp, dragonLost = before[0].dragonHp - blow.dragonHp;
        EXPECT_EQ(blow.monsterHp, std::min(500, before1 + blow.damage));
        EXPECT_EQ(dragonLost, blow.spilled);
        EXPECT_EQ(blow.monsterHp - before1 + blow.spilled, blow.damage);
        (blow.spilled > 0 ? spilled : fed) += 1;
    });
    EXPECT_GT(fed, 10);
    EXPECT_GT(spilled, 10);

    Fighter dragon = fighter(strong, 20, 70);
    dragon.bonusDef = 33;
    watch(dragon, poisoner, [&](const Blow& blow, const auto& before) {
        EXPECT_EQ(blow.poison, blow.by == Blow::ByMonster ? 20 : 0) << "also when the blow itself missed";
        if (!before.empty() && blow.by == Blow::ByDragon)
            EXPECT_EQ(blow.dragonHp, before[0].dragonHpInTheEnd());
    });
}

// --- missions -----------------------------------------------------------------------------------------

// "d" the dragon strikes, "m" the monster; then "c" critical, "2" double; then "-" dodged, "#" blocked. "!"
// beats the monster.
std::vector<Blow> blows(std::string_view text, int dragonHp) {
    std::vector<Blow> all;
    for (char sign : text) {
        if (sign == 'd' || sign == 'm')
            all.push_back(
                {.by = sign == 'd' ? Blow::ByDragon : Blow::ByMonster, .dragonHp = dragonHp, .monsterHp = 9});
        Blow& blow = all.back();
        if (sign == 'c') blow.kind = Blow::Critical;
        if (sign == '2') blow.kind = Blow::Double;
        if (sign == '-') blow.guard = Blow::Dodged;
        if (sign == '#') blow.guard = Blow::Blocked;
        if (sign == '!') blow.monsterHp = 0;
    }
    return all;
}

TEST(FightMissions, AreReachedByWhatTheySay) {
    const struct {
        int no;
        const char *reached, *missed;
        double exp;
        int dragonHp = 99;
    } cases[] = {
        {1, "m m", "m d m m- m", 0.4},  {2, "m m m", "m m d m", 0.8},      {3, "d d", "d m d m d", 0.4},
        {4, "d d d", "d d m d", 0.8},   {6, "mc d mc", "mc mc-", 0.4},     {9, "m- m d m-", "m- d-", 0.4},
        {10, "dc dc", "dc m dc", 2.0},  {11, "d d d!", "d d d d!", 0.4},   {11, "d d- d d!", "d d- d!", 0.4},
        {13, "d d!", "d d", 0.4, 50},   {13, "d d!", "d d", 0.4, 3},       {18, "d- m", "d m", 0.4},
        {19, "dc m dc", "dc dc-", 0.4}, {19, "dc m d- dc", "dc d", 0.4},   {22, "d2", "dc", 0.4},
        {25, "d d!", "d m- d!", 4.0},   {26, "m m m- m m", "m m m-", 0.4}, {29, "d d d- d d", "d d d-", 0.4},
        {32, "mc-", "mc m-", 0.4},      {33, "dc-", "dc d-", 0.4},         {34, "d d- d!", "d dc d!", 1.2},
        {35, "d# m#", "d# d m-", 0.4},
    };
    for (auto& [no, reached, missed, exp, dragonHp] : cases) {
        SCOPED_TRACE(no);
        FightMission good(no, 0), bad(no, 0);
        for (const Blow& blow : blows(reached, dragonHp)) good.count(blow);
        for (const Blow& blow : blows(missed, dragonHp)) bad.count(blow);
        EXPECT_TRUE(good.getGoals()[0].reached);
        EXPECT_FLOAT_EQ(good.getBonusExp(), static_cast<float>(exp));
        EXPECT_FALSE(bad.getGoals()[0].reached);
        EXPECT_EQ(bad.getBonusGold(), 0);
    }
}

TEST(FightMissions, CountOnceAndTellHowFarTheyAre) {
    FightMission mission(19, 10);
    for (const Blow& blow : blows("dc", 9)) mission.count(blow);
    EXPECT_EQ(mission.getGoals()[0].progress, 1);
    for (const Blow& blow : blows("dc dc dc", 9)) mission.count(blow);
    EXPECT_EQ(mission.getGoals()[0].progress, 2);
    EXPECT_FLOAT_EQ(mission.getBonusExp(), 2.4f);
    EXPECT_FLOAT_EQ(mission.getBonusGold(), 1.2f);

    for (int i = 0; i < 100; ++i) {
        auto goals = FightMission().getGoals();
        EXPECT_NE(goals[0].no, goals[1].no);
    }
}

}  // namespace
