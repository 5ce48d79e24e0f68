#include "server/clock.h"
#include "server/fights.h"
#include "server/luck.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>

// The beast below the sky castle's palace. Ten dragons fight it, the player's and those of others who join.
//
// "slayer" in the store, by user number: "gauge", how far the seal is fed; "seal", when the beast can be seen
// again; "SPIRIT" and "DRAGON", the party that the player waits in, as replies tell it.
namespace server {

static constexpr int beast = 145;
static constexpr size_t places = 10;

static Json load(const Request& request) {
    Json own = store::load("slayer", request["user_no"]);
    return own.isNull() ? Json{{"gauge", 0}} : own;
}
static void save(const Request& request, const Json& own) { store::save("slayer", request["user_no"], own); }

static Reply tellBeast(const Request& request) {
    Json own = load(request);
    Json reply{{"result", 1}, {"user_slayer", Json{{"slayer_no", beast}, {"gauge", own["gauge"].integer()}}}};
    if (auto time = seconds(); own["seal"].integer() > time) {
        reply["is_seal"] = "Y";
        reply["seal_time"] = own["seal"].integer();
        reply["now_time"] = time;
    }
    return reply;
}

// --- who comes along --------------------------------------------------------------------------------------

static Json named(const Json& values, std::initializer_list<const char*> names) {
    Json object;
    size_t i = 0;
    for (const char* name : names)
        if (i < values.elements().size()) object[name] = values.elements()[i++];
    return object;
}

static Json partyOf(const Json& own) {
    return Json{{"EXIST", 1}, {"SPIRIT", own["SPIRIT"]}, {"DRAGON", own["DRAGON"]}};
}

static Reply join(const Request& request) {
    Json picks = Json::parse(request["arrStr"]), own = load(request);
    auto &spirits = picks["SPIRIT"].elements(), &dragons = picks["DRAGON"].elements();
    if (dragons.empty() || dragons.size() > places || spirits.size() != dragons.size()) return Json{{"r", 0}};
    own["SPIRIT"] = Json::list();
    own["DRAGON"] = Json::list();
    for (const Json& spirit : spirits)
        own["SPIRIT"].elements().push_back(
            named(spirit, {"key", "no", "lv", "ex", "degree", "eleno", "turn", "dmg", "enhance"}));
    for (const Json& dragon : dragons)
        own["DRAGON"].elements().push_back(
            named(dragon, {"no", "lv", "hp", "hp_add", "at", "at_add", "df", "df_add", "critical", "dodge",
                           "capsule", "element"}));
    save(request, own);
    return partyOf(own);
}

static void addOther(Json& own) {
    constexpr int strongEnough = 30, elements = 6;
    std::vector<Person> all = people();
    std::erase_if(all, [](const Person& person) { return person.dragons.front().level < strongEnough; });
    if (all.empty()) return;
    const Person::Dragon dragon = anyOf(all).dragons.front();
    own["DRAGON"].elements().push_back(Json{{"no", dragon.no},
                                            {"lv", dragon.level},
                                            {"hp", dragon.own.hp},
                                            {"hp_add", dragon.worn.hp},
                                            {"at", dragon.own.att},
                                            {"at_add", dragon.worn.att},
                                            {"df", dragon.own.def},
                                            {"df_add", dragon.worn.def},
                                            {"critical", dragon.worn.critical},
                                            {"dodge", dragon.worn.dodge},
                                            {"capsule", dragon.capsule},
                                            {"element", dragon.element}});
    own["SPIRIT"].elements().push_back(
        Json{{"no", 1}, {"lv", 5}, {"degree", 1 + roll(3)}, {"eleno", roll(elements)}});
}

// Two or three others join each time.
static Reply checkParty(const Request& request) {
    Json own = load(request);
    if (own["DRAGON"].elements().empty()) return Json{{"EXIST", 0}};
    for (int more = 2 + roll(2); more > 0 && own["DRAGON"].elements().size() < places; --more) addOther(own);
    save(request, own);
    return partyOf(own);
}

// --- the fight --------------------------------------------------------------------------------------------

static Reply fight(const Request& request) {
    auto value = [&](const char* name) { return std::clamp(number(request[name]), 1, 999999); };
    Json own = load(request);
    Side squad;
    for (const Json& dragon : own["DRAGON"].elements()) {
        auto sum = [&](const char* one, const char* other) {
            return std::clamp(static_cast<int>(dragon[one].integer() + dragon[other].integer()), 0, 99999);
        };
        squad.push_back({std::max(1, sum("hp", "hp_add")), sum("at", "at_add"), sum("df", "df_add"),
                         sum("critical", ""), sum("dodge", ""), dragon["element"].string()});
    }
    if (squad.size() != places) return Json{{"process", Json::list()}};
    Fighter giant{value("hp"), value("att"), value("def")};
    constexpr int blows = 100;  // by then one side has fallen, so nobody loses with dragons that still stand
    Json steps = squadFight(squad, giant, blows);
    own["won"] = giant.stands() ? 0 : 1;
    own["SPIRIT"] = Json::list();
    own["DRAGON"] = Json::list();
    save(request, own);
    return Json{{"process", steps}};
}

// Victories count once, and feed the seal until it closes for an hour.
static Reply report(const Request& request) {
    constexpr int fed = 30, full = 100, hour = 3600;
    Json own = load(request);
    bool isWon = own["won"].integer() != 0 && request["isWin"] == "1", isFull = false;
    own["won"] = 0;
    if (isWon) {
        int64_t gauge = own["gauge"].integer() + fed;
        isFull = gauge >= full;
        own["gauge"] = isFull ? fed : gauge;
        if (isFull) own["seal"] = seconds() + hour;
    }
    save(request, own);
    return Json{{"gauge_pull", isFull ? "Y" : "N"}};
}

static Reply checkSeal(const Request&) { return Json{{"r", 1}}; }

static const Route routes[] = {
    {"slayer/slayer_get_userslayer.php", tellBeast}, {"slayer/slayer_quick.php", join},
    {"slayer/slayer_check_quick.php", checkParty},   {"slayer/slayer_fight_v2.php", fight},
    {"slayer/slayer_after_fight.php", report},       {"slayer/slayer_check_seal.php", checkSeal}};

}  // namespace server
