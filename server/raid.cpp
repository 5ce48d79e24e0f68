#include "server/clock.h"
#include "server/fights.h"
#include "server/guilds.h"
#include "server/luck.h"
#include "server/raids.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <optional>

// Bosses that many fight together. Who meets one in a field, or calls it, finds it for everybody who plays
// here. Other people hurt it at a steady pace, so that what they have done is reckoned from the time alone;
// without the players it gets away.
//
// Replies tell what the boss had when it was found, as "max_hp" in a fight's "monster" and "monster_max_hp"
// in "raidInfo": its bar is full with that.
//
// A "raid" in the store, by its number: "boss" with its number, its strength and "met", the hit points with
// which it was found; "since" when, "finder", a user number, and "players" by theirs: "fights", "damage", and
// "over" once it has left the player's list.
namespace server {

constexpr int duration = 2 * 3600, remembered = 600;  // so long after its end who was there hears of it
constexpr int mostRaids = 3;
constexpr int shares[] = {26, 20, 16, 11, 7}, ofOthers = 80;  // percent in the whole time, and their sum

// --- how a raid stands ------------------------------------------------------------------------------------

namespace {

struct Raider {
    Person person;
    int64_t fights, damage;

    int64_t points() const { return damage / 10 + 10 * fights; }
};

struct Raid {
    int no = 0, boss = 0;
    Fighter full;
    int64_t met = 0, since = 0, finder = 0;
    Json players{};

