#include "server/clock.h"
#include "server/guilds.h"
#include "server/people.h"
#include "server/route.h"
#include "server/store.h"
#include "server/world.h"

#include <algorithm>
#include <sstream>

// Guilds: who is in which, who wants to be, and how they rank. Where nobody who plays here is the master, an
// application is accepted after a while; invited people come after a while too. Who asks for something that
// has happened already is told so: the first answer may have been lost.
//
// In the store, "members" have their grades, "asking" and "invited" tell since when, all by user numbers.
// "bufs" is the level of each blessing, "rally" the floors of the mine where the members meet.
namespace server {

constexpr int secondsToAnswer = 30, secondsBetweenGuilds = 600, price = 30;

bool raiseLevel(Json& guild) {
    int64_t before = guild["level"].integer();
    int level = 1;
    for (const Json& row : world::rows("guild-levels"))
        if (std::stoll(row["EXP"].string()) <= guild["points"].integer()) level = number(row["LEVEL"]);
    guild["level"] = level;
    for (const Json& buf : world::rows("guild-buffs"))
        if (number(buf["GUILD_LEVEL"]) <= level)
            guild["bufs"][buf["BUF_NO"].string()] = number(buf["BUF_LEVEL"]);
    return level > before;
}

static int64_t roomOf(const Json& guild) {
    return std::min<int64_t>(6 * (guild["level"].integer() / 5 + 1), 40);
}
int64_t membersOf(const Json& guild) { return std::ssize(guild["members"].members()); }
static bool isFull(const Json& guild) { return membersOf(guild) >= roomOf(guild); }
static int64_t gradeOf(const Json& guild, const std::string& user) {
    return guild["members"][user].integer();
}

void saveGuild(const Json& guild) { store::save("guild", std::to_string(guild["no"].integer()), guild); }

static void foundFirstOnes() {
    const std::vector<Person> everybody = people();
    int no = 0;
    for (const Json& row : world::rows("guilds")) {
        Json guild{{"no", ++no},
                   {"name", row["NAME"]},
                   {"comment", row["COMMENT"]},
                   {"language", row["LANGUAGE"]},
                   {"points", std::stoll(row["POINTS"].string())},
                   {"week", std::stoll(row["WEEK"].string())},
                   {"money", std::stoll(row["MONEY"].string())}};
        raiseLevel(guild);
        std::istringstream names(row["MEMBERS"].string());
        int grade = Master;
        for (std::string name; std::getline(names, name, ','); grade = std::min<int>(grade + 1, Ordinary))
            for (const Person& person : everybody)
                if (person.name == name) guild["members"][std::to_string(person.no)] = grade;
        for (int item : {12, 16, 189}) {  // somebody had too many of them
            int64_t tag = guild["lastShelf"].integer() + 1;
            guild["lastShelf"] = tag;
            guild["shelves"].elements().push_back(
                Json{{"item_no", item}, {"item_count", 3}, {"type", "ETC"}, {"tag", tag}});
        }
        saveGuild(guild);
    }
}

// Brings the rubies that the player has won without a guild.
static void join(Json& guild, const std::string& user, int grade = Ordinary) {
    guild["asking"].remove(user);
    guild["invited"].remove(user);
    guild["members"][user] = grade;
    guild["money"] = guild["money"].integer() + store::load("rubies", user)["count"].integer();
    store::remove("rubies", user);
}

bool isPlayers(const Json& guild) {
    return std::ranges::any_of(guild["members"].members(), [](const Json::Member& member) {
        return member.second.integer() == Master && plays(member.first);
    });
}

// What has happened in a guild since somebody last looked.
static void catchUp(Json& guild) {
    auto joinAll = [&](const char* list, auto whom) {
        for (auto& [user, since] : Json(guild[list]).members())
            if (whom(user) && seconds() >= since.integer() + secondsToAnswer && !isFull(guild))
                join(guild, user);
    };
    if (!isPlayers(guild)) joinAll("asking", [](const std::string&) { return true; });
    joinAll("invited", [](const std::string& user) { return !plays(user); });
}

std::vector<Json> guilds(const char* by) {
    if (store::names("guild").empty()) foundFirstOnes();
    std::vector<Json> all;
    for (const std::string& name : store::names("guild")) {
        Json& guild = all.emplace_back(store::load("guild", name));
        std::string before = guild.text();
        catchUp(guild);
        if (guild.text() != before) saveGuild(guild);
    }
    std::ranges::stable_sort(all, std::greater(), [&](const Json& guild) { return guild[by].integer(); });
    return all;
}

Json guildNo(int64_t no) {
    for (Json& guild : guilds())
        if (guild["no"].integer() == no) return guild;
    return {};
}

Json guildWith(const char* list, const std::string& user) {
    for (Json& guild : guilds())
        if (!guild[list][user].isNull()) return guild;
    return {};
}

Json bufsOf(const Json& guild) {
    Json bufs = Json::list();
    for (int no = 1; no <= 5; ++no)
        bufs.elements().push_back(Json{{"bNo", no}, {"bLv", guild["bufs"][std::to_string(no)].integer()}});
    return bufs;
}

int64_t rankOf(const Json& guild) {
    auto isBetter = [&](const Json& other) { return other["points"].integer() > guild["points"].integer(); };
    return 1 + std::ranges::count_if(guilds(), isBetter);
}

// How long until the player may join another guild.
static int64_t secondsToWait(const std::string& user) {
    int64_t left = store::load("left-guild", user)["at"].integer();
    return std::max<int64_t>(0, left + secondsBetweenGuilds - seconds());
}

// --- the lobby --------------------------------------------------------------------------------------------

static Reply tellStatus(const Request& request) {
    const std::string& user = request["user_no"];
    constexpr const char* lists[] = {"members", "asking", "invited"};  // status 1, 2 and 3
    Json reply{{"rs", 0}, {"status", 0}, {"money", 0}};
    for (int i = 0; i < std::ssize(lists); ++i) {
        Json guild = guildWith(lists[i], user);
        if (guild.isNull()) continue;
        reply = {{"rs", i + 1},
                 {"status", i + 1},
                 {"guild_no", guild["no"]},
                 {"guild_name", guild["name"]},
                 {"guild_member", membersOf(guild)},
                 {"guild_level", guild["level"]},
                 {"guild_point", guild["points"]},
                 {"rank", rankOf(guild)},
                 {"myGrade", gradeOf(guild, user)},
                 {"money", guild["money"].integer()},
                 {"bufList", bufsOf(guild)}};
        break;
    }
    Json costs = Json::list();
    for (int grade = 1; grade <= 5; ++grade)
        for (int level = 1; level <= 5; ++level)
            costs.elements().push_back(Json{{"value", 10 * grade * level}});
    reply["cost"] = costs;
    return reply;
}

static Reply found(const Request& request) {
    const std::string &user = request["user_no"], &name = request["guild_name"];
    if (name.empty() || request["introduce"].empty()) return Json{{"rs", 7}};
    for (const char* list : {"members", "asking"})
        if (!guildWith(list, user).isNull()) return Json{{"rs", 4}};
    if (int64_t wait = secondsToWait(user)) return Json{{"rs", 6}, {"time", wait}};
    if (number(request["cash"]) < price) return Json{{"rs", 2}};
    int64_t no = 0;
    std::vector<Json> all = guilds();
    for (const Json& guild : all) {
        if (guild["name"].string() == name) return Json{{"rs", 5}};
        no = std::max(no, guild["no"].integer());
    }
    Json guild{{"no", no + 1}, {"name", name}, {"comment", request["introduce"]}};
    raiseLevel(guild);
    join(guild, user, Master);
    int applicants = 2;
    std::vector<Person> others = people();
    std::ranges::reverse(others);  // beginners look for a new guild
    for (const Person& person : others) {
        std::string other = std::to_string(person.no);
        if (!applicants || !guildWith("members", other).isNull()) continue;
        guild["asking"][other] = seconds() + 20 * applicants--;
    }
    saveGuild(guild);
    return Json{{"rs", 1}};
}

// --- looking at guilds, and asking to join ----------------------------------------------------------------

static Json pointsIn(const Json& guild, const Person& person) {
    return guild["given"][std::to_string(person.no)].integer(
        plays(std::to_string(person.no)) ? 0 : person.point / 100);
}

static Json rowFor(const Json& guild, int rank, const char* by) {
    return {{"no", guild["no"]},          {"rank", rank},
            {"name", guild["name"]},      {"comment", guild["comment"]},
            {"level", guild["level"]},    {"point", guild[by].integer()},
            {"member", membersOf(guild)}, {"point2", guild["points"].integer()},
            {"m_member", roomOf(guild)}};
}

static Reply rank(const Request& request) {
    const char* by = request["state"] == "1" ? "week" : "points";
    Json rows = Json::list(), reply{{"rs", 1}};
    int place = 0;
    for (const Json& guild : guilds(by)) {
        Json row = rowFor(guild, ++place, by);
        rows.elements().push_back(row);
        std::string language = guild["language"].string(), own = request["lang"] == "ko" ? "ko" : "en";
        if (isFull(guild) || gradeOf(guild, request["user_no"]) || (!language.empty() && language != own))
            continue;
        reply = row;  // the last one needs people most
        reply["rs"] = 0;
    }
    reply["rankings"] = rows;
    return reply;
}

static std::string lowerCase(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 'a' - 'A');
    return text;
}

