#include "server/fights.h"
#include "server/world.h"
#include "tests/Server/sample_server.h"

namespace {

using namespace server;

using SkyWorld = SampleServer;

// Three grown dragons beat what lives in the fields more often than not, and its lords now and then.
TEST_F(SkyWorld, FieldsCanBeExplored) {
    constexpr int fights = 60;
    for (const Json& row : world::rows("monsters")) {
        std::string field = row["MONSTER_FIELD"].string(), no = row["MONSTER_NO"].string();
        if (field.size() < 2 || field[0] != 'S' || field[1] < '1' || field[1] > '4') continue;
        Json told = ask("sky/friend_list_sky_party.php", {{"monsterNo", no}});
        int victories = 0;
        for (unsigned i = 0; i < fights; ++i) {
            seed(i);
            Side party{{832, 236, 152, 5, 0, "E"}, {794, 211, 114, 5, 0, "F"}, {354, 266, 240, 5, 0, "W"}};
            auto value = [&](const char* name) { return static_cast<int>(told[name].integer()); };
            Fighter monster{value("zurezizhp"), value("zurezizatt"), value("zurezizdef")};
            partyFight(party, monster, Steps::OfEverybody);
            victories += !monster.stands();
        }
        EXPECT_GT(victories, field.ends_with("B") ? fights / 3 : fights / 2) << no;
    }
}

// A player's three dragons and those of others beat the beast in most fights. After some victories it is
// sealed.
TEST_F(SkyWorld, TheBeastIsBeatenTogether) {
    constexpr auto picks =
        R"({"SPIRIT":[[0,2,10,0,2,0,7,45,1],[1,6,10,0,2,1,7,45,1],[2,10,10,0,2,2,7,45,1]],"DRAGON":[)"
        R"([25,40,772,60,185,51,107,15,5,0,2,"E",1,"N","N"],[3,36,704,90,169,42,99,15,5,0,2,"F",2,"N","N"],)"
        R"([17,38,294,60,214,52,177,15,5,0,2,"W",3,"N","N"]]})";
    EXPECT_EQ(ask("slayer/slayer_check_quick.php")["EXIST"].integer(), 0);
    Json beast;
    for (const Json& row : world::rows("monsters"))
        if (row["MONSTER_FIELD"].string() == "SL") beast = row;
    int victories = 0, sealed = 0;
    for (unsigned i = 0; i < 40; ++i) {
        seed(i);
        EXPECT_EQ(ask("slayer/slayer_quick.php", {{"arrStr", picks}})["DRAGON"].elements().size(), 3u);
        for (int polls = 0; polls < 4; ++polls) ask("slayer/slayer_check_quick.php");
        EXPECT_EQ(ask("slayer/slayer_check_quick.php")["SPIRIT"].elements().size(), 10u);
        Json steps = ask("slayer/slayer_fight_v2.php", {{"hp", beast["MONSTER_HP"].string()},
                                                        {"att", beast["MONSTER_ATT"].string()},
                                                        {"def", beast["MONSTER_DEF"].string()}})["process"];
        ASSERT_FALSE(steps.elements().empty());
        bool isWon = steps.elements().back()["mHp"].integer() == 0;
        victories += isWon;
        sealed +=
            ask("slayer/slayer_after_fight.php", {{"isWin", isWon ? "1" : "0"}})["gauge_pull"].string() ==
            "Y";
    }
    EXPECT_GT(victories, 24);
    EXPECT_GE(sealed, victories / 4);
    EXPECT_EQ(ask("slayer/slayer_get_userslayer.php")["is_seal"].string(), "Y");
}

}  // namespace