    int64_t timeLeft() const { return std::max<int64_t>(0, since + duration - seconds()); }
    // They had been at it before it was found, and go on.
    int64_t damageBy(int share) const {
        return (full.hp - met) * share / ofOthers + met * share * (duration - timeLeft()) / duration / 100;
    }
    int hpLeft() const {
        int64_t left = full.hp;
        for (int share : shares) left -= damageBy(share);
        for (auto& [user, done] : players.members()) left -= done["damage"].integer();
        return static_cast<int>(std::max<int64_t>(0, left));
    }
    bool goesOn() const { return timeLeft() > 0 && hpLeft() > 0; }
};

}  // namespace

static std::optional<Raid> raidNo(const std::string& no) {
    const Json known = store::load("raid", no);
    if (known.isNull()) return {};
    auto value = [&boss = known["boss"]](const char* name) { return static_cast<int>(boss[name].integer()); };
    return Raid{number(no),
                value("no"),
                {value("hp"), value("att"), value("def")},
                known["boss"]["met"].integer(value("hp")),
                known["since"].integer(),
                known["finder"].integer(),
                known["players"]};
}

static void save(const Raid& raid) {
    const Fighter& full = raid.full;
    store::save("raid", std::to_string(raid.no),
                Json{{"boss", Json{{"no", raid.boss},
                                   {"hp", full.hp},
                                   {"att", full.att},
                                   {"def", full.def},
                                   {"met", raid.met}}},
                     {"since", raid.since},
                     {"finder", raid.finder},
                     {"players", raid.players}});
}

// Who has done most comes first.
static std::vector<Raider> raidersOf(const Raid& raid) {
    std::vector<Raider> raiders;
    const std::vector<Person> others = people();
    size_t next = static_cast<size_t>(raid.no) * std::size(shares);
    for (int share : shares) {
        const Person& one = others.at(next++ % others.size());
        if (int64_t damage = raid.damageBy(share)) raiders.push_back({one, 1 + damage / 600, damage});
    }
    for (auto& [user, done] : raid.players.members())
        if (auto player = byNumber(number(user)); player && done["fights"].integer())
            raiders.push_back({*player, done["fights"].integer(), done["damage"].integer()});
    std::ranges::stable_sort(raiders, std::greater(), &Raider::points);
    return raiders;
}

// --- the player's -----------------------------------------------------------------------------------------

// What is over stays for who has taken part: with its reward for some days, without one for a moment.
static bool isListed(const Raid& raid, const std::string& user) {
    constexpr int claimable = 3 * secondsOfDay;
    const Json& own = raid.players[user];
    bool isRecent = seconds() < raid.since + duration + (raid.hpLeft() ? remembered : claimable);
    return own["over"].integer() == 0 && isRecent && (raid.goesOn() || own["fights"].integer() > 0);
}

Json raidsOf(const std::string& user) {
    Json list = Json::list();
    for (const std::string& name : store::names("raid"))
        if (auto raid = raidNo(name); raid && isListed(*raid, user))
            list.elements().push_back(Json{{"raidNo", raid->no},
                                           {"active", raid->players[user]["fights"].integer()},
                                           {"monster_no", raid->boss},
                                           {"monster_hp", raid->hpLeft()},
                                           {"time", raid->timeLeft()}});
    return list;
}

// --- fights -----------------------------------------------------------------------------------------------

static Json fight(Raid& raid, const Request& request) {
    constexpr int level = 30;
    Fighter dragon = readFighter(request), boss = raid.full;
    int before = boss.hp = raid.hpLeft();
    Json own = raid.players[request["user_no"]];
    int64_t fightsBefore = own["fights"].integer();
    Json monster{{"monster_no", raid.boss}, {"level", level},  {"hp", boss.hp},
                 {"max_hp", raid.met},      {"att", boss.att}, {"def", boss.def}};
    Json steps = raidFight(dragon, boss);
    Raider done{{}, fightsBefore + 1, own["damage"].integer() + before - boss.hp};
    own["fights"] = done.fights;
    own["damage"] = done.damage;
    raid.players[request["user_no"]] = own;
    save(raid);
    return {{"result", 1},
            {"raidno", raid.no},
            {"monster", monster},
            {"process", steps},
            {"active", fightsBefore},
            {"point", done.points()},
            {"damage", done.damage},
            {"raidlist", raidsOf(request["user_no"])}};
}

// No stronger than its finder can bear, so that some fights are enough for anybody.
static Raid bossFor(const Fighter& finder, int no) {
    constexpr int blows = 40;
    Fighter boss = monsterOf(no);
    int met = std::clamp(finder.att * blows, 1, boss.hp);
    boss.att = std::min(boss.att, finder.hp / 10);
    boss.def = std::min(boss.def, finder.att / 3);
    return {.boss = no, .full = boss, .met = met, .since = seconds()};
}

static int goingOn(const std::string& user) {
    int count = 0;
    for (const std::string& name : store::names("raid"))
        if (auto raid = raidNo(name)) count += raid->goesOn() && isListed(*raid, user);
    return count;
}

// Two scrolls call bosses of their own.
static Reply meet(const Request& request) {
    constexpr int bosses[] = {79, 114, 115, 116, 117, 118, 119};
    if (goingOn(request["user_no"]) >= mostRaids)
        return refusal("Three giants are enough. Beat one of them first!");
    int called = number(request["event"]);
    int boss = called == 445 ? 163 : called == 446 ? 164 : bosses[roll(std::size(bosses))];
    Raid raid = bossFor(readFighter(request), boss);
    raid.no = static_cast<int>(store::names("raid").size()) + 1;
    raid.finder = std::atoll(request["user_no"].c_str());
    return fight(raid, request);
}

static Reply challenge(const Request& request) {
    auto raid = raidNo(request["raid_no"]);
    if (!raid || !raid->goesOn()) return refusal("This raid is over.");
    return fight(*raid, request);
}

// --- its window -------------------------------------------------------------------------------------------

static Reply showRaid(const Request& request) {
    constexpr size_t shown = 5;
    const std::string& user = request["user_no"];
    auto raid = raidNo(request["raid_no"]);
    if (!raid) return Json{{"result", 0}};
    std::vector<Raider> raiders = raidersOf(*raid);
    Json rows = Json::list(), me{{"status", 0}, {"point", 0}, {"active", 0}};
    for (const Raider& raider : raiders) {
        Json row = rowFor(raider.person, Form::Raider);
        row["point"] = raider.points();
        row["active"] = raider.fights;
        if (rows.elements().size() < shown) rows.elements().push_back(row);
        if (std::to_string(raider.person.no) == user)
            me["point"] = raider.points(), me["active"] = raider.fights;
    }
    auto finder = byNumber(static_cast<int>(raid->finder));
    return Json{{"result", 1},
                {"raidInfo", Json{{"raid_no", raid->no},
                                  {"monster_no", raid->boss},
                                  {"monster_hp", raid->hpLeft()},
                                  {"monster_max_hp", raid->met},
                                  {"monster_att", raid->full.att},
                                  {"monster_def", raid->full.def},
                                  {"time", raid->timeLeft()},
                                  {"cnt", std::ssize(raiders)},
                                  {"nick", finder ? finder->name : ""}}},
                {"raidMe", me},
                {"raidUser", rows}};
}

// The raid whose reward the player may have; until it is closed, it may be asked for again.
static std::optional<Raid> rewarded(const Request& request) {
    auto raid = raidNo(request["raid_no"]);
    if (!raid || raid->hpLeft() > 0) return {};
    const Json& own = raid->players[request["user_no"]];
    return own["fights"].integer() > 0 && own["over"].integer() == 0 ? raid : std::nullopt;
}

// One thing for who has taken part, and one more each for the best three and the best.
static Reply countRewards(const Request& request) {
    auto raid = rewarded(request);
    if (!raid) return Json{{"result", -2}, {"msg", sentence("There is no reward left for this raid.")}};
    std::vector<Raider> raiders = raidersOf(*raid);
    auto place = std::ranges::find(raiders, number(request["user_no"]),
                                   [](const Raider& raider) { return raider.person.no; });
    return Json{{"result", 1}, {"itemCount", 1 + (place - raiders.begin() < 3) + (place == raiders.begin())}};
}

static Reply endRewards(const Request& request) {
    auto raid = rewarded(request);
    if (!raid) return Json{{"result", 0}};
    return Json{{"result", 1}, {"isRaidStart", std::to_string(raid->finder) == request["user_no"] ? 1 : 0}};
}

static Reply leave(const Request& request) {
    auto raid = raidNo(request["raid_no"]);
    if (!raid) return Json{{"result", 0}};
    raid->players[request["user_no"]]["over"] = 1;
    save(*raid);
    return Json{{"result", 1}, {"raidlist", raidsOf(request["user_no"])}};
}

static const Route routes[] = {
    {"raid/raid_start.php", meet},          {"raid/raid_challenge.php", challenge},
    {"raid/raid_detail_v2.php", showRaid},  {"raid/raid_item.php", countRewards},
    {"raid/raid_item_end.php", endRewards}, {"raid/raid_end.php", leave},
    {"raid/raid_giveup.php", leave},
};

}  // namespace server
