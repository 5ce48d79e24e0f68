#include "server/luck.h"
#include "server/route.h"
#include "server/world.h"

#include <cstdlib>

// The palace of spirits: which one follows a call.
namespace server {

static int numberOf(const Json& row, const char* column) { return std::atoi(row[column].string().c_str()); }

// A new spirit of this degree, and of this element unless that is -1.
static Json draw(int degree, int element = -1) {
    std::vector<Json> kinds;
    for (const Json& row : world::rows("spirits"))
        if (numberOf(row, "S_DEGREE") == degree && (element < 0 || numberOf(row, "S_ELENO") == element))
            kinds.push_back(row);
    if (kinds.empty()) return {};
    const Json& kind = kinds[static_cast<size_t>(roll(static_cast<int>(kinds.size())))];
    std::vector<Json> passives;  // one or two different ones
    int first = roll(6), second = (first + 1 + roll(5)) % 6;
    passives.push_back(Json::list({first + 1, 1 + roll(5 * degree)}));
    if (roll(2)) passives.push_back(Json::list({second + 1, 1 + roll(5 * degree)}));
    return {{"s_no", numberOf(kind, "S_NO")},
            {"degree", degree},
            {"element", numberOf(kind, "S_ELENO")},
            {"lv", 1},
            {"exp", 0},
            {"turncount", 7},
            {"health", 100},
            {"damage", numberOf(kind, "S_DAMAGE")},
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

static const Route routes[] = {{"spirit/spirit_pull.php", pull}};

}  // namespace server
