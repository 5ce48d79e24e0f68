#include "server/clock.h"
#include "server/fights.h"
#include "server/luck.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <cmath>

// The arena. Who looks for an opponent meets one at once, or waits for a while.
//
// A player's "arena" in the store: "greeting"; "streak" and "tagStreak", wins in a row; "wins", "losses",
// "tagWins", "tagLosses"; "week", when it began, and "points", what it has brought; "fight", the reply that
// waits in the player's room, and "polls", how often the player has asked there.
namespace server {

static Json recordOf(const std::string& user) { return store::load("arena", user); }
static void save(const std::string& user, const Json& record) { store::save("arena", user, record); }

// --- matches ----------------------------------------------------------------------------------------------

// What the game reckons too.
static int pointsFor(bool won, int streak, bool isTag) {
    if (!won) return isTag ? 100 : 20;
    int first = isTag ? 500 : 100;
    if (streak == 0) return first;
    double grown = std::pow(std::min(streak, isTag ? 19 : 14) + 3, isTag ? 2.85 : 2.8);
    return std::max(0, static_cast<int>(std::ceil(grown)) - first);
}

static void startWeek(Json& record) {
    if (record["week"].integer() != thisWeek()) record["week"] = thisWeek(), record["points"] = 0;
}

struct Kind {
    bool isTag = false, isFriendly = false, isWar = false;

    const char* streak() const { return isTag ? "tagStreak" : "streak"; }
};

static void count(Json& record, bool won, Kind kind) {
    startWeek(record);
    int64_t streak = record[kind.streak()].integer();
    if (!kind.isFriendly)
        record["points"] = record["points"].integer() + pointsFor(won, static_cast<int>(streak), kind.isTag);
    record[kind.streak()] = won ? streak + 1 : 0;
    const char* result = kind.isTag ? won ? "tagWins" : "tagLosses" : won ? "wins" : "losses";
    record[result] = record[result].integer() + 1;
}

static Side sideOf(const Request& request, bool isTag) {
    Side side;
    for (const char* ending : {"", "2", "3"})
        if (isTag || side.empty()) side.push_back(readFighter(request, ending));
    return side;
}

// In the war of the realms a duel brings crystals and coins instead.
static void addSpoils(Json& match, bool won) {
    constexpr int best = 10;
    int64_t place = match["enemy"]["rank"].integer() + 1;
    match["enemy"]["war_rank"] = place;
    match["goldAmount"] = won ? 150 + 10 * roll(6) : 40 + 10 * roll(3);
    match["sourceAmount"] = won ? 5 + roll(3) : 0;
    match["sourceAmount2"] = won && place <= best ? 2 : 0;
}

// The match counts once the player has heard of it.
static Reply tellMatch(const std::string& user, Json record, Json match, Kind kind, bool isWaiting) {
    const std::vector<Json>& steps = match["process"].elements();
    bool won = !steps.empty() && steps.back()["att"].string() == (isWaiting ? "S" : "C");
    match["win_cnt"] = kind.isWar ? 0 : record[kind.streak()].integer();
    if (kind.isWar) addSpoils(match, won);
    else count(record, won, kind);
    record.remove("fight");
    save(user, record);
    return match;
}

// The player comes to who has waited, or waits: then the fight lies in the room until the player has asked
// for it twice.
static Reply begin(const std::string& user, Json record, Side mine, const Rival& rival, Kind kind,
                   bool isWaiting) {
    auto& [person, first] = rival;
    Side theirs;
    for (size_t i = 0; i < mine.size(); ++i)
        theirs.push_back(fighterOf(person.dragons[(first + i) % person.dragons.size()]));
    if (kind.isFriendly) {
        const Fighter& own = mine.front();
        record["friend"] =
            Json{{"code", person.code}, {"dragon", first},          {"hp", own.hp},      {"att", own.att},
                 {"def", own.def},      {"critical", own.critical}, {"dodge", own.dodge}};
    }
    Side &waiting = isWaiting ? mine : theirs, &coming = isWaiting ? theirs : mine;
    Json steps = kind.isTag ? tagMatch(waiting, coming) : duel(waiting.front(), coming.front());
    int64_t room = record["room"].integer() + 1;
    record["room"] = room;
    Json match{{"status", "DONE"},
               {"r_no", room},
               {"enemy", rowFor(person, kind.isTag ? Form::Team : Form::Rival, first)},
               {"npc", 0},
               {"cGreeting", roll(9)},
               {"process", steps}};
    if (!isWaiting) return tellMatch(user, record, match, kind, false);
    record["fight"] = match;
    record["isFriendly"] = kind.isFriendly;
    record["polls"] = 0;
    save(user, record);
    Json reply{{"status", "WAIT"}, {"r_no", room}, {"win_cnt", record[kind.streak()].integer()}};
    if (kind.isFriendly) reply["code"] = newCode().substr(0, 5);
    return reply;
}

static Handler lookForMatch(Kind kind) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        Side mine = sideOf(request, kind.isTag);
        int& hp = mine.front().hp;  // less what a bomb of the war has taken
        hp = std::max(hp - std::max(number(request["bombDamage"]), 0), 1);
        return begin(user, recordOf(user), mine, rivalsFor(request).at(0), kind, roll(2) == 0);
    };
}

