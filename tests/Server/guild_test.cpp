#include "server/clock.h"
#include "server/guilds.h"
#include "server/people.h"
#include "tests/Server/sample_server.h"

#include <gmock/gmock.h>

namespace {

using namespace server;

// Ann and Ben play here; Ann leads a guild. Everybody else is of the sample world.
class GuildOfPlayers : public SampleServer {
protected:
    static constexpr auto ann = "1001", ben = "1002";

    GuildOfPlayers() {
        setTime(1'600'000'000);
        store::save("player", ann, Json{{"nick", "Ann"}});
        store::save("player", ben, Json{{"nick", "Ben"}});
        ask(ann, "create_guild", {{"guild_name", "Cosy"}, {"introduce", "Tea"}, {"cash", "30"}});
        no = std::to_string(guildOf(ann)["no"].integer());
    }
    Json ask(const char* user, const std::string& path, Request::Pairs fields = {}) {
        fields.emplace_back("guild_no", no);
        return SampleServer::ask("guild/" + path + ".php", std::move(fields), user);
    }
    std::string no;
};

TEST_F(GuildOfPlayers, WhoAsksAgainHearsThatItHasHappened) {
    auto change = [&](const char* user, const char* status, const char* about = "") {
        return Request::Pairs{{"status", status}, {"caseNo", about}, {"member_no", ben}};
    };
    const struct {
        const char *user, *path;
        Request::Pairs fields;
        int answer;
    } questions[] = {{ben, "join_guild", {{"status", "1"}}, 4},
                     {ben, "updateMemberState", change(ben, "2", "2"), 1},
                     {ann, "invite_member", {{"friend_no", ben}}, 2},
                     {ben, "updateMemberState", change(ben, "1"), 0},
                     {ben, "load_board", {{"status", "2"}, {"title", "Hi"}, {"msg", "Tea?"}}, 0},
                     {ben, "join_guild", {{"status", "3"}}, 1}};
    for (auto& [user, path, fields, answer] : questions)
        for (int i = 0; i < 2; ++i)
            EXPECT_EQ(ask(user, path, fields)["rs"].integer(-9), answer) << path << ", " << i;
    EXPECT_EQ(ask(ann, "load_board", {{"status", "1"}})["count"].integer(), 1);
}

TEST_F(GuildOfPlayers, OnlyTheSampleWorldsPeopleWriteByThemselves) {
    Json guild = guildOf(ann);
    guild["members"][ben] = Ordinary;
    saveGuild(guild);
    EXPECT_EQ(ask(ann, "load_board", {{"status", "1"}})["count"].integer(-1), 0);
    guild["members"][std::to_string(people()[5].no)] = Ordinary;
    saveGuild(guild);
    EXPECT_EQ(ask(ann, "load_board", {{"status", "1"}})["count"].integer(-1), 1);
}

}  // namespace
