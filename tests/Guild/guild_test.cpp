#include "Classes/Common/Screens.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/UserStatus.h"
#include "desktop/player.h"
#include "engine/base/text.h"
#include "tests/support/game.h"

namespace {

TEST(GuildLevels, BringRoomForMembers) {
    struct {
        int level, members;
    } const cases[] = {{0, 6}, {4, 6}, {5, 12}, {9, 12}, {24, 30}, {29, 36}, {30, 40}, {99, 40}};
    for (auto [level, members] : cases) EXPECT_EQ(Guild::getMemberLimit(level), members) << level;
}

class Guilds : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
        ASSERT_TRUE(player::setDiamonds(100));
    }
    void enterLobby(const std::string& status) {
        server::reply("guild/guild_status.php", status);
        Screens::open("GuildMainScene");
        see("My guild");
    }
    void found() {
        tap("guild/bt_txt_guildmake");
        tap("OK");
    }
    static constexpr auto member =
        R"({"rs":1,"status":1,"guild_no":7,"guild_name":"Ember","guild_member":%d,)"
        R"("guild_level":5,"guild_point":10500,"rank":2,"myGrade":%d,"money":70})";
};

TEST_F(Guilds, CostDiamondsOnlyWhenFounded) {
    enterLobby(R"({"rs":0})");
    tap("Start a guild");
    tap("guild/bt_txt_guildmake");
    see("Type a guild's name");
    tap("OK");
    tap("Type a guild's name");
    type("A&B%\n");
    tap("Say a few words about your guild");
    type("Tea & dragons\n");
    struct {
        const char *reply, *told;
    } const refusals[] = {{R"({"rs":2})", "costs 30 diamonds"},
                          {R"({"rs":5})", "has this name already"},
                          {R"({"rs":6,"time":3725})", "in 1 h 2 min 5 s"}};
    for (auto [reply, told] : refusals) {
        server::reply("guild/create_guild.php", reply);
        found();
        see(told);
        tap("OK");
        EXPECT_EQ(UserStatus::getCash(), 100) << reply;
    }
    server::reply("guild/create_guild.php", R"({"rs":1})");
    found();
    see("Your guild is born");
    EXPECT_EQ(UserStatus::getCash(), 70);
    server::Request asked = server::requests("guild/create_guild.php").back();
    EXPECT_EQ(asked["guild_name"], "A&B%");
    EXPECT_EQ(asked["introduce"], "Tea & dragons");
    EXPECT_EQ(asked["cash"], "100");
}

TEST_F(Guilds, WhoHasPaidForOneIsNotAskedToPayAgain) {
    enterLobby(R"({"rs":0})");
    tap("Start a guild");
    tap("Type a guild's name");
    type("Cosy\n");
    tap("Say a few words about your guild");
    type("Tea\n");
    server::reply("guild/create_guild.php", {.cut = true});
    found();
    see("Paid");
    tap("OK");
    gone("guild/bt_txt_guildmake");
    EXPECT_EQ(UserStatus::getCash(), 70);
}

TEST_F(Guilds, InvitationIsAccepted) {
    std::string invited = R"({"rs":3,"status":3,"guild_no":7,"guild_name":"Ember","guild_member":4})";
    enterLobby(invited);
    struct {
        const char *reply, *told;
    } const replies[] = {{R"({"rs":3,"time":59})", "0 h 0 min 59 s"},
                         {R"({"rs":2})", "The guild is full"},
                         {"{}", "Too late"},
                         {R"({"rs":0})", "You are one of us now"}};
    for (auto [reply, told] : replies) {
        server::reply("guild/updateMemberState.php", reply);
        tap("Agree");
        tap("OK");
        see(told);
        tap("OK");
        advance(1);
    }
    server::Request asked = server::requests("guild/updateMemberState.php").back();
    EXPECT_EQ(asked["status"], "1");
    EXPECT_EQ(asked["guild_no"], "7");
    EXPECT_EQ(asked["member_no"], asked["user_no"]);
}

TEST_F(Guilds, WhoCannotAskForAPlaceReadsSoAndSeesTheLobbyAnew) {
    enterLobby(R"({"rs":0})");
    Screens::openWindow("GuildInfoLayer");
    server::reply("guild/join_guild.php", R"({"rs":2})");
    server::reply("guild/guild_status.php", R"({"rs":3,"status":3,"guild_no":7,"guild_name":"Ember"})");
    tap("guild/bt_txt_request");
    tap("OK");
    see("changed in the meantime");
    tap("OK");
    see("Agree");
}

TEST_F(Guilds, UnreadableStatusLeadsBackToTheWorld) {
    server::reply("guild/guild_status.php", "<html>");
    Screens::open("GuildMainScene");
    see("OK");
    tap("OK");
    advance(3);
    see("Mina");
}

TEST_F(Guilds, OddStatusTakesNothingFromAMember) {
    ASSERT_TRUE(Guild::setBufData(Reply::parse(R"([{"bNo":1,"bLv":4}])")));
    enterLobby(R"({"odd":1})");
    EXPECT_EQ(Guild::loadBufLevel(1), 4);
}

TEST_F(Guilds, MasterLeavesOnlyWhenNobodyElseIsThere) {
    // The status counts one member, the list knows better.
    enterLobby(format(member, 1, 1));
    std::string self = R"({"user_no":)" + server::requests("guild/guild_status.php").back()["user_no"] +
                       R"(,"name":"Mina","m_level":1})";
    server::reply("guild/guild_member_data.php",
                  R"({"members":[)" + self + R"(,{"user_no":5,"name":"Pip","m_level":3,"g_point":98765}]})");
    tap("Guild hall");
    tap("guild/menu_05");
    see("98,765 G.P");
    tap("guild/guild_tab4_off");
    see("A master can't leave");
    tap("OK");

    server::reply("guild/updateMemberState.php", "OK");
    server::reply("guild/guild_member_data.php", R"({"members":[)" + self + "]}");
    tap("Pip");
    tap("guild/guild_bt_delete");
    tap("OK");
    gone("Pip");
    server::reply("guild/join_guild.php", "OK");
    server::reply("guild/guild_status.php", R"({"rs":0})");
    tap("guild/guild_tab4_off");
    see("Dissolve the guild?");
    tap("OK");
    see("Not in a guild yet");
    EXPECT_EQ(server::requests("guild/join_guild.php").back()["status"], "4");
    EXPECT_EQ(Guild::getInstance()->no, 0);
}

}  // namespace
