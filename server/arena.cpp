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

static void count(Json& record, bool won, bool isTag) {
    constexpr int secondsOfWeek = 7 * 86400;
    int64_t week = static_cast<int64_t>(now()) / secondsOfWeek;
    if (record["week"].integer() != week) record["week"] = week, record["points"] = 0;
    int64_t streak = record[isTag ? "tagStreak" : "streak"].integer();
    record["points"] = record["points"].integer() + pointsFor(won, static_cast<int>(streak), isTag);
    record[isTag ? "tagStreak" : "streak"] = won ? streak + 1 : 0;
    const char* result = isTag ? won ? "tagWins" : "tagLosses" : won ? "wins" : "losses";
    record[result] = record[result].integer() + 1;
}

static Json matchOf(const Request& request, bool isTag, bool isWaiting) {
    auto [person, first] = drawRival(number(request["level"]));
    Side mine, theirs;
    for (size_t i = 0; i < (isTag ? 3 : 1); ++i) {
        mine.push_back(readFighter(request, i ? std::to_string(i + 1) : ""));
        theirs.push_back(fighterOf(person.dragons[(first + i) % person.dragons.size()]));
    }
    Side &waiting = isWaiting ? mine : theirs, &coming = isWaiting ? theirs : mine;
    Json steps = isTag ? tagMatch(waiting, coming) : duel(waiting.front(), coming.front());
    return Json{{"status", "DONE"},
                {"enemy", rowFor(person, isTag ? Form::Team : Form::Rival, first)},
                {"npc", 0},
                {"cGreeting", roll(9)},
                {"process", steps}};
}

// The match counts once the player has heard of it.
static Reply tellMatch(const std::string& user, Json record, Json match, bool isTag, bool isWaiting) {
    const std::vector<Json>& steps = match["process"].elements();
    bool won = !steps.empty() && steps.back()["att"].string() == (isWaiting ? "S" : "C");
    match["win_cnt"] = record[isTag ? "tagStreak" : "streak"].integer();
    count(record, won, isTag);
    record.remove("fight");
    save(user, record);
    return match;
}

static Handler lookForMatch(bool isTag) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        Json record = recordOf(user);
        int64_t room = record["room"].integer() + 1;
        record["room"] = room;
        bool isWaiting = roll(2) == 0;
        Json match = matchOf(request, isTag, isWaiting);
        match["r_no"] = room;
        if (!isWaiting) return tellMatch(user, record, match, isTag, false);
        record["fight"] = match;
        record["polls"] = 0;
        save(user, record);
        return Json{{"status", "WAIT"},
                    {"r_no", room},
                    {"win_cnt", record[isTag ? "tagStreak" : "streak"].integer()}};
    };
}

static Handler waitForMatch(bool isTag) {
    return [=](const Request& request) -> Reply {
        const std::string& user = request["user_no"];
        Json record = recordOf(user), match = record["fight"];
        if (match.isNull() || match["r_no"].integer() != number(request["r_no"]))
            return Json{{"status", "NO_MATCH"}};
        int64_t polls = record["polls"].integer() + 1;
        if (polls >= 2) return tellMatch(user, record, match, isTag, true);
        record["polls"] = polls;
        save(user, record);
        return Json{{"status", "WAIT"}};
    };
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

static const Route routes[] = {
    {"colosseum/quick.php", lookForMatch(false)},    {"colosseum/wait.php", waitForMatch(false)},
    {"colosseum/tag_quick.php", lookForMatch(true)}, {"colosseum/tag_wait.php", waitForMatch(true)},
    {"colosseum/tournament_status.php", tellStatus}, {"colosseum/update_greetings.php", setGreeting},
    {"colosseum/update_emoticon.php", exchangeFaces}};

}  // namespace server
