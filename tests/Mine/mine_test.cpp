#include "Classes/Common/Screens.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Mine/MineFloor.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Session/Exchange.h"
#include "server/server.h"
#include "tests/support/game.h"
#include "tests/support/sample_world.h"

#include <gmock/gmock.h>

namespace {

using namespace mine;
using testing::ElementsAre, testing::IsEmpty;

constexpr int spiritCoin = 401, medal = 402, amulet = 409;

class MineRules : public SampleWorld {};

TEST_F(MineRules, TheLobbyTellsOfFloorsGuildAndPrizes) {
    Lobby lobby;
    lobby.read(Reply::parse(R"({"guild":{"no":4,"mLv":1,"target":[7,3]},"floorInfo":[
        {"f_no":1,"state":"D","name":"Cosy","total":12,"info":{"t_mineral":"1000","c_mineral":"30","dominate":"4"}},
        {"f_no":2,"state":"R","info":{"t_mineral":"900","c_mineral":"900","dominate":"4"},
         "raid":{"r_no":"122","maxhp":"5000","hp":"1200"}}],
        "reward":[{"no":401,"fn":3,"type":"C","cnt":10},{"no":179,"fn":3,"type":"R","cnt":5},
                  {"no":401,"fn":3,"type":"C","cnt":7}]})"));
    ASSERT_EQ(lobby.floors.size(), 2u);
    EXPECT_EQ(lobby.floors[0].todaysOre(), 30) << "no more than there is";
    EXPECT_EQ(lobby.floors[1].boss.hp, 1200);
    EXPECT_THAT(lobby.ownFloors(), ElementsAre(1));
    EXPECT_EQ(textOf(lobby.rallyPoints), "7|3");
    ASSERT_EQ(lobby.prizes.size(), 2u);
    EXPECT_EQ(lobby.prizes[0].count, 17);
    EXPECT_TRUE(give(lobby.prizes));
    EXPECT_EQ(Item::getItemInfo(spiritCoin), 22);

    for (size_t prizes : {1u, 0u}) {
        lobby.read(Reply::parse(R"({"reward":[{"no":401,"fn":3,"type":"C","cnt":8,"time":1400000000}]})"));
        EXPECT_EQ(lobby.prizes.size(), prizes) << "the server hasn't heard of it yet";
        EXPECT_TRUE(give(lobby.prizes));
    }
    EXPECT_EQ(Item::getItemInfo(spiritCoin), 30);

    lobby.read(Reply::parse(R"({"floorInfo":[]})"));
    EXPECT_TRUE(lobby.guild && lobby.guild->isMaster());
    EXPECT_THAT(lobby.prizes, IsEmpty());
}

TEST_F(MineRules, MixedMaterialIsWorthMore) {
    struct {
        std::array<int, 3> counts;
        int points;
    } cases[] = {{{3, 3, 3}, 30}, {{3, 3, 0}, 9}, {{1, 2, 3}, 14}, {{2, 0, 7}, 11}, {{0, 0, 0}, 0}};
    for (auto [counts, points] : cases) EXPECT_EQ(pointsFor(counts), points);
}

TEST_F(MineRules, OreHasItsWords) {
    struct {
        int left;
        const char* word;
    } cases[] = {{0, "mine_mineral_amount1"},
                 {25, "mine_mineral_amount2"},
                 {26, "mine_mineral_amount3"},
                 {75, "mine_mineral_amount3"},
                 {76, "mine_mineral_amount4"}};
    for (auto [left, word] : cases) EXPECT_STREQ(oreState(left, 100), word) << left;
}

TEST_F(MineRules, WhoGivesRisesInTheRanking) {
    GameManager::getInstance()->setUserNo(50);
    std::string rows;
    for (int no = 1; no <= 12; ++no)
        rows += R"({"no":)" + std::to_string(no) + R"(,"score":)" + std::to_string(no * 10) + "},";
    rows.pop_back();
    FloorDetail floor;
    auto read = [&](const std::string& state, const std::string& own) {
        return floor.read(Reply::parse(R"({"fInfo":{"state":")" + state + R"("},"myInfo":)" + own +
                                       R"(,"rankList":[)" + rows + "]}"));
    };
    ASSERT_TRUE(read("C", R"({"rank":30,"score":1})"));
    EXPECT_EQ(floor.best.size(), 10u);
    EXPECT_EQ(floor.best.front().no, 12);
    EXPECT_EQ(floor.own.rank, 30);
    floor.readOwnScore(Reply::parse(R"({"rank":2,"score":115})"));
    EXPECT_EQ(floor.best[1].no, 50);
    EXPECT_EQ(floor.own.rank, 2);
    EXPECT_EQ(floor.best.size(), 10u);

    // Guilds: which places they can reach, and how many medals it takes.
    struct {
        const char* own;
        int rank, medals;
    } cases[] = {{R"({"no":12,"score":120})", 0, 0},
                 {R"({"no":11,"score":110})", 1, 10},
                 {R"({"no":8,"score":80})", 3, 20},
                 {R"({"no":77,"rank":0,"score":0})", 3, 100}};
    for (auto [own, rank, medals] : cases) {
        ASSERT_TRUE(read("N", own));
        auto target = targetOf(floor);
        EXPECT_EQ(target ? target->rank : 0, rank) << own;
        EXPECT_EQ(target ? target->medals : 0, medals) << own;
    }
    EXPECT_FALSE(floor.read(Reply::parse("{}")));
}