static Handler waitForMatch(Kind kind) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        Json record = recordOf(user), match = record["fight"];
        if (match.isNull() || match["r_no"].integer() != number(request["r_no"]))
            return Json{{"status", "NO_MATCH"}};
        int64_t polls = record["polls"].integer() + 1;
        if (polls >= 2) {
            Kind its = kind;
            its.isFriendly = record["isFriendly"].integer() != 0;
            return tellMatch(user, record, match, its, true);
        }
        record["polls"] = polls;
        save(user, record);
        return Json{{"status", "WAIT"}};
    };
}

// --- rooms of friends -------------------------------------------------------------------------------------

// Somebody hears of the room and comes.
static Handler openRoom(bool isTag) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        return begin(user, recordOf(user), sideOf(request, isTag), rivalsFor(request).at(0), {isTag, true},
                     true);
    };
}

// Everybody waits in a room that has the code by which friends know them, or their name.
static Handler joinRoom(bool isTag) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        std::vector<Person> hosts = search(request["code"]);
        if (hosts.empty() || hosts[0].dragons.empty() || std::to_string(hosts[0].no) == user)
            return Json{{"status", "NOT_FOUND"}};
        return begin(user, recordOf(user), sideOf(request, isTag), {hosts[0], 0}, {isTag, true}, false);
    };
}

// Three of four like to.
static Reply fightAgain(const Request& request) {
    const std::string& user = request["user_no"];
    Json record = recordOf(user), last = record["friend"];
    auto other = byCode(last["code"].string());
    if (!other || roll(4) == 0) return Json{{"status", "CANCEL"}};
    auto value = [&](const char* name) { return static_cast<int>(last[name].integer()); };
    Fighter own{value("hp"), value("att"), value("def"), value("critical"), value("dodge")};
    return begin(user, record, {own}, {*other, static_cast<size_t>(value("dragon"))}, {false, true},
                 roll(2) == 0);
}

static Reply leaveRoom(const Request& request) {
    Json record = recordOf(request["user_no"]);
    record.remove("fight");
    save(request["user_no"], record);
    return Json{{"result", 1}};
}

// --- the tournament ---------------------------------------------------------------------------------------

// The player's "cup": "room"; "since", when the player came, and "position", as which of eight; "mine", the
// dragon; "others", codes and dragons of the rest in their order; "result", once it was asked for.
static constexpr int full = 8;

static int joined(const Json& cup) {
    constexpr double secondsEach = 2;
    auto later = static_cast<int>((now() - cup["since"].number()) / secondsEach);
    return std::clamp(static_cast<int>(cup["position"].integer()) + later, 0, full);
}

// Who stands in that slot, as the fight's reply has them.
static Json entrant(const Json& cup, int slot) {
    auto own = static_cast<int>(cup["position"].integer());
    if (slot == own) return cup["mine"];
    const Json& other = cup["others"].elements().at(static_cast<size_t>(slot - (slot > own ? 2 : 1)));
    auto person = byCode(other["code"].string());
    return person ? rowFor(*person, Form::Rival, static_cast<size_t>(other["dragon"].integer())) : Json();
}

static Json tellCup(const Json& cup) {
    Json players = Json::list();
    for (int slot = 1; slot <= joined(cup); ++slot) {
        Json row = entrant(cup, slot);
        players.elements().push_back(Json{{"d_no", row["dragon_no"]},
                                          {"level", row["level"]},
                                          {"name", row["name"]},
                                          {"capsule", row["capsule"]},
                                          {"rank", row["rank"]},
                                          {"point", row["point"]}});
    }
    return Json{{"status", "WAIT"}, {"r_no", cup["room"]}, {"joined", joined(cup)}, {"user_data", players}};
}