static Reply searchGuilds(const Request& request) {
    Json found = Json::list();
    int place = 0;
    for (const Json& guild : guilds()) {
        ++place;
        if (lowerCase(guild["name"].string()).find(lowerCase(request["name"])) != std::string::npos)
            found.elements().push_back(rowFor(guild, place, "points"));
    }
    if (found.elements().empty()) return Json{{"rs", 2}};
    return Json{{"rs", 1}, {"guildList", found}};
}

static std::vector<std::pair<Person, int64_t>> peopleIn(const Json& guild, const char* list) {
    std::vector<std::pair<Person, int64_t>> found;
    for (auto& [user, value] : guild[list].members())
        if (auto person = byNumber(number(user))) found.emplace_back(*person, value.integer());
    return found;
}

static Reply leave(Json guild, const std::string& user, bool dissolves) {
    if (!gradeOf(guild, user)) return Json{{"rs", 1}};
    bool isLast = membersOf(guild) == 1;
    if (gradeOf(guild, user) == Master && !isLast)
        return Json{{"rs", 0}, {"msg", sentence("You are the guild's master now. Hand it over first.")}};
    if (dissolves && !isLast) return Json{{"rs", 2}};
    guild["members"].remove(user);
    if (isLast) store::remove("guild", std::to_string(guild["no"].integer()));
    else saveGuild(guild);
    store::save("left-guild", user, Json{{"at", seconds()}});
    return Json{{"rs", 1}};
}