// --- on the screen ----------------------------------------------------------------------------------------

class Mine : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        becomeExperienced();
        for (int item : {amulet, medal}) ASSERT_TRUE(player::have(item, 5));
    }
    void enter() {
        Screens::open("MineScene", {});
        settle();
    }
    static int count(int item) { return Item::getItemInfo(item); }
    void answerFloor(const char* state) {
        server::reply("mine/getFloorData.php",
                      std::string(R"({"fInfo":{"state":")") + state +
                          R"(","t_contri":"100","c_contri":"90"},"myInfo":{"no":4,"rank":2,"score":3}})");
    }
    static constexpr const char* exit = "mine/mineUI_exit_bt";
};

TEST_F(Mine, NothingIsGivenForNothing) {
    server::reply("mine/mineLobby.php",
                  R"({"floorInfo":[{"f_no":1,"state":"N","info":{"t_mineral":"9","c_mineral":"9"}}]})");
    struct {
        const char *state, *path;
        int item;
        const char* thanks;
    } kinds[] = {{"C", "mine/contribution.php", amulet, R"({"rs":0,"remain":89,"myInfo":{"no":4}})"},
                 {"N", "mine/tender.php", medal, R"({"rs":1,"myInfo":{"no":4,"rank":1,"score":4}})"}};
    for (auto [state, path, item, thanks] : kinds) {
        SCOPED_TRACE(path);
        int before = count(item);
        answerFloor(state);
        enter();
        tap("Floor 1");
        settle();
        auto give = [&, item = item] {
            tap("mine/mineUI_bt1");
            settle();
            tap(item == amulet ? Point{273, 210} : Point{463, 162});
            tap("mine/mineUI_popup_8");
            settle();
        };
        server::reply(path, {.cut = true});
        give();
        EXPECT_EQ(count(item), before - 1);
        see("We'll go on as soon as there is a connection");
        tap("OK");
        settle();

        server::reply(path, R"({"rs":0})");
        Exchange::settle();
        settle();
        EXPECT_EQ(count(item), before);
        give();
        EXPECT_EQ(count(item), before);
        tap("OK");
        settle();

        server::reply(path, thanks);
        give();
        EXPECT_EQ(count(item), before - 1);
        tap(exit);
        settle();
    }
}

TEST_F(Mine, ThereIsAlwaysAWayBack) {
    enter();
    for (const char* broken : {"{}", "no JSON"}) {
        server::reply("mine/getFloorData.php", broken);
        tap("Floor 12");
        settle();
        tap("OK");
        see("Floor 12");
        settle();
    }
    server::reply("mine/mineLobby.php", {.cut = true});
    enter();
    see("mine/mineUI_Titletext_1");
    tap("OK");
    gone("mine/mineUI_Titletext_1");
}

TEST_F(Mine, RaidsLeadBackToTheirFloor) {
    server::reply("mine/mineLobby.php",
                  R"({"floorInfo":[{"f_no":1,"state":"R","info":{"t_mineral":"9","c_mineral":"9"}}]})");
    server::reply("mine/getFloorData.php", R"({"fInfo":{"state":"R"},"stamina":3,"time":90,"raid":
        {"r_no":"121","hp":"900","maxhp":"5000","att":"300","def":"90"},"myInfo":{"rank":2,"score":345}})");
    struct {
        const char *reply, *says;
        int stunned;
    } cases[] = {
        {R"({"rs":0,"process":[{"att":"P"}]})", "OK", 0},
        {R"({"rs":1,"process":[{"att":"P","attDragon":1,"type":"N","hp":9,"hp2":0,"hp3":8,"hp4":0}]})", "",
         1},
        {R"({"rs":1,"process":[{"att":"D4","type":"C2","hp":0,"hp2":0,"hp3":0,"hp4":800}]})", "", 3},
    };
    enter();
    tap("Floor 1");
    settle();
    for (auto& [reply, says, stunned] : cases) {
        SCOPED_TRACE(reply);
        Dragon::updateStunAllOff();
        server::reply("mine/join_mine_raid.php", reply);
        tap("mine/mineUI_bt2");
        settle();
        for (int taps = 0; taps < 4 && !isSeen("Mossback"); ++taps) tap(Point{400, 60}), settle();
        tap("Emberfluff");
        tap("Rillwyrm");
        tap("language/bt_tag_start");
        settle();
        tap("language/bt_fight");
        settle(20);
        if (*says) tap(says);
        for (int taps = 0; taps < 6 && !isSeen("mine/mineUI_bt2"); ++taps) tap(Point{400, 60}), settle();
        see("900/5000");
        int hurt = 0;
        for (auto& dragon : Dragon::getMyDragons()) hurt += dragon->getStun() != 0;
        EXPECT_EQ(hurt, stunned);
    }
}

}  // namespace
