#include "server/clock.h"
#include "server/route.h"

#include <cstdlib>

// The dragons' nest: the right time for it.
namespace server {

static Reply begin(const Request&) { return Json{{"result", 1}, {"time", seconds()}}; }

// The game lets a breeding be cut short only where this time is two minutes old, and so from its begin on.
static Reply check(const Request& request) {
    int64_t start = std::atoll(request["start_time"].c_str()),
            duration = request["special"] == "1" ? 21600 : 10800;
    bool isOver = seconds() - start >= duration;
    return Json{{"result", isOver ? 1 : -1}, {"time", start - 120}};
}

static const Route routes[] = {{"dragon_breed/breed_time.php", begin},
                               {"dragon_breed/breed_time_check.php", check}};

}  // namespace server
