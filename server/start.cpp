#include "server/route.h"

// What the game asks for when it starts.
namespace server {

// The catalogue of the game with its events, notices and rewards. Sections that are missing leave the
// client's own as they are.
static Reply dataSet(const Request&) {
    return Json{{"result", 1}, {"currentTime", std::to_string(static_cast<int64_t>(now()))}};
}

static const Route routes[] = {
    {"data_set_v2.php", dataSet},
};

}  // namespace server
