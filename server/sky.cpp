#include "server/sky.h"

#include "server/clock.h"
#include "server/people.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <cstdlib>

// The castle in the sky: tickets that players give to others, some each day.
//
// "sky" in the store: "day", the last on which the player gave any; "today", how many; "given", the codes.
namespace server {

static constexpr int ticketsADay = 3;

static Json skyOf(const Request& request) {
    Json sky = store::load("sky", request["user_no"]);
    if (sky["day"].integer() != today()) sky["today"] = 0;
    sky["day"] = today();
    return sky;
}

static Reply giveTicket(const Request& request) {
    auto answer = [](int code) { return Json{{"r", code}}; };
    auto receiver = byCode(request["code"]);
    if (!receiver) return answer(-2);
    if (std::to_string(receiver->no) == request["user_no"]) return answer(-1);
    Json sky = skyOf(request);
    auto& given = sky["given"].elements();
    if (std::ranges::any_of(given, [&](const Json& code) { return code.string() == receiver->code; }))
        return answer(-3);
    int64_t before = sky["today"].integer();
    if (before >= ticketsADay) return answer(-4);
    given.push_back(receiver->code);
    sky["today"] = before + 1;
    store::save("sky", request["user_no"], sky);
    return Json{{"r", 1}, {"cnt", before}};
}

int64_t ticketsToday(const Request& request) { return skyOf(request)["today"].integer(); }

static const Route routes[] = {{"sky/give_ticket.php", giveTicket}};

}  // namespace server
