#include "server/clock.h"
#include "server/events.h"
#include "server/raids.h"
#include "server/receipts.h"
#include "server/route.h"
#include "server/store.h"
#include "server/war.h"
#include "server/world.h"

#include <mutex>
#include <set>

// What the game asks for when it starts.
namespace server {

// --- new pictures -----------------------------------------------------------------------------------------

static std::mutex packsLock;
static std::set<int> packs;

static std::string packPath(int number) { return "web/packs/" + std::to_string(number) + ".zip"; }

void offerPack(int number, std::string archive) {
    reply(packPath(number), Reply{.body = std::move(archive), .pause = 1});
    std::lock_guard guard(packsLock);
    packs.insert(number);
}

static Json packsAfter(int number) {
    std::lock_guard guard(packsLock);
    Json list = Json::list();
    for (auto pack = packs.upper_bound(number); pack != packs.end(); ++pack)
        list.elements().push_back(Json{{"no", *pack}, {"url", address() + packPath(*pack)}});
    return list;
}

// ----------------------------------------------------------------------------------------------------------

// Since when the sample world is as it is now, in the server's time.
static int64_t worldSince() {
    int64_t changed = world::changedAt();
    Json known = store::load("world", "state");
    if (known["changed"].integer() != changed) {
        known = Json{{"changed", changed}, {"since", seconds()}};
        store::save("world", "state", known);
    }
    return known["since"].integer();
}

// Older apps don't take all of it.
static bool knowsWorld(const Request& request) {
    return std::atoll(request["update"].c_str()) >= worldSince() &&
           request["beforeUpdVersion"] == request["version"];
}

void addGifts(Json& reply, const Json& goingOn, const std::string& user, bool signsIn) {
    std::vector<Json> rewards = giftsFor(user);  // their numbers are lower
    for (const Json& row : goingOn["rewards"].elements()) rewards.push_back(row);
    Json welcome = goingOn["sleepItems"];
    if (int64_t since = number(user) > 0 ? lastReturn(user) : 0)
        for (Json& row : welcome.elements()) row["since"] = since;  // another return, another present
    const Json gifts{
        {"rewards", Json::list(rewards)}, {"sleepItems", welcome}, {"speReds", goingOn["speReds"]}};
    for (auto& [list, all] : gifts.members()) {
        if (signsIn && list == "speReds") continue;  // the game takes those only when it starts
        Json rows = number(user) > 0 ? offered(user, list, all) : Json();
        reply.remove(list);
        if (!rows.isNull()) reply[list] = rows;
    }
    reply["rewardtime"] = goingOn["rewardtime"].integer(seconds());
}

// What goes on, and the catalogue of the game unless the player has it.
static Reply dataSet(const Request& request) {
    Json player = store::load("player", request["user_no"]);
    Json reply{
        {"result", 1},
        {"currentTime", std::to_string(seconds())},
        {"showGame", 1},
        {"itemTOcode", 1},
        {"keys", isPlain() ? 0 : 1},
        {"pushStatus", player["push"].integer(1)},
        {"noticeList", Json::list()},
        {"resources", packsAfter(number(request["res_ver"]))},
        {"raidlist", raidsOf(request["user_no"])},
    };
    Json goingOn = events(request["lang"]);
    for (const auto& [member, value] : goingOn.members()) reply[member] = value;
    if (hasSpun(request["user_no"])) reply.remove("threeYearEvent");
    tellOfWar(reply, request["user_no"]);
    addGifts(reply, goingOn, request["user_no"]);
    if (knowsWorld(request)) return reply;
    Json catalogue = world::catalogue(request["lang"]);
    for (const auto& [member, rows] : catalogue.members()) reply[member] = rows;
    return reply;
}

static Reply hearOfRewards(const Request& request) {
    takeReport(request["user_no"], std::atoll(request["r_no"].c_str()));
    return Json{{"result", 1}};
}

// The maker's other games, and this one.
static Reply gameList(const Request&) {
    return Json::list({Json{{"no", 1},
                            {"name", "Wyrmhollow"},
                            {"cnt", 0},
                            {"id", "com.parvolen.game"},
                            {"img", ""},
                            {"url", ""},
                            {"new", 0}},
                       Json{{"no", 2},
                            {"name", "Eggling Farm"},
                            {"cnt", 5},
                            {"id", "com.parvolen.farm"},
                            {"img", address() + "web/app/app_eggs.png"},
                            {"url", "https://example.com/apps?id=com.parvolen.farm"},
                            {"new", 1}},
                       Json{{"no", 3},
                            {"name", "Reef Riders"},
                            {"cnt", 3},
                            {"id", "com.parvolen.reef"},
                            {"img", address() + "web/app/app_reef.png"},
                            {"url", "https://example.com/apps?id=com.parvolen.reef"},
                            {"new", 0}}});
}

static Reply takeAnswers(const Request&) { return Json{{"rs", 1}, {"dia", 5}}; }

static const Route routes[] = {
    {"data_set_v2.php", dataSet},
    {"update_reward_v2.php", hearOfRewards},
    {"web/app/game_list.php", gameList},
    {"event/questionnaire.php", takeAnswers},
};

}  // namespace server
