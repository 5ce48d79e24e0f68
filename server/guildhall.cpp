#include "server/clock.h"
#include "server/guilds.h"
#include "server/luck.h"
#include "server/people.h"
#include "server/route.h"
#include "server/world.h"

#include <algorithm>

// What goes on in a guild's hall: missions, blessings, the shop, the board and the storehouse.
//
// In the store, "missions" are rows as the game has them, "posts" those of the board, the newest first,
// "shelves" what lies in the storehouse, and "log" who took it there or away, the newest first.
namespace server {

static std::string nameOf(const Request& request) {
    auto person = byNumber(number(request["user_no"]));
    return person ? person->name : "?";
}

// --- missions ---------------------------------------------------------------------------------------------

static constexpr int secondsBetweenMissions = 3600;

// Where missions lead, and the chapters that must have been told for it.
struct Region {
    int no;  // the game's, for missions
    std::string_view monsters;
    int zureziz, zezad;
};
static constexpr Region regions[] = {{1, "F", -2, -1},  {2, "S", 2, -1},   {3, "M", 4, -1},
                                     {4, "T", 7, -1},   {5, "T2", 9, -1},  {6, "R", 11, -1},
                                     {7, "TD", 22, -1}, {8, "DD", 22, -1}, {9, "UD", 22, -1},
                                     {10, "R1", 22, 1}, {11, "R2", 22, 3}, {12, "R3", 22, 5}};

static std::vector<Region> openRegions(const Request& request) {
    std::vector<Region> open;
    for (const Region& region : regions)
        if (number(request["zurezizScenario"]) >= region.zureziz &&
            number(request["zezadScenario"]) >= region.zezad)
            open.push_back(region);
    if (open.empty()) open.push_back(regions[0]);
    return open;
}

static std::vector<int> monstersIn(const std::vector<Region>& open) {
    std::vector<int> found;
    for (const Json& monster : world::rows("monsters"))
        for (const Region& region : open)
            if (monster["MONSTER_FIELD"].string() == region.monsters)
                found.push_back(number(monster["MONSTER_NO"]));
    return found;
}

// The next missions of a kind. They become harder, and easy again.
static void addMissions(Json& guild, const std::string& type, const Request& request) {
    auto& all = guild["missions"].elements();
    std::erase_if(all, [&](const Json& mission) { return mission["type"].string() == type; });
    int64_t before = guild["begun"][type].integer();
    guild["begun"][type] = before + 1;
    int stars = static_cast<int>(before % 3) + 1;
    auto add = [&](int target, int total, int points, int rubies) {
        int64_t no = guild["lastMission"].integer() + 1;
        guild["lastMission"] = no;
        all.push_back(Json{{"r_no", no},
                           {"type", type},
                           {"typeNo", target},
                           {"curCnt", 0},
                           {"maxCnt", total},
                           {"clear", 0},
                           {"abandon", 0},
                           {"time", 0},
                           {"level", stars},
                           {"reward", points},
                           {"ruby", rubies}});
    };
    auto next = [&](const auto& choice) { return choice[static_cast<size_t>(before) % choice.size()]; };
    std::vector<Region> open = openRegions(request);
    constexpr int stones[] = {11, 12, 13, 14, 84, 87};
    if (type == "A") add(next(open).no, 2 * stars - 1, 1000 * stars, 30 * stars);
    if (type == "M") add(next(monstersIn(open)), 2 * stars - 1, 1000 * stars, 30 * stars);
    if (type == "R") add(1, 1, 0, 0);
    if (type == "I")
        for (int i = 0; i < 2 * stars; ++i) add(stones[i], 3 * stars, 300, 10);
}

// Also to somebody whose missions are of another time, or of another guild.
static Reply listMissions(const Request& request) {
    Json guild = guildOf(request["user_no"]);
    if (guild.isNull()) return Json{{"rs", 0}};
    Json data = Json::parse(request["DATA"]), outdated = Json::list();
    for (const Json& counted : data["MISSION"].elements()) {
        const auto& values = counted.elements();
        if (values.size() < 4) continue;
        std::string type = values[0].string();
        bool isKnown = false;
        for (Json& mission : guild["missions"].elements()) {
            if (mission["type"].string() != type || mission["typeNo"].integer() != values[1].integer() ||
                mission["maxCnt"].integer() != values[3].integer())
                continue;
            isKnown = true;
            int64_t count = std::min(values[2].integer(), mission["maxCnt"].integer());
            mission["curCnt"] = type == "I" ? count : std::max(count, mission["curCnt"].integer());
        }
        if (!isKnown) outdated.elements().push_back(type);
    }
    for (const char* type : {"I", "A", "M", "R"})
        if (std::ranges::none_of(guild["missions"].elements(),
                                 [&](const Json& mission) { return mission["type"].string() == type; }))
            addMissions(guild, type, request);
    saveGuild(guild);
    return Json{{"missionCount", guild["missionCount"].integer()},
                {"missionList", guild["missions"]},
                {"mt", outdated},
                {"guildData", Json{{"no", guild["no"]},
                                   {"lv", guild["level"]},
                                   {"name", guild["name"]},
                                   {"point", guild["points"]},
                                   {"rank", rankOf(guild)},
                                   {"member", membersOf(guild)},
                                   {"comment", guild["comment"]}}}};
}

static std::vector<Json*> missionsOf(Json& guild, const std::string& type) {
    std::vector<Json*> found;
    for (Json& mission : guild["missions"].elements())
        if (mission["type"].string() == type) found.push_back(&mission);
    return found;
}

static bool isWaitOver(Json& guild, const std::string& type) {
    auto missions = missionsOf(guild, type);
    return !missions.empty() && (*missions[0])["time"].integer() <= seconds();
}

static Reply checkWait(const Request& request) {
    Json guild = guildOf(request["user_no"]);
    return Json{{"rs", int{isWaitOver(guild, request["type"])}}};
}

static Reply complete(Json& guild, const std::string& type, const Request& request) {
    int64_t points = 0, rubies = 0;
    for (Json* mission : missionsOf(guild, type)) {
        bool isDone = type == "I" || (*mission)["curCnt"].integer() >= (*mission)["maxCnt"].integer();
        if ((*mission)["time"].integer() || !isDone) return Json{{"type", ""}};
        points += (*mission)["reward"].integer();
        rubies += (*mission)["ruby"].integer();
    }
    for (Json* mission : missionsOf(guild, type)) {
        (*mission)["clear"] = 1;
        (*mission)["time"] = seconds() + secondsBetweenMissions;
    }
    for (const Json& buf : world::rows("guild-buffs"))  // the third blessing is that of good bargains
        if (buf["BUF_NO"].string() == "3" && buf["BUF_LEVEL"].string() == request["bufLv"])
            rubies += rubies * number(buf["BUF_AMOUNT"]) / 100;
    guild["points"] = guild["points"].integer() + points;
    guild["week"] = guild["week"].integer() + points;
    guild["money"] = guild["money"].integer() + rubies;
    guild["missionCount"] = guild["missionCount"].integer() + 1;
    Json& given = guild["given"][request["user_no"]];
    given = given.integer() + points;
    bool isRaised = raiseLevel(guild);
    saveGuild(guild);
    return Json{{"type", type}, {"result", int{isRaised}}, {"ruby", rubies}, {"point", points}};
}

static Reply changeMission(const Request& request) {
    enum { GiveUp = 1, Complete, Shorten, Next };
    int what = number(request["state"]);
    Json guild = guildOf(request["user_no"]);
    constexpr const char* types[] = {"I", "A", "M", "R"};
    std::string type = request["type"];
    if (what == Shorten) type = types[std::clamp(number(request["missionType"]), 0, 3)];
    const Json refusal{{"type", ""}, {"refused", 1}};
    if (guild.isNull() || missionsOf(guild, type).empty()) return refusal;
    if (what == Complete) return complete(guild, type, request);
    if (what == Shorten && isWaitOver(guild, type)) return refusal;

    if (what == Next) {
        if (!isWaitOver(guild, type)) return Json{{"rs", 0}};
        addMissions(guild, type, request);
    }
    Json missions = Json::list();
    for (Json* mission : missionsOf(guild, type)) {
        if (what == GiveUp) {
            (*mission)["abandon"] = 1;
            (*mission)["time"] = seconds() + secondsBetweenMissions;
        }
        if (what == Shorten) (*mission)["time"] = (*mission)["time"].integer() - 600;
        missions.elements().push_back(*mission);
    }
    saveGuild(guild);
    return Json{{"type", type}, {"missionList", missions}};
}

// --- blessings and the shop -------------------------------------------------------------------------------

static Reply tellBufs(const Request& request) {
    return Json{{"bufList", bufsOf(guildOf(request["user_no"]))}};
}

static Reply sell(const Request& request) {
    Json guild = guildOf(request["user_no"]);
    int64_t count = number(request["item_count"]), money = guild["money"].integer();
    for (const Json& good : world::rows("guild-shop")) {
        if (good["ITEM_NO"].string() != request["item_no"] || guild.isNull() || count < 1 ||
            number(good["GUILD_LEVEL"]) > guild["level"].integer())
            continue;
        int64_t rubies = 0;  // in the good itself
        for (const Json& item : world::rows("items"))
            if (item["ITEM_NO"].string() == request["item_no"] && item["TYPE"].string() == "RUBY")
                rubies = std::stoll(item["D_RATE"].string());
        int64_t change = rubies ? rubies : -std::stoll(good["PRICE"].string()) * count;
        if (money + change < 0) break;
        guild["money"] = money + change;
        saveGuild(guild);
        return Json{{"rs", 1}, {"ruby", rubies}};
    }
    return Json{{"rs", -1}, {"money", money}};
}

// --- the board --------------------------------------------------------------------------------------------

static constexpr size_t postsOnPage = 8;

static void post(Json& guild, const std::string& name, const std::string& title, const std::string& text) {
    int64_t no = guild["lastPost"].integer() + 1;
    guild["lastPost"] = no;
    auto& posts = guild["posts"].elements();
    posts.insert(posts.begin(), Json{{"r_no", no},
                                     {"title", title},
                                     {"msg", text},
                                     {"name", name},
                                     {"date", date("%m-%d %H:%M")},
                                     {"at", seconds()}});
}

// Who writes the same once more hasn't heard that it is on the board.
static bool isNewest(const Json& guild, const std::string& name, const std::string& title,
                     const std::string& text) {
    const auto& posts = guild["posts"].elements();
    return !posts.empty() && posts[0]["name"].string() == name && posts[0]["title"].string() == title &&
           posts[0]["msg"].string() == text;
}

// In any language.
static size_t endOfFirstSentence(const std::string& line) {
    size_t first = std::string::npos;
    for (std::string_view mark : {"!", "?", ".", "！", "？", "。"})
        if (size_t at = line.find(mark); at != line.npos) first = std::min(first, at + mark.size());
    return first;
}

// Members write now and then, and sooner when somebody else has.
static void letMembersWrite(Json& guild, const Request& request) {
    constexpr int usually = 6 * 3600, soon = 20;
    constexpr size_t enough = 20;
    std::vector<Person> writers;
    for (auto& [user, grade] : guild["members"].members())
        if (auto person = byNumber(number(user)); person && !plays(user)) writers.push_back(*person);
    const auto& posts = std::as_const(guild)["posts"].elements();
    if (writers.empty() || posts.size() >= enough) return;
    bool isAnswer = !posts.empty() && posts[0]["name"].string() == nameOf(request);
    if (!posts.empty() && seconds() < posts[0]["at"].integer() + (isAnswer ? soon : usually)) return;

    const Person& writer = anyOf(writers);
    std::string line = say("board", request["lang"]);
    size_t end = endOfFirstSentence(line);
    if (end >= line.size()) return;
    size_t rest = line.find_first_not_of(' ', end);
    post(guild, writer.name, line.substr(0, end), rest == std::string::npos ? line : line.substr(rest));
}

static Reply tellPosts(Json& guild, const Request& request) {
    std::string before = guild.text();
    letMembersWrite(guild, request);
    if (guild.text() != before) saveGuild(guild);
    Json page = Json::list();
    const auto& posts = std::as_const(guild)["posts"].elements();
    size_t first = static_cast<size_t>(std::max(number(request["page"]), 0)) * postsOnPage;
    for (size_t i = first; i < std::min(first + postsOnPage, posts.size()); ++i)
        page.elements().push_back(posts[i]);
    Json reply{{"rs", 1}, {"boardList", page}, {"count", std::ssize(posts)}};
    const Json& notice = std::as_const(guild)["notice"];
    if (notice.isNull()) return reply;
    reply["result"] = 2;
    for (auto& [name, value] : notice.members()) reply[name] = value;
    return reply;
}

static Reply write(Json& guild, const Request& request) {
    const std::string &title = request["title"], &text = request["msg"];
    auto isBlank = [](const std::string& words) { return words.find_first_not_of(" \n") == words.npos; };
    if (isBlank(title) || isBlank(text)) return Json{{"rs", 3}};
    bool isMaster = guild["members"][request["user_no"]].integer() == Master;
    if (request["notice"] == "1" && isMaster)
        guild["notice"] =
            Json{{"title", title}, {"msg", text}, {"name", nameOf(request)}, {"date", date("%m-%d %H:%M")}};
    else if (!isNewest(guild, nameOf(request), title, text)) post(guild, nameOf(request), title, text);
    saveGuild(guild);
    return Json{{"rs", 0}};
}

static Reply takeDown(Json& guild, const Request& request) {
    bool isMaster = guild["members"][request["user_no"]].integer() == Master;
    if (request["r_no"] == "-1" && isMaster) guild.remove("notice");
    std::erase_if(guild["posts"].elements(), [&](const Json& post) {
        return std::to_string(post["r_no"].integer()) == request["r_no"] &&
               (isMaster || post["name"].string() == nameOf(request));
    });
    saveGuild(guild);
    return Json{{"rs", 1}};
}

static Reply board(const Request& request) {
    Json guild = guildOf(request["user_no"]);
    if (guild.isNull()) return Json{{"rs", request["status"] == "2" ? 1 : 0}};
    if (request["status"] == "2") return write(guild, request);
    if (request["status"] == "3") return takeDown(guild, request);
    return tellPosts(guild, request);
}

// --- the storehouse ---------------------------------------------------------------------------------------

static constexpr size_t shelfCount = 99, linesOnPage = 9;

static void note(Json& guild, const Request& request, bool isOut) {
    std::string line = nameOf(request) + " " + sentence(isOut ? "took" : "left") + " " +
                       request["item_count"] + " x " + request["item_name"];
    auto& log = guild["log"].elements();
    log.insert(log.begin(), Json{{"msg", line}, {"date", date("%m-%d %H:%M")}, {"flag", int{isOut}}});
}

static Reply putIn(Json& guild, const Request& request) {
    auto& shelves = guild["shelves"].elements();
    if (shelves.size() >= shelfCount) return Json{{"rs", 0}, {"rs2", 1}};
    int64_t tag = guild["lastShelf"].integer() + 1;
    shelves.push_back(Json{{"item_no", number(request["item_no"])},
                           {"item_count", number(request["item_count"])},
                           {"type", request["type"]},
                           {"tag", tag}});
    guild["lastShelf"] = tag;
    return Json{{"rs", 2}};
}

static Reply takeOut(Json& guild, const Request& request) {
    constexpr int taken = 0, gone = 1, tooFew = 2;
    auto& shelves = guild["shelves"].elements();
    auto shelf = std::ranges::find_if(shelves, [&](const Json& each) {
        return std::to_string(each["tag"].integer()) == request["item_tag"];
    });
    if (shelf == shelves.end()) return Json{{"rs", 3}, {"result", gone}};
    int64_t left = (*shelf)["item_count"].integer() - number(request["item_count"]);
    if (left < 0) return Json{{"rs", 3}, {"result", tooFew}};
    int64_t item = (*shelf)["item_no"].integer();
    if (left) (*shelf)["item_count"] = left;
    else shelves.erase(shelf);
    return Json{{"rs", 3}, {"result", taken}, {"item_no", item}};
}

static Reply storehouse(const Request& request) {
    Json guild = guildOf(request["user_no"]);
    if (guild.isNull()) return Json{{"rs", 0}, {"itemList", Json::list()}};
    bool isIn = request["status"] == "2", isOut = request["status"] == "3";
    int64_t money = guild["money"].integer();
    if ((!isIn && !isOut) || money < 1 || number(request["item_count"]) < 1) {
        Json reply{{"rs", 1}, {"itemList", Json::list(guild["shelves"].elements())}, {"money", money}};
        if ((isIn || isOut) && money < 1)
            reply["msg"] = sentence("The guild has no rubies left. Missions bring more.");
        return reply;
    }
    std::string before = guild["shelves"].text();
    Reply reply = isIn ? putIn(guild, request) : takeOut(guild, request);
    if (guild["shelves"].text() == before) return reply;
    guild["money"] = money - 1;
    note(guild, request, isOut);
    saveGuild(guild);
    return reply;
}

static Reply tellLog(const Request& request) {
    Json guild = guildOf(request["user_no"]), page = Json::list();
    const auto& log = std::as_const(guild)["log"].elements();
    size_t first = static_cast<size_t>(std::max(number(request["page"]), 0)) * linesOnPage;
    for (size_t i = first; i < std::min(first + linesOnPage, log.size()); ++i)
        page.elements().push_back(log[i]);
    return Json{{"logList", page}, {"count", std::ssize(log)}};
}

static const Route routes[] = {
    {"guild/mission_manage.php", listMissions},
    {"guild/checkMission.php", checkWait},
    {"guild/mission_complete_abandon.php", changeMission},
    {"guild/loadBufData.php", tellBufs},
    {"guild/buy_item.php", sell},
    {"guild/load_board.php", board},
    {"guild/storage_info.php", storehouse},
    {"guild/load_storage_log.php", tellLog},
};

}  // namespace server
