#include "server/route.h"
#include "server/world.h"

// What the world map asks for.
namespace server {

static Reply tellTime(const Request&) { return Json{{"serverTime", static_cast<int64_t>(now())}}; }
static Reply noted(const Request&) { return Json{{"r", 1}}; }

static const Route routes[] = {
    {"war/send_serverTime.php", tellTime},
    {"war/update_war_result.php", noted},
};

}  // namespace server
