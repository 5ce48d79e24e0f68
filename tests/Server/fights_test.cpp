#include "server/fights.h"

#include <gmock/gmock.h>

#include <functional>
#include <set>

namespace {

using namespace server;

const Fighter strong{600, 200, 120, 5, 5, "F"}, weak{200, 60, 40, 0, 0, "E"}, giant{3000, 300, 180};

Json against(Fighter boss, size_t dragons, const std::function<Json(Side&, Fighter&)>& fight) {
    Side side(dragons, strong);
    return fight(side, boss);
}

// What the game reads of each kind of fight, and the codes that it knows.
struct Family {
    const char* name;
    std::function<Json()> fight;
    std::set<std::string> who, kinds;
    std::vector<const char*> members;
};
const std::set<std::string> arenaKinds{"N", "C", "D", "M", "CM", "CD"};
const std::set<std::string> giantKinds{"N", "M",  "B",  "C1", "C1M", "C1B",
                                       "D", "DM", "DB", "C2", "C2M", "C2B"};
const Family families[] = {
    {"duel",
     [] {
         Fighter one = strong, other = strong;
         return duel(one, other);
     },
     {"S", "C"},
     arenaKinds,
     {"damage", "hp", "special"}},
    {"tag match",
     [] {
         Side ours(3, strong), theirs(3, strong);
         return tagMatch(ours, theirs);
     },
     {"S", "C"},
     arenaKinds,
     {"damage", "hp", "special", "stage", "dmgBuffed"}},
    {"giant",
     [] {
         return against(giant, 3,
                        [](auto& side, auto& boss) { return partyFight(side, boss, Steps::OfWhoWasHit); });
     },
     {"P", "D1", "D2", "D3", "D4"},
     giantKinds,
     {"damage", "hp"}},
    {"tower",
     [] {
         return against(giant, 3,
                        [](auto& side, auto& boss) { return partyFight(side, boss, Steps::OfEverybody); });
     },
     {"P", "D1", "D2", "D3", "D4"},
     giantKinds,
     {"dmg", "dmg2", "dmg3", "rec1", "rec2", "rec3", "hp", "hp2", "hp3", "hp4", "attDragon"}},
    {"squad of five",
     [] { return against(giant, 5, [](auto& side, auto& boss) { return squadFight(side, boss); }); },
     {"P", "D"},
     {"A", "I"},
     {"damage", "mHp", "idx", "rec1", "rec5", "dmg1", "dmg5", "hp1", "hp5"}},
    {"squad of ten",
     [] { return against(giant, 10, [](auto& side, auto& boss) { return squadFight(side, boss); }); },
     {"P", "D"},
     {"A", "I", "L", "R", "E", "O"},
     {"damage", "mHp", "idx", "rec10", "dmg10", "hp10"}},
    {"raid",
     [] {
         Fighter dragon = strong, boss = giant;
         return raidFight(dragon, boss);
     },
     {"S", "C"},
     {"N", "N2", "C", "D", "CD", "N2D", "M", "CM", "N2M"},
     {"damage", "hp"}},
};

TEST(Fights, TellWhatTheGameReads) {
    for (const Family& family : families) {
        SCOPED_TRACE(family.name);
        std::set<std::string> who, kinds;
        for (unsigned number = 0; number < 20; ++number) {
            seed(number);
            Json steps = family.fight();
            ASSERT_FALSE(steps.elements().empty());
            seed(number);
            ASSERT_EQ(family.fight().text(), steps.text());
            for (const Json& step : steps.elements()) {
                std::string type = step["type"].string();
                who.insert(step["att"].string());
                kinds.insert(step["att"].string() == "D4" ? type.substr(0, 2) : type);
                for (const char* member : family.members)
                    ASSERT_GE(step[member].integer(-99), member == std::string("dmgBuffed") ? -1 : 0)
                        << member;
            }
        }
        EXPECT_EQ(who, family.who);
        EXPECT_THAT(kinds, testing::IsSubsetOf(family.kinds));
    }
}

// Of a hundred fights, so many are won.
int wins(const std::function<bool()>& isWon) {
    int won = 0;
    for (unsigned number = 0; number < 100; ++number) seed(number), won += isWon();
    return won;
}

TEST(Fights, AreWonByWhoIsStronger) {
    auto duels = [](const Fighter& ours, const Fighter& theirs) {
        return wins([&] {
            Fighter one = ours, other = theirs;
            Json last = duel(one, other).elements().back();
            EXPECT_EQ(last["hp"].integer(), 0);
            EXPECT_NE(one.stands(), other.stands());
            EXPECT_EQ(last["att"].string(), one.stands() ? "S" : "C");
            return one.stands();
        });
    };
    EXPECT_GT(duels(strong, weak), 95);
    EXPECT_LT(duels(weak, strong), 5);
    EXPECT_NEAR(duels(strong, strong), 50, 20);

    auto giants = [](const Fighter& dragon) {
        return wins([&] {
            Side party(3, dragon);
            Fighter boss = giant;
            partyFight(party, boss, Steps::OfEverybody);
            return !boss.stands();
        });
    };
    EXPECT_GT(giants(strong), 50);
    EXPECT_EQ(giants(weak), 0);
}

TEST(Fights, TagMatchesGoOnUntilASideIsOut) {
    for (unsigned number = 0; number < 50; ++number) {
        seed(number);
        Side waiting(3, strong), coming(3, strong);
        std::map<std::string, int> beaten;
        bool isRoundOver = true;
        int64_t stage = 0;
        Json steps = tagMatch(waiting, coming);
        for (const Json& step : steps.elements()) {
            if (isRoundOver) stage = step["stage"].integer();
            EXPECT_EQ(step["stage"].integer(), stage) << "the same for a whole round";
            isRoundOver = step["hp"].integer() == 0;
            beaten[step["att"].string()] += isRoundOver;
        }
        EXPECT_TRUE(isRoundOver);
        EXPECT_EQ(std::max(beaten["S"], beaten["C"]), 3);
        EXPECT_LT(std::min(beaten["S"], beaten["C"]), 3);
    }
}

TEST(Fights, PauseBeforeTheGiantFalls) {
    for (unsigned number = 0; number < 50; ++number) {
        seed(number);
        Side party(3, {9999, 200, 300});
        Fighter boss = giant;
        Json steps = partyFight(party, boss, Steps::OfWhoWasHit, 900);
        EXPECT_LT(boss.hp, 900);
        EXPECT_EQ(steps.elements().back()["hp"].integer(), boss.hp);
        for (const Json& step : steps.elements())
            if (step["att"].string() == "P" && &step != &steps.elements().back())
                EXPECT_GE(step["hp"].integer(), 900);
    }
}

TEST(Fights, ElementsLiftEachOther) {
    struct {
        const char *one, *two, *three;
        std::vector<int> first;  // hp, att, def, critical, dodge
    } cases[] = {
        {"E", "W", "E", {0, 0, 25, 0, 25}},  {"F", "w", "F", {0, 0, 0, 50, 0}},
        {"E", "F", "L", {0, 0, 0, 0, 0}},    {"L", "w", "D", {75, 25, 0, 0, 0}},
        {"w", "D", "W", {0, 0, 0, 0, 0}},    {"", "W", "?", {0, 0, 0, 0, 0}},
        {"E", "W", "D", {0, 25, 50, 0, 25}},
    };
    for (auto& [one, two, three, expected] : cases) {
        Side party(3);
        party[0].element = one, party[1].element = two, party[2].element = three;
        Fighter lift = liftsOf(party)[0];
        EXPECT_EQ(std::vector({lift.hp, lift.att, lift.def, lift.critical, lift.dodge}), expected)
            << one << two << three;
    }
}

TEST(Fights, ReadStrengthsFromRequests) {
    Request request{.fields = {{"hp", "500"},
                               {"att", "100"},
                               {"att_add", "20"},
                               {"type1", "L"},
                               {"hp2", "-5"},
                               {"att2", "x"},
                               {"def2", "999999999999"},
                               {"feePlus2", "6"},
                               {"type2", "w"}}};
    Fighter first = readFighter(request), second = readFighter(request, "2");
    EXPECT_EQ(std::tie(first.hp, first.att, first.def, first.element), std::make_tuple(500, 120, 0, "L"));
    EXPECT_EQ(std::tie(second.hp, second.att, second.dodge, second.element), std::make_tuple(0, 0, 6, "w"));
    EXPECT_LE(second.def, 999999);
}

}  // namespace