static Reply joinOrLeave(const Request& request) {
    const std::string &user = request["user_no"], &what = request["status"];
    Json guild = guildNo(number(request["guild_no"]));
    if (what == "2") {
        Json rows = Json::list();
        for (auto& [person, grade] : peopleIn(guild, "members"))
            rows.elements().push_back(Json{{"user_no", person.no},
                                           {"level", grade},
                                           {"name", person.name},
                                           {"point", pointsIn(guild, person)},
                                           {"user_code", person.code}});
        return Json{{"members", rows}};
    }
    if (guild.isNull()) return Json{{"rs", 2}};
    if (what == "3" || what == "4") return leave(guild, user, what == "4");
    if (gradeOf(guild, user) || !guild["asking"][user].isNull()) return Json{{"rs", 4}};
    for (const char* list : {"members", "asking", "invited"})
        if (!guildWith(list, user).isNull()) return Json{{"rs", 2}};
    if (isFull(guild)) return Json{{"rs", 3}};
    guild["asking"][user] = seconds();
    saveGuild(guild);
    return Json{{"rs", 4}};
}

// --- my guild ---------------------------------------------------------------------------------------------

static Reply listMembers(const Request& request) {
    Json guild = guildNo(number(request["guild_no"])), reply{{"members", Json::list()}};
    if (!gradeOf(guild, request["user_no"])) return reply;
    auto members = peopleIn(guild, "members");
    std::ranges::stable_sort(members, {}, [](auto& member) { return member.second; });
    for (auto& [person, grade] : members) {
        Json& row = reply["members"].elements().emplace_back(rowFor(person, Form::Member));
        row["m_level"] = grade;
        row["g_point"] = pointsIn(guild, person);
    }
    Json asking = Json::list(), free = Json::list();
    for (auto& [person, since] : peopleIn(guild, "asking"))
        if (since <= seconds()) asking.elements().push_back(rowFor(person, Form::Member));
    std::vector<Json> all = guilds();
    for (const Person& person : people()) {
        std::string user = std::to_string(person.no);
        if (std::ranges::none_of(all, [&](const Json& each) {
                return !each["members"][user].isNull() || !each["asking"][user].isNull() ||
                       !each["invited"][user].isNull();
            }))
            free.elements().push_back(rowFor(person, Form::Member));
    }
    reply["members2"] = asking;
    reply["members3"] = free;
    return reply;
}

