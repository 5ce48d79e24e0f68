#include "server/clock.h"
#include "server/fights.h"
#include "server/guilds.h"
#include "server/luck.h"
#include "server/route.h"

#include <algorithm>

// The war of the guilds. Each guild that others lead has a guardian; the player's chooses its own. A war is
// against one guild, and its guardian stays as weak as the last fight has left it, until the time is over.
//
// In the store, a guild has its "guardian", "pieces" to raise it, the "war" that it wages, "wars", what came
// of the last ones, and "beaten", since when each guild that it has beaten needs a rest.
namespace server {

constexpr int firstGuardian = 160, warSeconds = 21600;

static Json guardianOf(const Json& guild) {
    if (!guild["guardian"].isNull() || guild.isNull() || isPlayers(guild)) return guild["guardian"];
    int64_t no = guild["no"].integer();
    return Json{{"d_no", firstGuardian + no % 3}, {"lv", 1 + no % 5}, {"grade", 1 + no % 3}};
}

// Each level brings a tenth, each star as much as five levels.
static Fighter strengthOf(const Json& guardian) {
    auto value = [&](const char* name) { return static_cast<int>(guardian[name].integer()); };
    int tenths = 10 + value("lv") - 1 + 5 * (value("grade") - 1);
    Fighter fighter = monsterOf(value("d_no"));
    for (int* strength : {&fighter.hp, &fighter.att, &fighter.def}) *strength = *strength * tenths / 10;
    return fighter;
}

static Json rowOf(const Json& guild) {
    Json guardian = guardianOf(guild);
    Fighter strength = strengthOf(guardian);
    return {{"g_no", guild["no"]},         {"g_name", guild["name"]},
            {"g_lv", guild["level"]},      {"point", guild["points"].integer()},
            {"comment", guild["comment"]}, {"member", membersOf(guild)},
            {"rank", rankOf(guild)},       {"d_no", guardian["d_no"]},
            {"lv", guardian["lv"]},        {"grade", guardian["grade"]},
            {"hp", strength.hp},           {"att", strength.att},
            {"def", strength.def},         {"clear", 0}};
}

// As long as a war lasts, who was beaten can't be attacked again.
static bool isResting(const Json& guild, const Json& enemy) {
    const Json& since = guild["beaten"][std::to_string(enemy["no"].integer())];
    return !since.isNull() && seconds() < since.integer() + warSeconds;
}

static Json enemyFor(const Json& guild, const Json& enemy) {
    Json row = rowOf(enemy);
    if (isResting(guild, enemy)) row["clear"] = 2;
    return row;
}

// A guild that has dissolved is at war with nobody.
static Json* warOf(Json& guild) {
    Json& war = guild["war"];
    if (!war.isNull() &&
        (war["since"].integer() + warSeconds <= seconds() || guildNo(war["with"].integer()).isNull()))
        guild.remove("war");
    return guild["war"].isObject() ? &guild["war"] : nullptr;
}

static Reply tellWar(const Request& request) {
    Json own = guildOf(request["user_no"]), others = Json::list(), log = Json::list();
    if (own.isNull()) return Json{{"guildList", others}, {"myData", others}, {"logList", log}};
    for (const Json& guild : guilds()) {
        if (guardianOf(guild).isNull()) continue;
        others.elements().push_back(enemyFor(own, guild));
    }
    for (const Json& past : own["wars"].elements()) {
        Json other = guildNo(past["with"].integer());
        if (other.isNull()) continue;
        Json row = rowOf(other);
        row["type"] = past["type"];
        row["success"] = past["success"];
        log.elements().push_back(row);
    }
    Json reply{{"guildList", others},
               {"myData", Json::list()},
               {"logList", log},
               {"piece", own["pieces"].integer()},
               {"curTime", seconds()}};
    if (guardianOf(own).isNull()) return reply;
    Json row = rowOf(own);
    row["piece"] = own["pieces"].integer();
    if (const Json* war = warOf(own)) {
        Json enemy = rowOf(guildNo((*war)["with"].integer()));
        row["sTime"] = (*war)["since"];
        row["enemy_hp"] = (*war)["hp"];
        row["enemy_att"] = enemy["att"];
        row["enemy_def"] = enemy["def"];
        reply["enemyData"] = Json::list({enemy});
    }
    reply["myData"] = Json::list({row});
    return reply;
}

static Reply searchEnemies(const Request& request) {
    Json own = guildOf(request["user_no"]), found = Json::list();
    for (const Json& guild : guilds())
        if (guild["name"].string().find(request["name"]) != std::string::npos && !guardianOf(guild).isNull())
            found.elements().push_back(enemyFor(own, guild));
    return Json{{"rs", found.elements().empty() ? 2 : 1}, {"myData", found}};
}

static Reply setGuardian(const Request& request) {
    constexpr int piecesToBeginWith = 40;
    Json guild = guildOf(request["user_no"]);
    int choice = number(request["select_no"]);
    if (guild["members"][request["user_no"]].integer() != Master || !guild["guardian"].isNull())
        return Json{{"rs", 0}};
    guild["guardian"] = Json{{"d_no", firstGuardian + std::clamp(choice, 0, 2)}, {"lv", 1}, {"grade", 1}};
    guild["pieces"] = piecesToBeginWith;
    saveGuild(guild);
    return Json{{"rs", 1}};
}

static Reply raiseGuardian(const Request& request) {
    constexpr int highest = 5;
    Json guild = guildOf(request["user_no"]);
    Json guardian = guardianOf(guild);
    bool isLevel = request["status"] == "1";
    const char* what = isLevel ? "lv" : "grade";
    int64_t level = guardian["lv"].integer(), grade = guardian["grade"].integer();
    int64_t left = guild["pieces"].integer() - 10 * grade * (isLevel ? level : 1);
    bool canRise = guardian["d_no"].integer() && guardian[what].integer() < highest;
    if (!canRise || (!isLevel && level < highest)) return Json{{"result", 0}};
    if (left < 0) return Json{{"result", isLevel ? -1 : -2}};
    Fighter before = strengthOf(guardian);
    guardian[what] = guardian[what].integer() + 1;
    Fighter after = strengthOf(guardian);
    guild["guardian"] = guardian;
    guild["pieces"] = left;
    saveGuild(guild);
    return Json{{"result", isLevel ? 1 : 2}, {"state", isLevel ? 1 : 2},   {"dNo", guardian["d_no"]},
                {"lv", guardian["lv"]},      {"grade", guardian["grade"]}, {"hp", before.hp},
                {"hp2", after.hp},           {"att", before.att},          {"att2", after.att},
                {"def", before.def},         {"def2", after.def}};
}

static Side squadOf(const std::string& told) {
    Side squad;
    Json read = Json::parse(told);
    for (const Json& dragon : read["DRAGON"].elements()) {
        const auto& values = dragon.elements();
        if (values.size() < 11) continue;
        auto sum = [&](size_t first) {
            return static_cast<int>(values[first].integer() + values[first + 1].integer());
        };
        squad.push_back({.hp = sum(2),
                         .att = sum(4),
                         .def = sum(6),
                         .critical = static_cast<int>(values[8].integer()),
                         .dodge = static_cast<int>(values[9].integer()),
                         .element = values[10].string()});
    }
    return squad;
}

static void remember(Json& guild, int64_t enemy, const char* type, bool isWon) {
    auto& wars = guild["wars"].elements();
    wars.insert(wars.begin(), Json{{"with", enemy}, {"type", type}, {"success", int{isWon}}});
}

static Reply fightGuardian(const Request& request) {
    constexpr int price = 6, rubies = 40, points = 500, firstEgg = 211;
    Json guild = guildOf(request["user_no"]), enemy = guildNo(number(request["dg_no"]));
    Side squad = squadOf(request["arrStr"]);
    int64_t money = guild["money"].integer();
    if (guardianOf(guild).isNull() || guardianOf(enemy).isNull() || squad.empty() || money < price ||
        isResting(guild, enemy))
        return Json{{"process", Json::list()}};
    Fighter guardian = strengthOf(guardianOf(enemy));
    int full = guardian.hp;
    if (!warOf(guild)) guild["war"] = Json{{"with", enemy["no"]}, {"since", seconds()}, {"hp", full}};
    if (guild["war"]["with"].integer() != enemy["no"].integer()) return Json{{"process", Json::list()}};
    guardian.hp = static_cast<int>(guild["war"]["hp"].integer());

    Json reply{{"process", squadFight(squad, guardian)}, {"originHp", full}};
    guild["war"]["hp"] = guardian.hp;
    guild["money"] = money - price;
    remember(guild, enemy["no"].integer(), "att", !guardian.stands());
    if (!guardian.stands()) {
        int pieces = 10 + roll(20);
        guild.remove("war");
        guild["beaten"][std::to_string(enemy["no"].integer())] = seconds();
        guild["pieces"] = guild["pieces"].integer() + pieces;
        guild["money"] = guild["money"].integer() + rubies;
        guild["points"] = guild["points"].integer() + points;
        raiseLevel(guild);
        remember(guild, enemy["no"].integer(), "def", roll(3) > 0);  // they try to pay it back
        for (auto [name, value] : {std::pair{"ruby", rubies}, std::pair{"point", points},
                                   std::pair{"piece", pieces}, std::pair{"dragonNo", firstEgg + roll(4)}})
            reply[name] = value;
    }
    saveGuild(guild);
    return reply;
}

static const Route routes[] = {
    {"guild/get_guardians_data.php", tellWar}, {"guild/get_search_info.php", searchEnemies},
    {"guild/set_guardian.php", setGuardian},   {"guild/upgrade_guardians_grade.php", raiseGuardian},
    {"guild/guild_fight.php", fightGuardian},
};

}  // namespace server
