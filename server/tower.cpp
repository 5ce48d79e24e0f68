#include "server/clock.h"
#include "server/fights.h"
#include "server/guilds.h"
#include "server/route.h"
#include "server/sky.h"
#include "server/store.h"

#include <algorithm>
#include <cstdlib>

// The tower beside the castle in the sky. It begins anew each week, half a day after its last floor was won,
// or when the player pays for it.
//
// In the store, by user number: "tower", as the game asks for it: "cLevel", the floors that are open; "mNos",
// who was beaten on the second; "f3kills" and "f4kills"; "resetTime".
namespace server {

static constexpr int secondFloor = 2, thirdFloor = 3, fourthFloor = 4, lastFloor = 5;
static constexpr int64_t day = 86400;

static Json newTower() {
    return Json{{"cLevel", 0},
                {"mNos", Json::list()},
                {"f3kills", 0},
                {"f4kills", 0},
                {"resetTime", seconds() + 7 * day}};
}

static Reply tell(const Request& request, Json tower) {
    store::save("tower", request["user_no"], tower);
    tower["now"] = seconds();
    return tower;
}

// "flag" tells the game once that all has begun anew. Also the hub asks, which offers tickets.
static Reply checkTower(const Request& request) {
    Json tower = store::load("tower", request["user_no"]);
    bool isOver = !tower.isNull() && tower["resetTime"].integer() <= seconds();
    Reply reply = tell(request, tower.isNull() || isOver ? newTower() : tower);
    if (reply.status != 200) return reply;
    Json told = Json::parse(reply.body);
    told["flag"] = isOver ? 1 : 0;
    told["ticketCnt"] = ticketsToday(request);
    return told;
}

static Reply resetTower(const Request& request) { return tell(request, newTower()); }

// --- a floor ----------------------------------------------------------------------------------------------

static Reply joinFloor(const Request& request) {
    auto value = [&](const char* name) { return std::clamp(number(request[name]), 1, 999999); };
    Side party;
    for (const char* place : {"1", "2", "3"}) party.push_back(readCursed(request, place));
    Fighter monster{value("mHp"), value("mAtt"), value("mDef")};
    return Json{{"rs", 1}, {"process", partyFight(party, monster, Steps::OfEverybody)}};
}

// The key to the next floor lies in an empty room of the first; on the second one of them carries it; the
// others give it up after some defeats.
static Reply noteDefeat(const Request& request) {
    constexpr int carrier = 136, defeats = 3;
    Json tower = store::load("tower", request["user_no"]);
    int floor = number(request["f_no"]), monster = number(request["monsterNo"]);
    int64_t cleared = tower["cLevel"].integer();
    if (tower.isNull() || floor < 1 || floor > std::min<int64_t>(cleared + 1, lastFloor))
        return Json{{"clear", 0}};
    bool clears = floor == lastFloor || (floor == 1 && !request.has("monsterNo"));
    if (floor == secondFloor) {
        auto& beaten = tower["mNos"].elements();
        if (std::ranges::none_of(beaten, [=](const Json& one) { return one.integer() == monster; }))
            beaten.push_back(monster);
        clears = monster == carrier;
    }
    if (floor == thirdFloor || floor == fourthFloor) {
        const char* count = floor == thirdFloor ? "f3kills" : "f4kills";
        tower[count] = tower[count].integer() + 1;
        clears = tower[count].integer() >= defeats;
    }
    if (clears) tower["cLevel"] = std::max<int64_t>(cleared, floor);
    if (floor == lastFloor) tower["resetTime"] = std::min(tower["resetTime"].integer(), seconds() + day / 2);
    store::save("tower", request["user_no"], tower);
    return Json{{"clear", clears ? 1 : 0}};
}

// Three chests held prizes, and the game tells which one was won. Rubies belong to the player's guild, or
// wait until there is one.
static Reply noteReward(const Request& request) {
    constexpr int rubies = 3, most = 20;
    const std::string& user = request["user_no"];
    if (number(request["type"]) != rubies) return Json{{"r", 1}};
    int amount = std::clamp(number(request["amount"]), 0, most);
    if (Json guild = guildOf(user); !guild.isNull()) {
        guild["money"] = guild["money"].integer() + amount;
        saveGuild(guild);
    } else {
        store::save("rubies", user, Json{{"count", store::load("rubies", user)["count"].integer() + amount}});
    }
    return Json{{"r", 1}};
}

static const Route routes[] = {{"tower/checkMonsterStat.php", checkTower},
                               {"tower/resetTower.php", resetTower},
                               {"tower/join_floor.php", joinFloor},
                               {"tower/floor_defeat.php", noteDefeat},
                               {"tower/updateReward.php", noteReward}};

}  // namespace server
