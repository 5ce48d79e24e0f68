#include "server/luck.h"
#include "server/people.h"
#include "server/route.h"
#include "server/world.h"

#include <cstdlib>

// The palace of spirits: which one follows a call.
namespace server {

// A new spirit of this degree, and of this element unless that is -1.
static Json draw(int degree, int element = -1) {
    std::vector<Json> kinds;
    for (const Json& row : world::rows("spirits"))
        if (number(row["S_DEGREE"]) == degree && (element < 0 || number(row["S_ELENO"]) == element))
            kinds.push_back(row);
    if (kinds.empty()) return {};
    const Json& kind = anyOf(kinds);
    std::vector<Json> passives;  // one or two different ones
    int first = roll(6), second = (first + 1 + roll(5)) % 6;
    passives.push_back(Json::list({first + 1, 1 + roll(5 * degree)}));
    if (roll(2)) passives.push_back(Json::list({second + 1, 1 + roll(5 * degree)}));
    return {{"s_no", number(kind["S_NO"])},
            {"degree", degree},
            {"element", number(kind["S_ELENO"])},
            {"lv", 1},
            {"exp", 0},
            {"turncount", 7},
            {"health", 100},
            {"damage", number(kind["S_DAMAGE"])},
            {"en_count", 1},
            {"en_exp", 0},
            {"cost", 50},
            {"dragon_tag", -1},
            {"skilltype", roll(8)},
            {"pasive_info", Json::list(passives)}};
}

static Reply pull(const Request& request) {
    struct Chance {
        const char* way;
        int degree, percent;  // of the higher one, which is the next
    };
    static constexpr Chance chances[] = {{"1", 1, 25}, {"2", 2, 35}};
    for (const Chance& chance : chances)
        if (request["way"] == chance.way)
            return Json{{"result", 1}, {"spirit", draw(chance.degree + (roll(100) < chance.percent))}};
    return Json{{"result", 0}};
}

// The two are found in the state that the game has just saved.
static Reply evolve(const Request& request) {
    enum { Key, No, Level, Exp, Degree, Element };
    const Json state = stateOf(request["user_no"]);
    std::vector<std::vector<Json>> pair;
    for (const char* field : {"sp_1", "sp_2"})
        for (const Json& row : state["SPIRITS"].elements()) {
            auto& spirit = row.elements();
            if (spirit.size() > Element && std::to_string(spirit[Key].integer()) == request[field])
                pair.push_back(spirit);
        }
    if (pair.size() != 2) return Json{{"r", 0}};
    for (auto part : {Degree, Element})
        if (pair[0][part].integer() != pair[1][part].integer()) return Json{{"r", 0}};
    Json spirit =
        draw(static_cast<int>(pair[0][Degree].integer()) + 1, static_cast<int>(pair[0][Element].integer()));
    return Json{{"r", spirit.isNull() ? 0 : 1}, {"spirit", spirit}};
}

static const Route routes[] = {{"spirit/spirit_pull.php", pull}, {"spirit/spirit_evolution.php", evolve}};

}  // namespace server
