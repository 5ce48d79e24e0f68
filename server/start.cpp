#include "server/route.h"
#include "server/world.h"

// What the game asks for when it starts.
namespace server {

// The catalogue of the game. No event is on.
static Reply dataSet(const Request& request) {
    Json reply{
        {"result", 1},
        {"currentTime", std::to_string(static_cast<int64_t>(now()))},
        {"event", 0},
        {"eventRate", 0},
        {"event_buf", 1},
        {"exp2Event", 1},
        {"xmasEvent", 0},
        {"newYearEvent", false},
        {"showGame", 1},
        {"raid", 0},
        {"raidlist", Json::list()},
        {"noticeList", Json::list()},
    };
    Json catalogue = world::catalogue(request["lang"]);
    for (const auto& [member, rows] : catalogue.members()) reply[member] = rows;
    return reply;
}

// The world itself gives no rewards: who reports some has had them from a test or a script.
static Reply takeReport(const Request&) { return Json{{"result", 1}}; }

static const Route routes[] = {
    {"data_set_v2.php", dataSet},
    {"update_reward_v2.php", takeReport},
};

}  // namespace server