static Reply joinCup(const Request& request) {
    const std::string& user = request["user_no"];
    Json record = recordOf(user), cup = record["cup"];
    if (!cup.isNull()) return tellCup(cup);  // whose answer was lost
    Json mine{{"name", request["name"]}, {"win_cnt", 0}};
    for (const char* name : {"dragon_no", "level", "hp", "hp_add", "att", "att_add", "def", "def_add",
                             "criticalPlus", "feePlus", "point", "rank", "capsule", "skin", "changeHp",
                             "changeAtt", "changeDef", "changeCritical", "changeFee"})
        mine[name] = number(request[name]);
    mine["hp"] = mine["hp"].integer() + mine["hp_add"].integer();
    Json others = Json::list();
    std::vector<Rival> rivals = rivalsFor(request);
    for (size_t i = 0; i + 1 < full; ++i)
        others.elements().push_back(Json{{"code", rivals.at(i).person.code}, {"dragon", rivals[i].dragon}});
    int64_t room = record["room"].integer() + 1;
    record["room"] = room;
    cup =
        Json{{"room", room}, {"since", now()}, {"position", 2 + roll(3)}, {"mine", mine}, {"others", others}};
    record["cup"] = cup;
    save(user, record);
    return tellCup(cup);
}

static Reply waitForCup(const Request& request) {
    Json cup = recordOf(request["user_no"])["cup"];
    if (cup.isNull() || cup["room"].integer() != number(request["r_no"]))
        return Json{{"status", "ERROR"}, {"msg", sentence("This tournament is over.")}};
    return tellCup(cup);
}

static Fighter fighterOf(const Json& row) {
    auto value = [&](const char* name) { return static_cast<int>(row[name].integer()); };
    return {value("hp"), value("att") + value("att_add"), value("def") + value("def_add"),
            value("criticalPlus"), value("feePlus")};
}

static Json playCup(const Json& cup) {
    auto own = static_cast<int>(cup["position"].integer());
    Json winners = Json::list(), losers = Json::list(), steps = Json::list(), enemies = Json::list(),
         sides = Json::list();
    std::vector<int> left{1, 2, 3, 4, 5, 6, 7, 8};
    while (left.size() > 1) {
        std::vector<int> next;
        for (size_t i = 0; i + 1 < left.size(); i += 2) {
            int first = left[i], second = left[i + 1];
            Fighter waiting = fighterOf(entrant(cup, first)), coming = fighterOf(entrant(cup, second));
            Json blows = duel(waiting, coming);
            next.push_back(waiting.stands() ? first : second);
            winners.elements().push_back(next.back());
            losers.elements().push_back(waiting.stands() ? second : first);
            if (first != own && second != own) continue;
            for (const Json& blow : blows.elements()) steps.elements().push_back(blow);
            enemies.elements().push_back(entrant(cup, first == own ? second : first));
            enemies.elements().back()["cGreeting"] = roll(9);
            sides.elements().push_back(first == own ? "s" : "c");
        }
        left = next;
    }
    constexpr int prizes[] = {15, 16, 17, 18, 40, 192};  // the last one is an egg
    Json reply = tellCup(cup);
    for (auto& [name, value] : Json{
             {"enemies", enemies},
             {"myData", cup["mine"]},
             {"process", steps},
             {"winners", winners},
             {"losers", losers},
             {"myPosition", sides},
             {"reward", prizes[roll(std::size(prizes))]},
             {"rank_point", 3000},
             {"gold", 10000}}.members())
        reply[name] = value;
    return reply;
}

static Reply tellCupResult(const Request& request) {
    Json record = recordOf(request["user_no"]);
    if (joined(record["cup"]) < full) return Json{{"status", "ERROR"}};
    if (record["cup"]["result"].isNull()) {
        record["cup"]["result"] = playCup(record["cup"]);
        save(request["user_no"], record);
    }
    return record["cup"]["result"];
}

static Reply forgetCup(const Request& request) {
    Json record = recordOf(request["user_no"]);
    if (record["cup"]["room"].integer() == number(request["r_no"])) record.remove("cup");
    save(request["user_no"], record);
    return Json{{"result", 1}};
}

// --- the hall ---------------------------------------------------------------------------------------------

