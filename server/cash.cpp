#include "server/events.h"
#include "server/luck.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>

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
    store::save("doubled", playerOf(request), Json{{"cnt", request["cnt"]}});
    return Json{{"rs", 1}};
}

static Reply gift(const Request& request) {
    store::save("gift", std::to_string(store::names("gift").size() + 1),
                Json{{"from", request["nick"]},
                     {"to", request["friendNo"]},
                     {"diamonds", number(request["cashCode"]) + number(request["bonusCash"])}});
    return Json{{"rs", 1}};
}

std::vector<Json> giftsFor(const std::string& user) {
    std::vector<Json> list;
    for (size_t no = 1; no <= store::names("gift").size(); ++no) {
        const Json gift = store::load("gift", std::to_string(no));
        if (gift["to"].string() != user) continue;
        list.push_back(Json{{"r_no", no},
                            {"rewardType", "cash"},
                            {"itemType", "dia"},
                            {"itemCnt", gift["diamonds"]},
                            {"comment", gift["from"]}});
    }
    return list;
}

// The payment service MyCard: what was paid stands in the transaction.
static Reply completePayment(const Request& request) {
    static constexpr std::pair<std::string_view, int> prices[] = {
        {"gem25_3", 50},    {"gem70_3", 150},    {"gem200_3", 300},   {"gem240_3", 350},
        {"gem270_3", 400},  {"gem310_3", 450},   {"gem345_3", 500},   {"gem710_3", 1000},
        {"gem825_3", 1150}, {"gem1465_3", 2000}, {"gem2250_3", 3000}, {"gem3800_3", 5000}};
    std::string transaction = request["CP_TxID"], product = transaction.substr(0, transaction.find('-'));
    auto price = std::ranges::find(prices, product, [](auto& one) { return one.first; });
    if (price == std::end(prices)) return Json{{"ResultCode", 0}};
    return Json{{"ResultCode", 1}, {"amount", price->second}};
}

static Reply noted(const Request&) { return Json{{"rs", 1}}; }

// Percents of the gift draw.
static Reply giftChances(const Request&) { return Json{{"dr", 15}, {"gr", 45}}; }

bool hasSpun(const std::string& user) { return !store::load("spun", user).isNull(); }

// The anniversary's slot machine: a free spin, and as many as are paid for.
static Reply spin(const Request& request) {
    constexpr int amounts[] = {33333, 333333, 3333333, 33333333};
    const std::string user = playerOf(request);
    bool isPaid = request["dia"] == "1";
    if (!isPaid && hasSpun(user)) return refusal("You have had your free spin.");
    auto isDone = [&](int prize) {  // "check" says so of the prizes 2 to 4: "0|1|0"
        size_t at = 2 * static_cast<size_t>(prize - 2);
        return prize >= 2 && prize <= 4 && at < request["check"].size() && request["check"][at] == '1';
    };
    int prize = 1;
    do prize = 1 + roll(11);
    while (isDone(prize));
    // 33 and 333 diamonds are rare: on average a spin brings fewer than it costs.
    if ((prize == 6 && roll(10) != 0) || (prize == 7 && roll(100) != 0)) prize = 5;
    int gold = amounts[roll(100) < 85 ? 0 : 1];
    if (!isPaid) store::save("spun", user, Json{{"prize", prize}});
    return Json{{"result", isPaid ? 2 : 1}, {"gold", gold}, {"item", Json{{"itemNo", prize}}}};
}

static const Route routes[] = {
    {"cashEvent.php", offers},      {"cashEventDone.php", doubleUsed},
    {"social/givecash.php", gift},  {"social/givecash_mycard.php", gift},
    {"cash_log.php", noted},        {"web/mycard/mycard_complete.php", completePayment},
    {"eventRate.php", giftChances}, {"event/threeYearEvent.php", spin}};

}  // namespace server
