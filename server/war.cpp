#include "server/war.h"

#include "server/clock.h"
#include "server/events.h"
#include "server/luck.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>

// The store's "war" has "now": "no", "start" and "end". Each who has ever joined one has a document
// under their number: "no", that of the war; "side", "name", "record", what the game wants to have back;
// "source", "kills" and "point"; "prologue" and "seen", marks; "items", twelve bombs and traps, and since
// when they lie there in "since"; "killed", what they have done; "visits", how often the player has gone to
// the fields. "flags" has those of the war "no": "light", "dark", and the blessings "lightBuf" and "darkBuf".
namespace server {

// --- when -------------------------------------------------------------------------------------------------

struct War {
    int no = 0;
    int64_t start = 0, end = 0;

    bool isKnown() const { return no > 0; }
    bool hasStarted() const { return isKnown() && seconds() >= start; }
    bool isOver() const { return !isKnown() || seconds() >= end; }
    double minutes() const { return static_cast<double>(std::clamp(seconds(), start, end) - start) / 60; }
};

static War lastWar() {
    Json known = store::load("war", "now");
    return {static_cast<int>(known["no"].integer()), known["start"].integer(), known["end"].integer()};
}

// Two hours after the last one, from when somebody plays: whoever is there can join it.
static void beginWar() {
    constexpr int peace = 2 * 3600;
    Json plan = events()["war"];
    War last = lastWar();
    if (!plan.isObject() || seconds() < last.end + (last.isKnown() ? peace : 0)) return;
    int64_t start = seconds() + plan["announced"].integer();
    store::save("war", "now",
                Json{{"no", last.no + 1}, {"start", start}, {"end", start + plan["lasts"].integer()}});
}

// --- who --------------------------------------------------------------------------------------------------

static Json playerOf(const std::string& user) { return store::load("war", user); }
static void save(const std::string& user, const Json& player) { store::save("war", user, player); }
static bool isIn(const Json& player, const War& war) {
    return war.isKnown() && player["no"].integer() == war.no;
}

// By themselves the sides are nearly even, and now one is ahead, now the other.
std::vector<Warrior> warriors(Side side) {
    War war = lastWar();
    std::vector<Warrior> all;
    for (const Person& person : people()) {
        if (person.rank % 2 != side % 2) continue;
        double perMinute = 0.3 + (person.rank / 2 * 7 + war.no * 3 + side * 4) % 8 * 0.1;
        int source = static_cast<int>(perMinute * war.minutes());
        all.push_back({person.no, person.name, person.rank, person.point, source, source / 9, source * 20});
    }
    for (const std::string& user : store::names("war")) {
        Json player = playerOf(user);
        if (!isIn(player, war) || player["side"].integer() != side) continue;
        auto value = [&](const char* name) { return static_cast<int>(player[name].integer()); };
        all.push_back({number(user), player["name"].string(), value("rank"), value("rankPoint"),
                       value("source"), value("kills"), value("point")});
    }
    std::ranges::stable_sort(all, std::greater<>(), [](const Warrior& one) { return one.source; });
    return all;
}

// --- how it stands ----------------------------------------------------------------------------------------

// Its own people bless another field every twenty minutes.
static int blessingOf(const War& war, Side side) {
    return (war.no + side * 5 + static_cast<int>(war.minutes()) / 20) % 12 + 1;
}

static void addFigures(Json& reply, const War& war, const std::string& user) {
    constexpr int mostUsers = 100;
    Json player = playerOf(user), flags = store::load("war", "flags");
    bool hasFlags = flags["no"].integer() == war.no;
    for (Side side : {Light, Dark}) {
        std::string name = side == Light ? "light" : "dark", letter = side == Light ? "L" : "D";
        std::vector<Warrior> all = warriors(side);
        int source = 0, kills = 0;
        for (const Warrior& one : all) source += one.source, kills += one.kills;
        reply[name + "_users"] = all.size();
        reply[name + "_max"] = mostUsers;
        reply[name + "_source"] = source;
        reply[name + "_kill"] = kills;
        reply[letter + "trap_total"] = source / 12;
        reply[name + "_flag"] = hasFlags ? flags[name].integer() : 0;
        reply[letter + "bufFlag"] = blessingOf(war, side);
        if (int64_t own = hasFlags ? flags[name + "Buf"].integer() : 0) reply[letter + "bufFlag"] = own;
        auto place = std::ranges::find(all, number(user), &Warrior::no);
        if (place != all.end()) reply["ranking"] = place - all.begin();
    }
    reply["source"] = player["source"].integer();
    reply["kills"] = player["kills"].integer();
    reply["server_time"] = seconds();
    Json items = Json::list();
    for (const Json& item : player["items"].elements()) items.elements().push_back(item);
    reply["bomb_trap"] = items;
}

// Who has not seen how the war ended is still in it.
void tellOfWar(Json& reply, const std::string& user) {
    constexpr int price = 10;
    reply.remove("war");
    if (reply["war_data"].isObject()) return;  // a test knows better
    Json player = playerOf(user);
    bool isWaiting = isIn(player, lastWar()) && !player["seen"].integer();
    if (number(user) > 0 && !isWaiting) beginWar();
    War war = lastWar();
    bool isMember = isIn(player, war), hasSeen = isMember && !isWaiting;
    Json data{{"war_no", war.no}, {"created", 0}, {"war_started", 0}, {"war_status", 0}, {"war_ended", 0}};
    if (isMember || !war.isOver()) {
        addFigures(data, war, user);
        data["created"] = war.hasStarted() ? 0 : 1;
        data["war_started"] = war.hasStarted() && !hasSeen ? 1 : 0;
        data["war_status"] = isMember && !hasSeen ? 1 : 0;
        data["start_time"] = war.start;
        data["end_time"] = war.end;
        data["sawWarResult"] = hasSeen ? 1 : 0;
        data["war_ended"] = hasSeen ? 1 : 0;
        data["prologue"] = player["prologue"].integer();
    }
    if (isMember) {
        data["war_side"] = player["side"];
        data["war_point"] = player["point"];
        data["war_data"] = player["record"];
    }
    reply["war_data"] = data;
    reply["warCost"] = price;
    reply["server_time"] = seconds();
}

// --- what the player does ---------------------------------------------------------------------------------

// Most requests bring the player's newest record, also when they come again.
static Reply takeRecord(const Request& request) {
    Json player = playerOf(request["user_no"]);
    for (const char* field : {"user_data", "userData"})
        if (!request[field].empty()) player["record"] = request[field];
    if (request.has("warPoint")) player["point"] = number(request["warPoint"]);
    save(request["user_no"], player);
    return {};
}

static Json countSource(const Request& request) {
    Json player = playerOf(request["user_no"]);
    player["source"] = player["source"].integer() + std::max(number(request["amount"]), 0);
    return player;
}

static Reply note(const Request& request) {
    save(request["user_no"], countSource(request));
    return Json{{"r", 1}, {"serverTime", seconds()}};
}

static Reply joinOrReport(const Request& request) {
    War war = lastWar();
    Json player = countSource(request);
    if (request["inWar"] == "0") {
        if (war.isOver() || war.hasStarted())
            return Json{{"msg", sentence("The war has begun without you.")}};
        Json items = Json::list(std::vector<Json>(12, Json(0)));
        player = Json{{"no", war.no},
                      {"side", number(request["side"])},
                      {"record", request["user_data"]},
                      {"items", items},
                      {"since", items}};
    }
    player["name"] = request["nick"];
    player["rankPoint"] = number(request["point"]);
    save(request["user_no"], player);
    return Json{{"serverTime", seconds()}};
}

// A minute or two after it was set, somebody runs into a bomb or a trap.
static void catchSomebody(Json& player, const std::string& user) {
    std::vector<Json>& items = player["items"].elements();
    std::vector<Json>& since = player["since"].elements();
    Side enemy = player["side"].integer() == Light ? Dark : Light;
    std::vector<Warrior> enemies = warriors(enemy);
    for (size_t i = 0; i < items.size() && i < since.size(); ++i) {
        if (!items[i].integer() || seconds() - since[i].integer() < 60 + static_cast<int64_t>(i) * 10)
            continue;
        const Warrior& victim = anyOf(enemies);
        player["killed"].elements().push_back(Json{{"position", victim.rank},
                                                   {"point", victim.point},
                                                   {"nick", victim.name},
                                                   {"fieldNo", i % 6 + 1},
                                                   {"user_no", victim.no},
                                                   {"itemNo", items[i]}});
        player["kills"] = player["kills"].integer() + 1;
        items[i] = 0;
    }
    save(user, player);
}

static Reply tellFigures(const Request& request) {
    std::string user = request["user_no"];
    War war = lastWar();
    Json player = playerOf(user);
    player["prologue"] = 1;
    if (isIn(player, war)) catchSomebody(player, user);
    Json reply{{"r", 1}};
    addFigures(reply, war, user);
    if (!player["killed"].elements().empty()) reply["killed"] = player["killed"];
    return reply;
}

static Reply forgetKilled(const Request& request) {
    Json player = playerOf(request["user_no"]);
    player["killed"] = Json::list();
    save(request["user_no"], player);
    return Json{{"r", 1}};
}

static Reply takeProgress(const Request& request) {
    Json player = countSource(request), reply{{"r", 1}};
    size_t field = static_cast<size_t>(std::max(number(request["setupLocation"]), 0));
    if (request.has("bombOrTrap") && field < 6) {
        size_t place = field + (request["bombOrTrap"] == "1" ? 0 : 6);
        std::vector<Json>&items = player["items"].elements(), &since = player["since"].elements();
        items.resize(12, Json(0)), since.resize(12, Json(0));
        items[place] = number(request["bombTrapNo"]);
        since[place] = seconds();
        for (const char* name : {"setupLocation", "bombOrTrap", "bombTrapNo"}) reply[name] = request[name];
    }
    save(request["user_no"], player);
    return reply;
}

static Reply takeFlag(const Request& request) {
    constexpr auto flagOfAll = "250";
    War war = lastWar();
    Json flags = store::load("war", "flags");
    if (flags["no"].integer() != war.no) flags = Json{{"no", war.no}};
    std::string side = request["side"] == "1" ? "light" : "dark";
    flags[request["flagNo"] == flagOfAll ? side : side + "Buf"] = number(request["location"]);
    store::save("war", "flags", flags);
    return note(request);
}

static Reply sendDummy(const Request& request) {
    int destroyed = std::clamp(number(request["destroyAmount"]), 0, 30), bombs = roll(destroyed + 1);
    save(request["user_no"], countSource(request));
    return Json{{"r", 1}, {"bombCount", bombs}, {"trapCount", destroyed - bombs}, {"server_time", seconds()}};
}

// Everything that there is comes in turn. Behind every other bomb waits an opponent, not a monster.
static Reply tellEvent(const Request& request) {
    constexpr int events = 6, bomb = 4, opponent = 6;
    constexpr int firstBomb = 256, firstTrap = 258;
    Json player = playerOf(request["user_no"]);
    auto visits = static_cast<int>(player["visits"].integer());
    player["visits"] = visits + 1;
    save(request["user_no"], player);
    int event = visits % events + 1;
    std::vector<Warrior> enemies = warriors(request["side"] == "1" ? Dark : Light);
    return Json{{"event", event},
                {"money", 60 + 10 * roll(7)},
                {"bossMoney", 130 + 10 * roll(7)},
                {"source", 6 + roll(4)},
                {"bossSource", 8 + roll(3)},
                {"bombNo", firstBomb + roll(2)},
                {"bombUser", anyOf(enemies).no},
                {"trapNo", firstTrap + roll(2)},
                {"eventChange", event == bomb ? visits / events % 2 : 0},
                {"r_no", event == opponent ? visits + 1 : 0},
                {"server_time", seconds()}};
}

// Who leaves before the end was never in it.
static Reply endWar(const Request& request) {
    War war = lastWar();
    Json player = playerOf(request["user_no"]);
    if (war.isOver()) player["seen"] = 1;
    else player = Json{};
    save(request["user_no"], player);
    return Json{{"r", 1}};
}

static Reply tellTime(const Request&) { return Json{{"serverTime", seconds()}}; }

// Of both sides, and where the player stands on its own.
static Reply tellRankings(const Request& request) {
    Json reply;
    for (auto [side, list] : {std::pair{Light, "lightRanker"}, {Dark, "darkRanker"}}) {
        Json rows = Json::list();
        std::vector<Warrior> all = warriors(side);
        for (const Warrior& one : all)
            rows.elements().push_back(Json{{"Nick", one.name},
                                           {"Point", one.point},
                                           {"Rank", one.rank},
                                           {"war_point", one.warPoint},
                                           {"kills", one.kills},
                                           {"source", one.source}});
        reply[list] = rows;
        auto own = std::ranges::find(all, number(request["user_no"]), &Warrior::no);
        if (own == all.end()) continue;
        for (auto& [name, value] : Json{
                 {"MyRank", own - all.begin()},
                 {"MyOriginalRank", own->rank},
                 {"MyOriginalPoint", own->point},
                 {"MyPoint", own->warPoint},
                 {"kills", own->kills},
                 {"source",
                  own->source}}.members())
            reply[name] = value;
    }
    return reply;
}

static const Route routes[] = {
    {"war/send_serverTime.php", tellTime},
    {"war/send_war_data.php", tellFigures},
    {"war/update_user_war_data.php", joinOrReport, takeRecord},
    {"war/update_user_war_progress.php", takeProgress, takeRecord},
    {"war/update_bomb_trap.php", note, takeRecord},
    {"war/update_flag_data.php", takeFlag, takeRecord},
    {"war/use_dummy_dragon.php", sendDummy, takeRecord},
    {"war/dummy_result_saw.php", note, takeRecord},
    {"war/killed_result_saw.php", forgetKilled},
    {"war/update_war_data.php", note, takeRecord},
    {"war/update_war_kills.php", note},  // its points are for who has set the bomb
    {"war/update_war_result.php", endWar},
    {"war/get_war_event.php", tellEvent},
    {"war/war_rank_v3.php", tellRankings},
};

}  // namespace server
