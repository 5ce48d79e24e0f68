#include "server/events.h"
#include "server/route.h"
#include "server/store.h"

// The shop for diamonds: which events run, and the gifts of players to each other.
namespace server {

static std::string playerOf(const Request& request) { return request["user_no"]; }

static Reply offers(const Request& request) {
    Json now = events()["cashEvent"];
    bool isUsed = !store::load("doubled", playerOf(request)).isNull();
    return Json{{"event", isUsed ? 0 : now["event"].integer()},
                {"event2", now["event2"].integer()},
                {"chooEvent", now["chooEvent"].integer()},
                {"xmasEvent", now["xmasEvent"].integer()}};
}

static Reply doubleUsed(const Request& request) {
    return Json{{"rs", store::save("doubled", playerOf(request), Json{{"cnt", request["cnt"]}}) ? 1 : 0}};
}

// A gift that comes again because its answer got lost is the same gift.
static Reply gift(const Request& request) {
    if (store::load("gift", request["key"]).isNull())
        store::save(
            "gift", request["key"],
            Json{{"from", request["nick"]}, {"to", request["friendNo"]}, {"diamonds", request["cashCode"]}});
    return Json{{"rs", 1}};
}

// Percents of the gift draw.
static Reply giftChances(const Request&) { return Json{{"dr", 15}, {"gr", 45}}; }

static const Route routes[] = {{"cashEvent.php", offers},
                               {"cashEventDone.php", doubleUsed},
                               {"social/givecash.php", gift},
                               {"eventRate.php", giftChances}};

}  // namespace server
