#include "server/server.h"
#include "server/world.h"
#include "tests/Server/sample_server.h"

#include <array>
#include <set>

namespace {

using namespace server;

// Plays both halves as the game does: it knows its dragons, the giant and what the steps say.
class PartyFight : public SampleServer {
protected:
    struct Dragon {
        int hp, more, att, def;
        const char* element;
    };
    using Party = std::array<Dragon, 3>;

    static Json join(const char* path, const Party& party, const Json& giant, int64_t giantsHp, int mode,
                     bool isSecond) {
        Request::Pairs fields{{"fight_mode", std::to_string(mode)},
                              {"fight_state", isSecond ? "1" : "0"},
                              {"zureZizHp", std::to_string(giantsHp)},
                              {"zureZizAtt", std::to_string(giant["zurezizatt"].integer())},
                              {"zureZizDef", std::to_string(giant["zurezizdef"].integer())}};
        for (size_t i = 0; i < party.size(); ++i) {
            std::string place = std::to_string(i + 1);
            fields.emplace_back("hp" + place, std::to_string(party[i].hp));
            fields.emplace_back("hp_add" + place, std::to_string(party[i].more));
            fields.emplace_back("att" + place, std::to_string(party[i].att));
            fields.emplace_back("def" + place, std::to_string(party[i].def));
            fields.emplace_back("type" + place, party[i].element);
        }
        return ask(path, std::move(fields));
    }

    static void replay(const Json& steps, Party& party, int64_t& giant) {
        for (const Json& step : steps.elements()) {
            std::string who = step["att"].string();
            if (who == "P") giant = step["hp"].integer();
            for (size_t i = 0; i < party.size(); ++i) {
                if (who == "D" + std::to_string(i + 1)) party[i].hp = static_cast<int>(step["hp"].integer());
                std::string member = "hp" + (i ? std::to_string(i + 1) : "");
                if (who == "D4") party[i].hp = static_cast<int>(step[member].integer());
                ASSERT_GE(party[i].hp, 0);
            }
        }
    }

    // Whether the party wins.
    static bool fight(const Json& giant, const char* path, Party party, int mode) {
        int64_t full = giant["zurezizhp"].integer(), hp = full;
        Json first = join(path, party, giant, hp, mode, false);
        for (size_t i = 0; i < party.size(); ++i)
            party[i].hp +=
                party[i].more + static_cast<int>(first["dragonHp" + std::to_string(i + 1)].integer());
        replay(first["process"], party, hp);
        auto isOver = [&] { return hp == 0 || party[0].hp + party[1].hp + party[2].hp == 0; };
        EXPECT_TRUE(isOver() || hp * 10 <= full * 3) << hp << " of " << full;
        if (!isOver()) replay(join(path, party, giant, hp, mode, true)["process"], party, hp);
        EXPECT_TRUE(isOver());
        return hp == 0;
    }
};

TEST_F(PartyFight, IsForExperiencedPlayers) {
    constexpr Party experienced{
        {{772, 60, 227, 122, "E"}, {556, 96, 238, 140, "D"}, {520, 60, 220, 110, "F"}}},
        beginners{{{250, 0, 70, 50, "E"}, {250, 0, 70, 50, "W"}, {250, 0, 70, 50, "F"}}};
    struct {
        const char *list, *path;
        const char* monster;
        int mode, least, most;  // wins out of 50
    } fights[] = {
        {"zureziz/friend_list_party.php", "zureziz/join_zureziz.php", nullptr, 1, 35, 50},
        {"zureziz/friend_list_party.php", "zureziz/join_zureziz.php", nullptr, 0, 10, 40},
        {"zureziz/friend_list_party.php", "zureziz/join_zureziz.php", nullptr, 2, 2, 25},
        {"darov/friend_list_darov_party.php", "darov/join_darov.php", "81", 1, 25, 50},
        {"darov/friend_list_ruzevi2_party.php", "darov/join_ruzevi2.php", nullptr, 1, 12, 45},
    };
    for (auto [list, path, monster, mode, least, most] : fights) {
        Request::Pairs fields;
        if (monster) fields.emplace_back("monsterNo", monster);
        Json giant = ask(list, fields);
        int won = 0, lucky = 0;
        for (unsigned number = 0; number < 50; ++number) {
            seed(number);
            won += fight(giant, path, experienced, mode);
            lucky += fight(giant, path, beginners, mode);
        }
        EXPECT_TRUE(won >= least && won <= most) << path << " " << mode << ": " << won;
        EXPECT_LT(lucky, 3);
    }
}

TEST_F(PartyFight, OffersPartners) {
    Json friends = ask("zureziz/friend_list_party.php");
    EXPECT_GE(friends["friends"].elements().size(), 8u);
    std::set<int64_t> offered;
    for (int i = 0; i < 10; ++i) {
        Json bots = ask("zureziz/friend_list_party_random.php");
        EXPECT_EQ(bots["randDragon"].elements().size(), 8u);
        for (const Json& bot : bots["randDragon"].elements()) offered.insert(bot["botNo"].integer());
    }
    EXPECT_GT(offered.size(), 10u) << "others each time";
    for (const Json& one : friends["friends"].elements()) EXPECT_FALSE(offered.count(one["f_no"].integer()));
}

TEST_F(PartyFight, HasPrizesThatExist) {
    std::set<std::string> items, dragons, cards;
    for (const Json& row : world::rows("items")) items.insert(row["ITEM_NO"].string());
    for (const Json& row : world::rows("dragons")) dragons.insert(row["D_NO"].string());
    for (const Json& row : world::rows("cards")) cards.insert(row["CARD_NO"].string());
    for (const Json& prize : world::rows("giant-prizes")) {
        std::string kind = prize["kind"].string(), number = prize["number"].string();
        EXPECT_TRUE((kind == "EGG"    ? dragons
                     : kind == "card" ? cards
                                      : items)
                        .count(number))
            << kind << number;
        if (prize["mode"].string() == "-1") EXPECT_EQ(kind, "ETC") << "who loses gets an item";
    }
}

}  // namespace
