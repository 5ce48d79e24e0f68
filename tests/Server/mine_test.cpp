#include "server/receipts.h"
#include "server/server.h"
#include "tests/Server/sample_server.h"

#include <set>

namespace {

using namespace server;

constexpr double hour = 3600;

// Somebody plays, and is the master of a guild.
class MineServer : public SampleServer {
protected:
    MineServer() {
        setTime(start);
        ask("guild/guild_ranking.php");  // there are others
        store::save("player", "1", Json{{"state", "{}"}});
        store::save("guild", "50", Json{{"no", 50}, {"name", "Cosy"}, {"members", Json{{"1", 1}}}});
    }

    static Json floor(int no) { return ask("mine/getFloorData.php", {{"f_no", std::to_string(no)}}); }
    static int floorWith(const std::string& state) {
        for (const Json& row : ask("mine/mineLobby.php")["floorInfo"].elements())
            if (row["state"].string() == state) return static_cast<int>(row["f_no"].integer());
        return 0;
    }
    static Json fight(int no) {
        Request::Pairs fields{{"f_no", std::to_string(no)}};
        for (const char* place : {"1", "2", "3"})
            for (auto [name, value] : {std::pair{"hp", "772"}, {"att", "227"}, {"def", "122"}, {"type", "E"}})
                fields.emplace_back(std::string(name) + place, value);
        return ask("mine/join_mine_raid.php", std::move(fields));
    }

    static constexpr double start = 1'400'000'000;
};

TEST_F(MineServer, FloorsMoveOnByTheClock) {
    std::set<std::string> seen[13];
    for (int hours = 0; hours < 132; hours += 3) {
        setTime(start + hours * hour);
        const Json lobby = ask("mine/mineLobby.php");
        ASSERT_EQ(lobby["floorInfo"].elements().size(), 12u);
        for (const Json& row : lobby["floorInfo"].elements()) {
            std::string state = row["state"].string();
            seen[row["f_no"].integer()].insert(state);
            EXPECT_GE(number(row["info"]["c_mineral"]), 0);
            if (state == "R") EXPECT_GT(number(row["raid"]["hp"]), 0);
            if (state == "D") EXPECT_NE(row["name"].string(), "");
        }
    }
    for (int no = 1; no <= 12; ++no) EXPECT_EQ(seen[no].size(), 4u) << no;
}

TEST_F(MineServer, AFloorIsBuiltFreedAndWon) {
    int no = floorWith("C");
    std::string name = std::to_string(no);
    EXPECT_EQ(ask("mine/tender.php", {{"f_no", name}, {"tender", "3"}})["rs"].integer(1), 0);
    int missing = number(floor(no)["fInfo"]["c_contri"]);
    Json built =
        ask("mine/contribution.php", {{"f_no", name}, {"contribution", std::to_string(missing + 5)}});
    EXPECT_EQ(built["remain"].integer(1), 0);
    EXPECT_FALSE(built["raid"].isNull());
    Json prizes = ask("mine/mineLobby.php")["reward"];
    ASSERT_EQ(prizes.elements().size(), 1u);
    EXPECT_EQ(ask("mine/mineLobby.php")["reward"].text(), prizes.text()) << "the answer may have been lost";
    takeReceipts("1",
                 Json{{"RECEIPTS", Json::list({Json::list({receiptOf("mine", prizes.elements()[0])})})}});
    EXPECT_TRUE(ask("mine/mineLobby.php")["reward"].isNull());

    int fights = 0;
    for (; floor(no)["fInfo"]["state"].string() == "R" && fights < 20; ++fights) {
        int before = number(floor(no)["raid"]["hp"]);
        Json reply = fight(no);
        if (reply["rs"].integer() != 1) {
            EXPECT_EQ(floor(no)["stamina"].integer(1), 0);
            setTime(now() + hour / 2);
            continue;
        }
        if (floor(no)["fInfo"]["state"].string() == "R") EXPECT_LT(number(floor(no)["raid"]["hp"]), before);
    }
    EXPECT_GT(fights, 1);
    EXPECT_EQ(ask("mine/mineLobby.php")["reward"].elements().size(), 1u);

    Json bid = ask("mine/tender.php", {{"f_no", name}, {"tender", "99"}});
    EXPECT_EQ(bid["myInfo"]["rank"].integer(), 1);
    setTime(now() + 4 * hour);
    Json lobby = ask("mine/mineLobby.php");
    EXPECT_EQ(lobby["floorInfo"].elements()[static_cast<size_t>(no) - 1]["name"].string(), "Cosy");
    EXPECT_EQ(lobby["reward"].elements().size(), 2u);
}

TEST_F(MineServer, OnlyTheMasterSetsRallyPoints) {
    EXPECT_EQ(ask("mine/saveRallyPoint.php", {{"rally", "7|3"}})["rs"].integer(), 1);
    EXPECT_EQ(ask("mine/mineLobby.php")["guild"]["target"].elements().size(), 2u);
    store::save("guild", "50", Json{{"no", 50}, {"name", "Cosy"}, {"members", Json{{"1", 3}}}});
    EXPECT_EQ(ask("mine/saveRallyPoint.php", {{"rally", "7"}})["rs"].integer(1), 0);
}

}  // namespace
