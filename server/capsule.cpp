#include "server/clock.h"
#include "server/fights.h"
#include "server/luck.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <deque>

// The capsule war: a room that fills to twenty, of whom the first ten fight the others.
//
// A player's "capsule" in the store: "room", the number of the last one; "wins", "losses" and "points";
// "week", the same of the week "no"; and as long as the end wasn't heard of, "war": "since", when the player
// came; "place", as which of twenty; "players", all of them; "steps", once they have fought.
namespace server {

static constexpr int teamSize = 10, full = 2 * teamSize;

static Json recordOf(const std::string& user) { return store::load("capsule", user); }
static void save(const std::string& user, const Json& record) { store::save("capsule", user, record); }

// --- who comes --------------------------------------------------------------------------------------------

static Json entryOf(const Person& person, const Person::Dragon& dragon) {
    return Json{{"user_no", person.no},
                {"nick", person.name},
                {"dragon_data", Json{{"dragonNo", dragon.no},
                                     {"dragonHp", dragon.own.hp + dragon.worn.hp},
                                     {"dragonHpAdd", dragon.worn.hp},
                                     {"dragonRank", person.rank},
                                     {"dragonPoint", person.point},
                                     {"dragonCapsule", std::max(1, dragon.capsule)},
                                     {"dragonAtt", dragon.own.att},
                                     {"dragonAttAdd", dragon.worn.att},
                                     {"dragonDef", dragon.own.def},
                                     {"dragonDefAdd", dragon.worn.def},
                                     {"dragonCriticalPlus", dragon.worn.critical},
                                     {"dragonFeePlus", dragon.worn.dodge},
                                     {"dragonSkin", dragon.skin}}}};
}

static Json entryOf(const Request& request) {
    auto value = [&](const char* name) { return number(request[name]); };
    Json dragon{{"dragonNo", value("dragon_no")},
                {"dragonHp", value("hp") + value("hp_add")},
                {"dragonHpAdd", value("hp_add")},
                {"dragonRank", value("rank")},
                {"dragonPoint", value("point")},
                {"dragonCapsule", value("capsule")},
                {"dragonAtt", value("att")},
                {"dragonAttAdd", value("att_add")},
                {"dragonDef", value("def")},
                {"dragonDefAdd", value("def_add")},
                {"dragonCriticalPlus", value("criticalPlus")},
                {"dragonFeePlus", value("feePlus")},
                {"dragonSkin", value("skin")}};
    for (const char* name : {"buf1", "buf2", "buf3", "buf4", "buf5", "drinkBuf", "changeAtt", "changeDef",
                             "changeHp", "changeCritical", "changeDodge"})
        dragon[name] = value(name);
    return Json{{"user_no", value("user_no")}, {"nick", request["name"]}, {"dragon_data", dragon}};
}

static std::vector<Json> drawOthers(const Request& request) {
    std::vector<Json> others;
    for (const auto& [person, dragon] : rivalsFor(request))
        if (others.size() + 1 < full) others.push_back(entryOf(person, person.dragons[dragon]));
    for (size_t i = others.size(); i > 1; --i)
        std::swap(others[i - 1], others[static_cast<size_t>(roll(static_cast<int>(i)))]);
    return others;
}

// --- the fight --------------------------------------------------------------------------------------------

static Fighter fighterOf(const Json& entry) {
    const Json& its = entry["dragon_data"];
    auto value = [&](const char* name) { return static_cast<int>(its[name].integer()); };
    return {value("dragonHp"), value("dragonAtt") + value("dragonAttAdd"),
            value("dragonDef") + value("dragonDefAdd"), value("dragonCriticalPlus"), value("dragonFeePlus")};
}

// All begin at the same time; then whoever has won waits for the next one who has.
static Json fight(const std::vector<Json>& players) {
    std::vector<Fighter> fighters;
    for (const Json& player : players) fighters.push_back(fighterOf(player));
    Json steps = Json::list();
    std::deque<int> reds, blues;
    auto meet = [&](int red, int blue) {
        Fighter &first = fighters.at(static_cast<size_t>(red)),
                &second = fighters.at(static_cast<size_t>(blue + teamSize));
        for (const Json& blow : duel(first, second).elements())
            if (blow["damage"].integer() > 0)
                steps.elements().push_back(
                    Json{{"side", blow["att"].string() == "S" ? "L" : "R"},
                         {"matchNo", red},
                         {"leftNo", red},
                         {"rightNo", blue},
                         {"hp", blow["hp"]},
                         {"dmg", blow["damage"]},
                         {"sType", blow["type"].string().starts_with("C") ? "C" : "N"}});
        steps.elements().push_back(Json{{"side", "P"}});
        if (first.stands()) reds.push_back(red);
        else blues.push_back(blue);
    };
    for (int i = 0; i < teamSize; ++i) meet(i, i);
    while (!reds.empty() && !blues.empty()) {
        int red = reds.front(), blue = blues.front();
        reds.pop_front(), blues.pop_front();
        meet(red, blue);
    }
    steps.elements().push_back(Json{{"side", "E"}});
    return steps;
}

// --- the room ---------------------------------------------------------------------------------------------

static Reply tellRoom(const std::string& user, Json record) {
    constexpr double secondsEach = 1.5;
    Json& war = record["war"];
    auto later = static_cast<int64_t>((now() - war["since"].number()) / secondsEach);
    auto count = static_cast<size_t>(std::clamp<int64_t>(war["place"].integer() + 1 + later, 0, full));
    std::vector<Json> players = war["players"].elements();
    players.resize(std::min(count, players.size()));
    Json reply{{"status", "WAIT"}, {"r_no", record["room"]}, {"userData", Json::list(players)}};
    if (players.size() < full) return reply;
    if (war["steps"].isNull()) war["steps"] = fight(players), save(user, record);
    reply["status"] = "DONE";
    reply["rs"] = 1;
    reply["fightResult"] = war["steps"];
    return reply;
}

// Who asks a second time finds what was begun, with what helped at first.
static Reply waitInRoom(const Request& request) {
    const std::string& user = request["user_no"];
    Json record = recordOf(user);
    if (!record["war"].isNull()) return tellRoom(user, record);
    if (request["dragon_no"].empty()) return Json{{"status", "DONE"}, {"rs", -1}};
    std::vector<Json> players = drawOthers(request);
    int place = roll(full - 4);
    players.insert(players.begin() + std::min<std::ptrdiff_t>(place, std::ssize(players)), entryOf(request));
    record["room"] = record["room"].integer() + 1;
    record["war"] = Json{{"since", now()}, {"place", place}, {"players", Json::list(players)}};
    save(user, record);
    return tellRoom(user, record);
}

static Reply findRoom(const Request& request) {
    return Json{{"result", recordOf(request["user_no"])["war"].isNull() ? 0 : 1}};
}

static Json weekOf(const Json& record) {
    const Json& week = record["week"];
    return week["no"].integer() == thisWeek() ? week : Json{{"no", thisWeek()}};
}

static Reply endWar(const Request& request) {
    Json record = recordOf(request["user_no"]);
    if (!record["war"].isNull() && record["room"].integer() == number(request["r_no"])) {
        record.remove("war");
        Json week = weekOf(record);
        const char* result = request["win"] == "1" ? "wins" : "losses";
        for (Json* book : {&record, &week}) {
            (*book)[result] = (*book)[result].integer() + 1;
            (*book)["points"] = (*book)["points"].integer() + std::clamp(number(request["point"]), 0, 5000);
        }
        record["week"] = week;
        save(request["user_no"], record);
    }
    return Json{{"result", 1}};
}

// --- rankings ---------------------------------------------------------------------------------------------

// Adds a list, and where the player stands in it; the others' week is a tenth of what they ever did.
static void addRanking(Json& reply, int own, const Json& done, bool isWeek) {
    struct Ranker {
        int no;
        int64_t points;
        Json row;
    };
    std::vector<Ranker> all;
    auto add = [&](const Person& person, int64_t points, int64_t wins, int64_t losses) {
        all.push_back({person.no, points,
                       Json{{"Nick", person.name},
                            {"Point", std::to_string(person.point)},
                            {isWeek ? "Point_Month" : "capPoint", std::to_string(points)},
                            {"Rank", std::to_string(person.rank)},
                            {"win", wins},
                            {"lose", losses}}});
    };
    int part = isWeek ? 10 : 1;
    for (const Person& person : people())
        add(person, person.point / part / 20 * 5, person.solo.wins / part / 3, person.solo.losses / part / 3);
    Person self = byNumber(own).value_or(Person{});
    self.no = own;
    int64_t points = done["points"].integer(), wins = done["wins"].integer(),
            losses = done["losses"].integer();
    add(self, points, wins, losses);
    std::ranges::stable_sort(all, std::greater(), &Ranker::points);
    Json rows = Json::list();
    for (const Ranker& ranker : all) rows.elements().push_back(ranker.row);
    std::string ending = isWeek ? "Month" : "";
    reply["Ranker" + ending] = rows;
    reply["MyRank" + ending] = std::ranges::find(all, own, &Ranker::no) - all.begin();
    reply["MyPoint" + ending] = points;
    reply["MyWin" + ending] = wins;
    reply["MyLose" + ending] = losses;
}

static Reply tellRankings(const Request& request) {
    Json record = recordOf(request["user_no"]), reply;
    addRanking(reply, number(request["user_no"]), record, false);
    addRanking(reply, number(request["user_no"]), weekOf(record), true);
    return reply;
}

static const Route routes[] = {{"colosseum/multiple_fight_check.php", findRoom},
                               {"colosseum/multiple_fight_wait.php", waitInRoom},
                               {"colosseum/multiple_result_check.php", endWar},
                               {"colosseum/capsule_rank.php", tellRankings}};

}  // namespace server
