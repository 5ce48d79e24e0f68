#include "server/raids.h"
#include "server/server.h"
#include "tests/Server/sample_server.h"

namespace {

using namespace server;

constexpr double hour = 3600;

class RaidServer : public SampleServer {
protected:
    RaidServer() {
        setTime(start);
        seed(1);
        for (const char* user : {"1001", "1002"})
            store::save("player", user, Json{{"nick", user}, {"state", "{}"}});
    }

    static Json about(const char* path, const char* user, const Json& raid) {
        return ask(path, {{"raid_no", std::to_string(raid["raidno"].integer())}}, user);
    }
    static Json fight(const char* path, const char* user, const char* name, const std::string& value,
                      const char* att = "400") {
        return ask(path, {{name, value}, {"hp", "2000"}, {"att", att}, {"def", "200"}}, user);
    }

    static constexpr double start = 1'400'000'000;
};

TEST_F(RaidServer, BossLosesWhatAllHaveDone) {
    const Json first = fight("raid/raid_start.php", "1001", "event", "445");
    std::string no = std::to_string(first["raidno"].integer());
    EXPECT_EQ(first["monster"]["monster_no"].integer(), 163);
    EXPECT_EQ(first["active"].integer(), 0);
    const int64_t full = first["monster"]["hp"].integer();
    const Json second = fight("raid/raid_challenge.php", "1002", "raid_no", no);
    EXPECT_EQ(second["monster"]["hp"].integer(), full - first["damage"].integer());
    EXPECT_EQ(second["raidlist"].elements().at(0)["monster_hp"].integer(),
              full - first["damage"].integer() - second["damage"].integer());
    setTime(start + hour);
    const Json detail = about("raid/raid_detail_v2.php", "1001", first);
    EXPECT_LT(detail["raidInfo"]["monster_hp"].integer(),
              full - first["damage"].integer() - second["damage"].integer());
    EXPECT_EQ(detail["raidInfo"]["time"].integer(), static_cast<int64_t>(hour));
    EXPECT_EQ(detail["raidMe"]["point"].integer(), first["point"].integer());
    EXPECT_EQ(detail["raidUser"].elements().size(), 5u);
    EXPECT_EQ(detail["raidInfo"]["cnt"].integer(), 7);
}

// Others have worn it down, and it is gentle with who is small.
TEST_F(RaidServer, BeginnersCanBeatWhatTheyFind) {
    for (int strength : {1, 4}) {
        auto value = [=](int of) { return std::to_string(of * strength); };
        int fights = 0, falls = 0;
        std::string path = "raid/raid_start.php", no;
        for (Json raid; fights < 10; path = "raid/raid_challenge.php") {
            raid = ask(path, {{"raid_no", no}, {"hp", value(180)}, {"att", value(30)}, {"def", value(18)}},
                       "1001");
            if (raid["result"].integer() != 1) break;
            ++fights;
            no = std::to_string(raid["raidno"].integer());
            const Json last = raid["process"].elements().back();
            falls += last["att"].string() == "S" && last["hp"].integer() == 0;
        }
        EXPECT_TRUE(fights > 2 && fights < 9) << fights;
        EXPECT_LT(falls, fights);
    }
}

TEST_F(RaidServer, RewardWaitsUntilTheRaidIsClosed) {
    const Json first = fight("raid/raid_start.php", "1001", "event", "0");
    std::string no = std::to_string(first["raidno"].integer());
    EXPECT_EQ(about("raid/raid_item.php", "1001", first)["result"].integer(), -2) << "it lives";
    fight("raid/raid_challenge.php", "1001", "raid_no", no, "99999");
    EXPECT_EQ(fight("raid/raid_challenge.php", "1001", "raid_no", no)["result"].integer(), 0);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(about("raid/raid_item.php", "1001", first)["itemCount"].integer(), 3);
        EXPECT_EQ(about("raid/raid_item_end.php", "1001", first)["isRaidStart"].integer(), 1);
    }
    EXPECT_EQ(about("raid/raid_item.php", "1002", first)["result"].integer(), -2) << "has done nothing";
    EXPECT_EQ(raidsOf("1001").elements().size(), 1u);
    EXPECT_EQ(raidsOf("1002").elements().size(), 0u);
    EXPECT_EQ(about("raid/raid_end.php", "1001", first)["raidlist"].elements().size(), 0u);
    EXPECT_EQ(about("raid/raid_item.php", "1001", first)["result"].integer(), -2);
}

TEST_F(RaidServer, ThreeAtMostAndAllInTime) {
    Json last;
    for (int i = 0; i < 3; ++i) last = fight("raid/raid_start.php", "1001", "event", "0");
    EXPECT_EQ(last["raidlist"].elements().size(), 3u);
    EXPECT_EQ(fight("raid/raid_start.php", "1001", "event", "0")["result"].integer(), 0);
    about("raid/raid_giveup.php", "1001", last);
    EXPECT_EQ(fight("raid/raid_start.php", "1001", "event", "0")["result"].integer(), 1);
    setTime(start + 2 * hour);
    EXPECT_EQ(fight("raid/raid_challenge.php", "1002", "raid_no", "1")["result"].integer(), 0);
    EXPECT_EQ(raidsOf("1002").elements().size(), 0u);
    EXPECT_EQ(raidsOf("1001").elements().size(), 3u) << "to be closed by who took part";
    EXPECT_EQ(fight("raid/raid_start.php", "1001", "event", "0")["result"].integer(), 1)
        << "no window closed";
    setTime(start + 2 * 24 * hour);
    EXPECT_EQ(raidsOf("1001").elements().size(), 4u) << "nor since then";
    setTime(start + 4 * 24 * hour);
    EXPECT_EQ(raidsOf("1001").elements().size(), 0u);
}

}  // namespace
