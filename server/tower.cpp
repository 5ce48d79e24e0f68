#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <cstdlib>

// The tower beside the castle in the sky.
//
// "rubies" in the store: "count", what the player has won and the guild's shop takes.
namespace server {

// Three chests held prizes, and the game tells which one was won. Rubies are counted here alone.
static Reply noteReward(const Request& request) {
    constexpr int rubies = 3, most = 20;
    if (std::atoi(request["type"].c_str()) == rubies) {
        Json purse = store::load("rubies", request["user_no"]);
        int won = std::clamp(std::atoi(request["amount"].c_str()), 0, most);
        purse["count"] = purse["count"].integer() + won;
        if (!store::save("rubies", request["user_no"], purse)) return {.status = 500};
    }
    return Json{{"r", 1}};
}

static const Route routes[] = {{"tower/updateReward.php", noteReward}};

}  // namespace server