// Someone comes in, by the own answer to an invitation or by the master's to an application.
static Reply accept(Json guild, const std::string& user, const std::string& member) {
    if (gradeOf(guild, member)) return Json{{"rs", 0}};
    const char* list = user == member ? "invited" : "asking";
    if (guild[list][member].isNull() || !guildWith("members", member).isNull()) return Json{{"rs", 1}};
    if (user != member && gradeOf(guild, user) != Master) return Json{{"rs", 1}};
    if (isFull(guild)) return Json{{"rs", 2}};
    if (int64_t wait = secondsToWait(member)) return Json{{"rs", 3}, {"time", wait}};
    join(guild, member);
    saveGuild(guild);
    return Json{{"rs", 0}};
}

static Reply handOver(Json guild, const std::string& user, const std::string& member) {
    if (!gradeOf(guild, member)) return Json{{"rs", 0}};
    if (gradeOf(guild, user) != Master) return Json{{"rs", 1}};
    guild["members"][user] = Ordinary;
    guild["members"][member] = Master;
    saveGuild(guild);
    return Json{{"rs", 2}};
}

static Reply updateMember(const Request& request) {
    const std::string &user = request["user_no"], &what = request["status"], &about = request["caseNo"];
    const std::string& member = request["member_no"];
    Json guild = guildNo(number(request["guild_no"]));
    if (guild.isNull()) return Json{{"rs", 0}};
    if (what == "1") return accept(guild, user, member);
    if (what == "6") return handOver(guild, user, member);

    bool isMaster = gradeOf(guild, user) == Master, isOwn = user == member;
    std::string before = guild.text();
    if (what == "2" && about == "1" && isMaster && !isOwn) guild["members"].remove(member);
    if (what == "2" && (about == "2" ? isOwn : about == "3" && isMaster)) guild["asking"].remove(member);
    if (what == "3" && isOwn) guild["invited"].remove(member);
    if (what == "4" && isMaster && !isOwn && gradeOf(guild, member))
        guild["members"][member] = gradeOf(guild, member) == Senior ? Ordinary : Senior;
    if (what == "7" && isMaster) guild.remove("asking");
    bool hasTakenBack = what == "2" && about == "2" && !gradeOf(guild, member);
    if (guild.text() == before) return Json{{"rs", int{hasTakenBack}}};
    saveGuild(guild);
    return Json{{"rs", 1}};
}

static Reply invite(const Request& request) {
    const std::string& other = request["friend_no"];
    Json guild = guildNo(number(request["guild_no"]));
    int64_t grade = gradeOf(guild, request["user_no"]);
    if (grade != Master && grade != Senior) return Json{{"rs", -1}};
    if (!guildWith("members", other).isNull()) return Json{{"rs", 0}};
    if (!guildWith("asking", other).isNull()) return Json{{"rs", -3}};
    if (!guild["invited"][other].isNull()) return Json{{"rs", 2}};
    if (!guildWith("invited", other).isNull()) return Json{{"rs", -4}};
    if (int64_t wait = secondsToWait(other)) return Json{{"rs", -2}, {"time", wait}};
    if (isFull(guild)) return Json{{"rs", 1}};
    guild["invited"][other] = seconds();
    saveGuild(guild);
    return Json{{"rs", 2}};
}

static Reply findPeople(const Request& request) {
    Json rows = Json::list();
    for (const Person& person : search(request["code"]))
        if (std::to_string(person.no) != request["user_no"])
            rows.elements().push_back(rowFor(person, Form::Member));
    return Json{{"friends", rows}};
}

static const Route routes[] = {
    {"guild/guild_status.php", tellStatus},        {"guild/create_guild.php", found},
    {"guild/join_guild.php", joinOrLeave},         {"guild/guild_ranking.php", rank},
    {"guild/search_guild.php", searchGuilds},      {"guild/guild_member_data.php", listMembers},
    {"guild/updateMemberState.php", updateMember}, {"guild/invite_member.php", invite},
    {"guild/user_list.php", findPeople},
};

}  // namespace server
