#include "server/fights.h"
#include "server/world.h"
#include "tests/Server/sample_server.h"

namespace {

using namespace server;

class TowerWorld : public SampleServer {
protected:
    static int64_t beat(int floor, int monster = 0) {
        Request::Pairs fields{{"f_no", std::to_string(floor)}};
        if (monster) fields.emplace_back("monsterNo", std::to_string(monster));
        return ask("tower/floor_defeat.php", fields)["clear"].integer();
    }
    static int64_t open() { return ask("tower/checkMonsterStat.php")["cLevel"].integer(); }
};

// The signs in the lobby say where each key is.
TEST_F(TowerWorld, OpensOneFloorAfterTheOther) {
    EXPECT_EQ(open(), 0);
    struct {
        int floor, monster;
        int64_t clears, open;
    } const steps[] = {{2, 136, 0, 0}, {1, 135, 0, 0}, {1, 0, 1, 1},   {2, 137, 0, 1}, {2, 136, 1, 2},
                       {3, 155, 0, 2}, {3, 138, 0, 2}, {3, 155, 1, 3}, {4, 159, 0, 3}, {4, 140, 0, 3},
                       {4, 159, 1, 4}, {5, 141, 1, 5}, {1, 0, 1, 5}};
    for (auto [floor, monster, clears, isOpen] : steps) {
        EXPECT_EQ(beat(floor, monster), clears) << floor << " " << monster;
        EXPECT_EQ(open(), isOpen) << floor << " " << monster;
    }
    EXPECT_EQ(ask("tower/checkMonsterStat.php")["mNos"].elements().size(), 2u);
    EXPECT_EQ(ask("tower/resetTower.php")["cLevel"].integer(), 0);
}

// By three grown dragons, without a break; a knight is twice as strong while his priest stands.
TEST_F(TowerWorld, EachFloorCanBeWon) {
    constexpr int fights = 60;
    for (auto [no, times] : {std::pair{135, 1}, {146, 2}, {155, 1}, {140, 1}, {141, 1}}) {
        int victories = 0;
        for (const Json& row : world::rows("monsters")) {
            auto value = [&](const char* name) { return std::atoi(row[name].string().c_str()); };
            if (value("MONSTER_NO") != no) continue;
            for (unsigned i = 0; i < fights; ++i) {
                seed(i);
                Side party{
                    {832, 236, 152, 5, 0, "E"}, {794, 211, 114, 5, 0, "F"}, {354, 266, 240, 5, 0, "W"}};
                Fighter guard{times * value("MONSTER_HP"), times * value("MONSTER_ATT"),
                              times * value("MONSTER_DEF")};
                partyFight(party, guard, Steps::OfEverybody);
                victories += !guard.stands();
            }
        }
        EXPECT_GT(victories, fights / 3) << no;
    }
}

TEST_F(TowerWorld, RubiesWaitForAGuild) {
    auto rubies = [] { return ask("guild/guild_status.php")["money"].integer(); };
    ask("tower/updateReward.php", {{"type", "3"}, {"amount", "15"}});
    EXPECT_EQ(rubies(), 0);
    ask("guild/create_guild.php", {{"guild_name", "Cosy"}, {"introduce", "Tea"}, {"cash", "30"}});
    EXPECT_EQ(rubies(), 15);
    ask("tower/updateReward.php", {{"type", "3"}, {"amount", "5"}});
    EXPECT_EQ(rubies(), 20);
}

TEST_F(TowerWorld, BeginsAnewByItself) {
    open();
    beat(1);
    Json tower = store::load("tower", "1");
    tower["resetTime"] = static_cast<int64_t>(now());
    store::save("tower", "1", tower);
    Json state = ask("tower/checkMonsterStat.php");
    EXPECT_EQ(state["flag"].integer(), 1);
    EXPECT_EQ(state["cLevel"].integer(), 0);
    EXPECT_GT(state["resetTime"].integer(), state["now"].integer());
    EXPECT_EQ(ask("tower/checkMonsterStat.php")["flag"].integer(), 0);
}

}  // namespace
