#include "server/clock.h"
#include "server/fights.h"
#include "server/guilds.h"
#include "server/people.h"
#include "server/receipts.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <optional>
#include <sstream>

// The mine in the sky: twelve floors, the same for everybody. Each is built, then a giant sits on it, then
// guilds bid for its ore, round after round until none is left; and so on from the beginning. Others do their
// part at a steady pace, so that what they have given is reckoned from the time alone.
//
// A "mine" in the store, by the floor's number: "stage" ("C", "R", "N" or "D"), "since" when; "given", what
// those who play here have given since then: points or damage by user number, medals by the guild's; "ore"
// that is left; "holder", a guild's number. A "miner", by user number: "fights" left at the time "at", and
// the "rewards" that wait.
namespace server {

constexpr int floors = 12, hour = 3600;
constexpr int mostFights = 5, secondsForFight = 1800;
constexpr int spiritCoin = 401;

// --- how a floor stands -----------------------------------------------------------------------------------

namespace {

struct Floor {
    int no;
    std::string stage;
    int64_t since, ore, holder;
    Json given;

    bool isForGuilds() const { return stage == "N" || stage == "D"; }
    int boss() const { return no % 4 ? 119 + no % 4 : 124; }
    int64_t fullOre() const { return 800 + 100 * no; }
    int64_t duration() const { return hour * (isForGuilds() ? 4 : stage == "C" ? 24 : 12); }
    // What all do together: until it is built, until the giant falls, or in a round of bids.
    int64_t whole() const {
        return isForGuilds() ? 20 + 4 * no : stage == "C" ? 300 + 50 * no : 12000 + 1000 * no;
    }
    int64_t byPlayers() const {
        int64_t sum = 0;
        for (auto& [who, amount] : given.members()) sum += amount.integer();
        return sum;
    }
    int64_t byOthers(int64_t at) const {
        return whole() * std::clamp<int64_t>(at - since, 0, duration()) / duration();
    }
    int64_t left() const { return std::max<int64_t>(0, whole() - byPlayers() - byOthers(seconds())); }
    int64_t ends() const {
        return since + (isForGuilds() ? duration() : duration() * (whole() - byPlayers()) / whole());
    }
};

struct Score {
    int64_t no;
    std::string name;
    int64_t score;
};

}  // namespace

static Json stored(const Floor& floor) {
    return {{"stage", floor.stage},
            {"since", floor.since},
            {"given", floor.given},
            {"ore", floor.ore},
            {"holder", floor.holder}};
}

static void save(const Floor& floor) { store::save("mine", std::to_string(floor.no), stored(floor)); }

static std::string nameOf(const Floor& floor, int64_t no) {
    if (floor.isForGuilds()) return store::load("guild", std::to_string(no))["name"].string();
    auto player = byNumber(static_cast<int>(no));
    return player ? player->name : "";
}

// Who has done most since the stage began, the best first.
static std::vector<Score> scoresOf(const Floor& floor, int64_t at) {
    constexpr size_t others = 10;
    std::vector<Score> scores;
    if (floor.isForGuilds())
        for (const Json& guild : guilds()) {
            auto members = guild["members"].members();
            bool isPlayed = std::ranges::any_of(members, [](auto& member) { return plays(member.first); });
            if (!isPlayed) scores.push_back({guild["no"].integer(), guild["name"].string(), 0});
        }
    else
        for (const Person& person : people()) scores.push_back({person.no, person.name, 0});
    // Others each time, and the first of them does most.
    auto turn = static_cast<size_t>(floor.no * 5 + floor.since / hour) % std::max<size_t>(1, scores.size());
    std::rotate(scores.begin(), scores.begin() + static_cast<std::ptrdiff_t>(turn), scores.end());
    size_t taking = std::min(others, scores.size());
    auto shares = static_cast<int64_t>(taking * (taking + 1) / 2);
    for (size_t i = 0; i < taking; ++i)
        scores[i].score = floor.byOthers(at) * static_cast<int64_t>(taking - i) / shares;
    for (auto& [who, amount] : floor.given.members()) {
        int64_t no = std::atoll(who.c_str());
        auto known = std::ranges::find(scores, no, &Score::no);
        if (known == scores.end()) known = scores.insert(scores.begin(), {no, nameOf(floor, no), 0});
        known->score += amount.integer();
    }
    std::erase_if(scores, [](const Score& one) { return one.score == 0; });
    std::ranges::stable_sort(scores, std::greater(), &Score::score);
    return scores;
}

// --- time goes on -----------------------------------------------------------------------------------------

static void reward(const std::string& user, const Floor& floor, const char* kind, int64_t count, int64_t at) {
    if (!plays(user)) return;
    Json miner = store::load("miner", user);
    miner["rewards"].elements().push_back(
        Json{{"no", spiritCoin}, {"fn", floor.no}, {"type", kind}, {"cnt", count}, {"time", at}});
    store::save("miner", user, miner);
}

static void endBidding(Floor& floor, int64_t at) {
    std::vector<Score> scores = scoresOf(floor, at);
    floor.holder = scores.empty() ? 0 : scores.front().no;
    for (const Json& guild : guilds())
        if (guild["no"].integer() == floor.holder)
            for (auto& [user, grade] : guild["members"].members()) reward(user, floor, "V", 25, at);
    bool isEmpty = floor.ore == 0;
    floor.ore = std::max<int64_t>(0, floor.ore - floor.fullOre() / 20);
    floor.stage = isEmpty ? "C" : "D";
    if (isEmpty) floor.ore = floor.fullOre(), floor.holder = 0;
}

static void next(Floor& floor, int64_t at) {
    if (floor.isForGuilds()) {
        endBidding(floor, at);
    } else {
        bool isBuilt = floor.stage == "C";
        for (auto& [user, amount] : floor.given.members())
            reward(user, floor, isBuilt ? "C" : "R", 5 + 150 * amount.integer() / floor.whole(), at);
        floor.stage = isBuilt ? "R" : "N";
    }
    floor.since = at;
    floor.given = {};
}

// The first time, each floor is somewhere else.
static Floor firstState(int no) {
    struct State {
        const char* stage;
        int hours, ore;  // since when, and percent
    };
    static constexpr State states[] = {{"D", 1, 40}, {"C", 22, 100}, {"R", 8, 100}, {"N", 2, 100},
                                       {"D", 3, 70}, {"D", 2, 0},    {"R", 1, 100}, {"C", 10, 100},
                                       {"N", 1, 90}, {"D", 0, 20},   {"C", 4, 100}, {"D", 3, 55}};
    const State& state = states[no - 1];
    Floor floor{no, state.stage, seconds() - state.hours * hour - no * 60, 0, 0, {}};
    floor.ore = floor.fullOre() * state.ore / 100;
    if (floor.stage == "D") floor.holder = 1 + no % 7;
    return floor;
}

static Floor floorNo(int no) {
    constexpr int64_t longest = 30 * 24 * hour;  // who was away for longer finds other floors
    Json known = store::load("mine", std::to_string(no));
    Floor floor = firstState(no);
    if (!known.isNull() && seconds() - known["since"].integer() < longest)
        floor = {no,
                 known["stage"].string(),
                 known["since"].integer(),
                 known["ore"].integer(),
                 known["holder"].integer(),
                 known["given"]};
    while (floor.ends() <= seconds()) next(floor, floor.ends());
    if (stored(floor).text() != known.text()) save(floor);
    return floor;
}

// The floor that a request names, unless there is none.
static std::optional<Floor> floorOf(const Request& request) {
    int no = number(request["f_no"]);
    if (no < 1 || no > floors) return {};
    return floorNo(no);
}

// --- the player -------------------------------------------------------------------------------------------

static Json minerOf(const std::string& user) {
    Json miner = store::load("miner", user);
    int64_t fights = miner["fights"].integer(mostFights), since = miner["at"].integer(seconds());
    int64_t more = std::min<int64_t>((seconds() - since) / secondsForFight, mostFights - fights);
    miner["fights"] = fights + more;
    miner["at"] = fights + more == mostFights ? seconds() : since + more * secondsForFight;
    return miner;
}

// Whose number stands in a floor's ranking: the player's, or that of the guild.
static int64_t ownNumber(const Floor& floor, const std::string& user) {
    return floor.isForGuilds() ? guildWith("members", user)["no"].integer() : std::atoll(user.c_str());
}

static Json ownScore(const Floor& floor, const std::string& user, const std::vector<Score>& scores) {
    int64_t own = ownNumber(floor, user);
    auto place = std::ranges::find(scores, own, &Score::no);
    bool isThere = place != scores.end();
    Json mine{{"no", own},
              {"name", isThere ? place->name : guildWith("members", user)["name"].string()},
              {"rank", isThere ? place - scores.begin() + 1 : 0},
              {"score", isThere ? place->score : 0}};
    if (floor.isForGuilds()) mine["mLv"] = guildWith("members", user)["members"][user].integer();
    return mine;
}

// --- looking at the floors --------------------------------------------------------------------------------

static Json raidOf(const Floor& floor) {
    Fighter boss = giantOf(floor.boss());
    return {{"r_no", std::to_string(floor.boss())},
            {"hp", std::to_string(floor.left())},
            {"maxhp", std::to_string(floor.whole())},
            {"att", std::to_string(boss.att)},
            {"def", std::to_string(boss.def)}};
}

static Reply lobby(const Request& request) {
    const std::string& user = request["user_no"];
    std::vector<Json> all = guilds();
    Json rows = Json::list(), reply;
    for (int no = 1; no <= floors; ++no) {
        Floor floor = floorNo(no);
        auto holder =
            std::ranges::find_if(all, [&](const Json& one) { return one["no"].integer() == floor.holder; });
        Json row{{"f_no", no},
                 {"state", floor.stage},
                 {"name", floor.stage == "D" && holder != all.end() ? (*holder)["name"] : ""},
                 {"info", Json{{"t_mineral", std::to_string(floor.fullOre())},
                               {"c_mineral", std::to_string(floor.ore)},
                               {"dominate", std::to_string(floor.holder)}}}};
        if (floor.isForGuilds()) row["total"] = floor.byPlayers() + floor.byOthers(seconds());
        if (floor.stage == "R") row["raid"] = raidOf(floor);
        rows.elements().push_back(row);
    }
    reply["floorInfo"] = rows;
    if (Json guild = guildWith("members", user); !guild.isNull())
        reply["guild"] = Json{{"no", guild["no"]},
                              {"mLv", guild["members"][user]},
                              {"target", Json::list(guild["rally"].elements())}};
    Json miner = store::load("miner", user);
    if (miner["rewards"].elements().empty()) return reply;
    miner["rewards"] = offered(user, "mine", miner["rewards"]);
    if (!miner["rewards"].isNull()) reply["reward"] = miner["rewards"];
    store::save("miner", user, miner);
    return reply;
}

static Reply floorData(const Request& request) {
    constexpr size_t shown = 12;
    auto floor = floorOf(request);
    if (!floor) return Json{{"rs", 0}};
    const std::string& user = request["user_no"];
    std::vector<Score> scores = scoresOf(*floor, seconds());
    Json reply{{"fInfo", Json{{"state", floor->stage},
                              {"t_mineral", std::to_string(floor->fullOre())},
                              {"c_mineral", std::to_string(floor->ore)},
                              {"t_contri", std::to_string(floor->whole())},
                              {"c_contri", std::to_string(floor->left())},
                              {"dominate", std::to_string(floor->holder)},
                              {"sTime", floor->since},
                              {"eTime", floor->ends()}}},
               {"myInfo", ownScore(*floor, user, scores)}};
    if (floor->stage == "R") {
        Json miner = minerOf(user);
        bool isFull = miner["fights"].integer() == mostFights;
        reply["raid"] = raidOf(*floor);
        reply["stamina"] = miner["fights"];
        reply["time"] = isFull ? 0 : miner["at"].integer() + secondsForFight - seconds();
        return reply;
    }
    Json rows = Json::list();
    for (const Score& one : scores)
        if (rows.elements().size() < shown)
            rows.elements().push_back(Json{{"no", one.no},
                                           {"name", one.name},
                                           {"rank", std::ssize(rows.elements()) + 1},
                                           {"score", one.score}});
    reply["rankList"] = rows;
    return reply;
}

// --- doing something for one ------------------------------------------------------------------------------

static void add(Floor& floor, int64_t who, int64_t amount) {
    Json& given = floor.given[std::to_string(who)];
    given = given.integer() + amount;
}

static Reply contribute(const Request& request) {
    int64_t points = std::atoll(request["contribution"].c_str());
    auto floor = floorOf(request);
    if (!floor || floor->stage != "C" || points <= 0) return Json{{"rs", 0}};
    const std::string& user = request["user_no"];
    add(*floor, std::atoll(user.c_str()), std::min(points, floor->whole()));  // also what is too much counts
    Json reply{{"rs", 1},
               {"remain", floor->left()},
               {"myInfo", ownScore(*floor, user, scoresOf(*floor, seconds()))}};
    if (floor->left() == 0) {
        next(*floor, seconds());
        reply["raid"] = raidOf(*floor);
    }
    save(*floor);
    return reply;
}

static Reply bid(const Request& request) {
    int64_t medals = std::atoll(request["tender"].c_str());
    auto floor = floorOf(request);
    if (!floor || !floor->isForGuilds() || medals <= 0) return Json{{"rs", 0}};
    const std::string& user = request["user_no"];
    int64_t guild = ownNumber(*floor, user);
    if (!guild) return Json{{"rs", 0}};
    add(*floor, guild, medals);
    save(*floor);
    return Json{{"rs", 1}, {"myInfo", ownScore(*floor, user, scoresOf(*floor, seconds()))}};
}

static Reply fight(const Request& request) {
    auto floor = floorOf(request);
    const std::string& user = request["user_no"];
    Json miner = minerOf(user);
    if (!floor || floor->stage != "R" || miner["fights"].integer() < 1) return Json{{"rs", 0}};
    miner["fights"] = miner["fights"].integer() - 1;
    store::save("miner", user, miner);
    Side party;
    for (const char* place : {"1", "2", "3"}) party.push_back(readCursed(request, place));
    Fighter boss = giantOf(floor->boss());
    int before = boss.hp = static_cast<int>(floor->left());
    Json steps = partyFight(party, boss, Steps::OfEverybody);
    add(*floor, std::atoll(user.c_str()), before - boss.hp);
    if (!boss.stands()) next(*floor, seconds());
    save(*floor);
    return Json{{"rs", 1}, {"process", steps}};
}

static Reply saveRally(const Request& request) {
    constexpr size_t most = 5;
    const std::string& user = request["user_no"];
    Json guild = guildWith("members", user);
    if (guild["members"][user].integer() != 1) return Json{{"rs", 0}};
    Json points = Json::list();
    std::istringstream text(request["rally"]);
    for (std::string floor; std::getline(text, floor, '|');)
        if (points.elements().size() < most) points.elements().push_back(number(floor));
    guild["rally"] = points;
    store::save("guild", std::to_string(guild["no"].integer()), guild);
    return Json{{"rs", 1}};
}

static const Route routes[] = {
    {"mine/mineLobby.php", lobby},         {"mine/getFloorData.php", floorData},
    {"mine/contribution.php", contribute}, {"mine/tender.php", bid},
    {"mine/join_mine_raid.php", fight},    {"mine/saveRallyPoint.php", saveRally},
};

}  // namespace server
