#include "server/fights.h"
#include "server/luck.h"
#include "server/route.h"
#include "server/store.h"
#include "server/world.h"

#include <algorithm>

// The fields of the castle in the sky, where three dragons fight one monster, and its maze without an end.
//
// "maze" in the store, by user number: "wave" and "points" of the player's best run.
namespace server {

// --- fields -----------------------------------------------------------------------------------------------

// Half of the victories leave it to the player to look around.
static Reply joinField(const Request& request) {
    auto value = [&](const char* name) { return std::clamp(number(request[name]), 1, 99999); };
    Side party{readFighter(request, "1"), readFighter(request, "2"), readFighter(request, "3")};
    Fighter monster{value("zureZizHp"), value("zureZizAtt"), value("zureZizDef")};
    Json reply{{"rs", 1}};
    reply["process"] = partyFight(party, monster, Steps::OfEverybody);
    if (!monster.stands() && roll(2) == 0) addPrize(reply, drawPrize("sky", value("fieldNo")));
    return reply;
}

// --- the maze ---------------------------------------------------------------------------------------------

// One to three monsters of the fields, a little stronger in each wave.
static Reply tellWave(const Request& request) {
    constexpr int first = 25, most = 3;
    int wave = std::clamp(number(request["roundNo"]), 1, 999);
    std::vector<Json> kinds;
    for (const Json& row : world::rows("monsters"))
        if (std::string field = row["MONSTER_FIELD"].string();
            field == "S1" || field == "S2" || field == "S3")
            kinds.push_back(row);
    int count = 1 + roll(std::min(most, 1 + wave / 2)), percent = (first + 2 * wave) * 2 / (1 + count);
    Json monsters = Json::list();
    for (int i = 0; i < count; ++i) {
        const Json& kind = anyOf(kinds);
        auto value = [&](const char* name) { return number(kind[name]) * percent / 100; };
        monsters.elements().push_back(Json{{"no", number(kind["MONSTER_NO"])},
                                           {"hp", value("MONSTER_HP")},
                                           {"att", value("MONSTER_ATT")},
                                           {"def", value("MONSTER_DEF")},
                                           {"lv", std::min(99, 30 + wave)}});
    }
    return Json{{"monster", monsters}};
}

namespace {

struct Run {
    std::string name;
    int64_t points, wave;
    int rank, rankPoints;
};

}  // namespace

static Json rowOf(const Run& run) {
    return Json{{"nick", run.name},
                {"pnt", run.points},
                {"rnd", run.wave},
                {"rank", run.rank},
                {"pnt2", run.rankPoints}};
}

// The player among the others, whose runs are as good as they are.
static Reply tellRanking(const Request& request) {
    constexpr size_t rows = 10;
    std::vector<Run> runs;
    for (const Person& person : people()) {
        int64_t wave = std::max(3, 20 - person.rank * 2 / 3);
        runs.push_back({person.name, wave * wave * 95 + person.no % 97, wave, person.rank, person.point});
    }
    Json reply;
    Json best = store::load("maze", request["user_no"]);
    if (!best.isNull()) {
        auto self = byNumber(number(request["user_no"]));
        Run own{self ? self->name : "", best["points"].integer(), best["wave"].integer(),
                self ? self->rank : 0, self ? self->point : 0};
        runs.push_back(own);
        reply = rowOf(own);
    }
    std::ranges::stable_sort(runs, std::greater(), &Run::points);
    Json list = Json::list();
    for (size_t i = 0; i < std::min(rows, runs.size()); ++i) list.elements().push_back(rowOf(runs[i]));
    reply["userList"] = list;
    return reply;
}

static Reply saveResult(const Request& request) {
    auto value = [&](const char* name) { return int64_t{std::max(0, number(request[name]))}; };
    Json best = store::load("maze", request["user_no"]);
    if (value("point") > best["points"].integer())
        store::save("maze", request["user_no"], {{"points", value("point")}, {"wave", value("round_no")}});
    return Json{{"result", 1}};
}

static const Route routes[] = {{"sky/join_sky.php", joinField},
                               {"sky/sky_monster_data.php", tellWave},
                               {"sky/get_sky_dungeon_rank.php", tellRanking},
                               {"sky/saveMazeResult.php", saveResult}};

}  // namespace server
