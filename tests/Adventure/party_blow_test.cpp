#include "Classes/Model/Fight/PartyBlow.h"

#include <gtest/gtest.h>

namespace {

std::deque<PartyBlow> read(const std::string& steps, PartySteps form) {
    return readPartyBlows(Reply::parse(steps), form, {500, 400, 300}, 1000);
}

TEST(PartyBlow, CodesTellWhoWasStruckAndHow) {
    constexpr auto hit = Blow::Hit, block = Blow::Blocked, miss = Blow::Dodged;
    using Guards = std::array<Blow::Guard, 3>;
    struct {
        const char *att, *type;
        PartyBlow::Kind kind;
        std::array<bool, 3> struck;
        Guards guards;
        Blow::Guard giant = Blow::Hit;
    } cases[] = {
        {"D1", "C1M", Blow::Critical, {true, false, false}, {miss, hit, hit}},
        {"D2", "C1M", Blow::Critical, {false, true, false}, {hit, miss, hit}},
        {"D3", "B", Blow::Normal, {false, false, true}, {hit, hit, block}},
        {"D4", "C2", PartyBlow::AllOut, {true, true, true}, {}},
        {"D4", "C2BM2M3", PartyBlow::AllOut, {true, true, true}, {block, miss, miss}},
        {"D4", "C2B3", PartyBlow::AllOut, {true, true, true}, {hit, hit, block}},
        {"D4", "C2M2B3", PartyBlow::AllOut, {true, true, true}, {hit, miss, block}},
        {"D4", "M", Blow::Normal, {true, true, true}, {miss, miss, miss}},
        {"D4", "C2M3B2", Blow::Normal, {true, true, true}, {}},
        {"D1", "N", Blow::Normal, {true, false, false}, {}},
        {"P", "DB", Blow::Double, {}, {}, block},
        {"P", "C2M", PartyBlow::AllOut, {}, {}, miss},
        {"P", "N", Blow::Normal, {}, {}, hit},
    };
    for (auto& [att, type, kind, struck, guards, giant] : cases) {
        SCOPED_TRACE(std::string(att) + " " + type);
        auto blows = read(R"([{"att":")" + std::string(att) + R"(","type":")" + type + R"("}])",
                          PartySteps::OfWhoWasHit);
        ASSERT_EQ(blows.size(), 1u);
        EXPECT_EQ(blows[0].kind, kind);
        EXPECT_EQ(blows[0].isByGiant(), att[0] == 'D');
        EXPECT_EQ(blows[0].giant.guard, giant);
        for (size_t i = 0; i < 3; ++i) {
            EXPECT_EQ(blows[0].party[i].isStruck, struck[i]) << i;
            EXPECT_EQ(blows[0].party[i].guard, guards[i]) << i;
        }
    }
}

// Both forms tell the same fight.
TEST(PartyBlow, LeavesEverybodyWithWhatTheServerTells) {
    struct {
        PartySteps form;
        const char* steps;
    } cases[] = {
        {PartySteps::OfWhoWasHit, R"([{"att":"P","attDragon":2,"type":"D","damage":101,"hp":899},
            {"att":"D2","type":"C1","damage":60,"hp":340},
            {"att":"D4","type":"C2B3","damage":500,"hp":0,"damage2":40,"hp2":300,"damage3":300,"hp3":0}])"},
        {PartySteps::OfEverybody,
         R"([{"att":"P","attDragon":2,"type":"D","hp":500,"hp2":400,"hp3":300,"hp4":899},
            {"att":"D2","type":"C1","hp":500,"hp2":340,"hp3":300,"hp4":899},
            {"att":"D4","type":"C2B3","hp":0,"hp2":300,"hp3":0,"hp4":899}])"},
    };
    for (auto& [form, steps] : cases) {
        auto blows = read(steps, form);
        ASSERT_EQ(blows.size(), 3u);
        EXPECT_EQ(blows[0].by, 2);
        EXPECT_EQ(blows[0].giant.damage, 101);
        EXPECT_EQ(blows[0].party[0].hp, 500);
        EXPECT_EQ(blows[1].party[1].hp, 340);
        EXPECT_EQ(blows[1].party[1].damage, 60);
        EXPECT_EQ(blows[1].party[0].damage, 0);
        EXPECT_EQ(blows[2].giant.hp, 899);
        EXPECT_EQ(blows[2].party[0].hp, 0);
        EXPECT_EQ(blows[2].party[2].damage, 300);
        EXPECT_FALSE(blows[2].isLost());
        EXPECT_FALSE(blows[2].isWon());
    }
}

}  // namespace
