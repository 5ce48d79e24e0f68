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

static int number(const std::string& text) { return std::atoi(text.c_str()); }

static Json recordOf(const std::string& user) { return store::load("arena", user); }
static void save(const std::string& user, const Json& record) { store::save("arena", user, record); }

// --- opponents --------------------------------------------------------------------------------------------

struct Rival {
    Person person;
    size_t dragon = 0;
};

// Somebody with a dragon of about that level.
static Rival drawRival(int level) {
    constexpr size_t choice = 8;
    std::vector<Rival> all;
    for (const Person& person : people())
        for (size_t i = 0; i < person.dragons.size(); ++i) all.push_back({person, i});
    std::ranges::stable_sort(all, {}, [&](const Rival& rival) {
        return std::abs(rival.person.dragons[rival.dragon].level - level);
    });
    return all.at(static_cast<size_t>(roll(static_cast<int>(std::min(choice, all.size())))));
}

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
    constexpr int secondsOfWeek = 7 * 86400;
    int64_t week = static_cast<int64_t>(now()) / secondsOfWeek;
    if (record["week"].integer() != week) record["week"] = week, record["points"] = 0;
}

struct Kind {
    bool isTag = false, isFriendly = false;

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

// The match counts once the player has heard of it.
static Reply tellMatch(const std::string& user, Json record, Json match, Kind kind, bool isWaiting) {
    const std::vector<Json>& steps = match["process"].elements();
    bool won = !steps.empty() && steps.back()["att"].string() == (isWaiting ? "S" : "C");
    match["win_cnt"] = record[kind.streak()].integer();
    count(record, won, kind);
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

static Handler lookForMatch(bool isTag) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        return begin(user, recordOf(user), sideOf(request, isTag), drawRival(number(request["level"])),
                     {isTag}, roll(2) == 0);
    };
}

static Handler waitForMatch(bool isTag) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        Json record = recordOf(user), match = record["fight"];
        if (match.isNull() || match["r_no"].integer() != number(request["r_no"]))
            return Json{{"status", "NO_MATCH"}};
        int64_t polls = record["polls"].integer() + 1;
        if (polls >= 2)
            return tellMatch(user, record, match, {isTag, record["isFriendly"].integer() != 0}, true);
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
        return begin(user, recordOf(user), sideOf(request, isTag), drawRival(number(request["level"])),
                     {isTag, true}, true);
    };
}

// Everybody waits in a room that has the code by which friends know them.
static Handler joinRoom(bool isTag) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        auto host = byCode(request["code"]);
        if (!host || host->dragons.empty() || std::to_string(host->no) == user)
            return Json{{"status", "NOT_FOUND"}};
        return begin(user, recordOf(user), sideOf(request, isTag), {*host, 0}, {isTag, true}, false);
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

// --- the hall ---------------------------------------------------------------------------------------------

static Reply tellStatus(const Request& request) {
    return Json{{"status", 0},
                {"greetingNo", recordOf(request["user_no"])["greeting"].integer()},
                {"r_no", 0},
                {"position", 0},
                {"tournament_status", ""}};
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

static const Route routes[] = {
    {"colosseum/quick.php", lookForMatch(false)},    {"colosseum/wait.php", waitForMatch(false)},
    {"colosseum/tag_quick.php", lookForMatch(true)}, {"colosseum/tag_wait.php", waitForMatch(true)},
    {"colosseum/create.php", openRoom(false)},       {"colosseum/tag_create.php", openRoom(true)},
    {"colosseum/join.php", joinRoom(false)},         {"colosseum/tag_join.php", joinRoom(true)},
    {"colosseum/joinAgain.php", fightAgain},         {"colosseum/joinAgainWait.php", waitForMatch(false)},
    {"colosseum/joinAgainCancel.php", leaveRoom},    {"colosseum/rank_v3.php", tellRankings},
    {"colosseum/tournament_status.php", tellStatus}, {"colosseum/update_greetings.php", setGreeting},
    {"colosseum/update_emoticon.php", exchangeFaces}};

}  // namespace server
