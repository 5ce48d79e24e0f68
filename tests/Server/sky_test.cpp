#include "server/fights.h"
#include "server/route.h"
#include "server/store.h"
#include "server/world.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

namespace {

using namespace server;

class SkyWorld : public testing::Test {
protected:
    SkyWorld() { store::open(folder.path); }

    static Json ask(const char* path, Request::Pairs fields) {
        fields.emplace_back("user_no", "1");
        return Json::parse((*findRoute(path))({.fields = std::move(fields)}).body);
    }

    TestFolder folder;
};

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

}  // namespace