static Reply tellStatus(const Request& request) {
    Json record = recordOf(request["user_no"]), cup = record["cup"];
    int count = cup.isNull() ? 0 : joined(cup);
    return Json{{"status", count},
                {"greetingNo", record["greeting"].integer()},
                {"r_no", cup["room"].integer()},
                {"position", cup["position"].integer()},
                {"tournament_status", count == full ? "DONE" : ""}};
}

static Reply setGreeting(const Request& request) {
    Json record = recordOf(request["user_no"]);
    record["greeting"] = number(request["gNo"]);
    save(request["user_no"], record);
    return Json{{"result", 1}};
}

// Now and then the opponent answers a face, or makes one.
static Reply exchangeFaces(const Request& request) {
    int chance = request["sEmoticonNo"] == "0" ? 20 : 4;
    return Json{{"cEmoticon", roll(chance) == 0 ? 1 + roll(5) : 0}};
}

// --- rankings ---------------------------------------------------------------------------------------------

static Json sorted(std::vector<Json> rows, const char* points) {
    std::ranges::stable_sort(rows, std::greater(),
                             [&](const Json& row) { return number(row[points].string()); });
    return Json::list(std::move(rows));
}

// From 0, as the game counts.
static int placeOf(const Json& rows, const std::string& name) {
    auto& all = rows.elements();
    auto own = std::ranges::find_if(all, [&](const Json& row) { return row["Nick"].string() == name; });
    return static_cast<int>(own - all.begin());
}

static Reply tellRankings(const Request& request) {
    Json record = recordOf(request["user_no"]);
    Person self = byNumber(number(request["user_no"])).value_or(Person{});
    if (self.dragons.empty()) self.dragons.emplace_back();  // has never saved
    startWeek(record);
    int week = static_cast<int>(record["points"].integer());
    auto count = [&](const char* result) { return static_cast<int>(record[result].integer()); };
    self.solo = {count("wins"), count("losses")};
    self.tag = {count("tagWins"), count("tagLosses")};
    std::vector<Json> rows;
    for (const Person& person : people()) rows.push_back(rowFor(person, Form::Ranker));
    rows.push_back(rowFor(self, Form::Ranker));
    rows.back()["Point_Month"] = std::to_string(week);
    Json all = sorted(rows, "Point"), month = sorted(rows, "Point_Month");
    int place = placeOf(all, self.name), placeOfWeek = placeOf(month, self.name);
    Json reply{{"Ranker", all},
               {"RankerMonth", month},
               {"RankerPub", all},
               {"RankerPubMonth", month},
               {"MyRank", place},
               {"MyPubRank", place},
               {"MyPoint", self.point},
               {"MyRankMonth", placeOfWeek},
               {"MyPubRankMonth", placeOfWeek},
               {"MyPointMonth", week}};
    for (const char* ending : {"", "Month"}) {
        reply[std::string("MyWin") + ending] = self.solo.wins;
        reply[std::string("MyLose") + ending] = self.solo.losses;
        reply[std::string("MyTagWin") + ending] = self.tag.wins;
        reply[std::string("MyTagLose") + ending] = self.tag.losses;
    }
    return reply;
}

static const Route routes[] = {{"colosseum/quick.php", lookForMatch({})},
                               {"colosseum/wait.php", waitForMatch({})},
                               {"colosseum/tag_quick.php", lookForMatch({.isTag = true})},
                               {"colosseum/tag_wait.php", waitForMatch({.isTag = true})},
                               {"war/quick_war.php", lookForMatch({.isWar = true})},
                               {"war/wait_war.php", waitForMatch({.isWar = true})},
                               {"colosseum/create.php", openRoom(false)},
                               {"colosseum/tag_create.php", openRoom(true)},
                               {"colosseum/join.php", joinRoom(false)},
                               {"colosseum/tag_join.php", joinRoom(true)},
                               {"colosseum/joinAgain.php", fightAgain},
                               {"colosseum/joinAgainWait.php", waitForMatch({})},
                               {"colosseum/joinAgainCancel.php", leaveRoom},
                               {"colosseum/rank_v3.php", tellRankings},
                               {"colosseum/tournament.php", joinCup},
                               {"colosseum/tournament_wait.php", waitForCup},
                               {"colosseum/tournament_result.php", tellCupResult},
                               {"colosseum/tournament_result_checked.php", forgetCup},
                               {"colosseum/tournament_status.php", tellStatus},
                               {"colosseum/update_greetings.php", setGreeting},
                               {"colosseum/update_emoticon.php", exchangeFaces}};

}  // namespace server
