#include "server/people.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <cstdlib>

// Who has been deepest below the castle: the people of the sample world, and players once they have been
// there.
namespace server {

static constexpr size_t places = 8;

static Json rankDungeon(const Request& request) {
    Json levels = store::load("dungeon", "levels");
    if (request["state"] == "1") {
        Json& best = levels[request["nick"]];
        best = std::max<int64_t>(best.integer(), number(request["stage"]));
        store::save("dungeon", "levels", levels);
        return Json{{"result", 1}};
    }
    std::vector<std::pair<int64_t, std::string>> ranking;
    for (const auto& [nick, level] : levels.members()) ranking.emplace_back(level.integer(), nick);
    constexpr int deepest = 62, step = 7;
    int level = deepest;
    for (const Person& person : people()) {
        if (level <= 0) break;
        ranking.emplace_back(level, person.name);
        level -= step;
    }
    std::ranges::stable_sort(ranking, [](auto& one, auto& other) { return one.first > other.first; });
    ranking.resize(std::min(ranking.size(), places));
    Json rows = Json::list();
    for (const auto& [stage, nick] : ranking)
        rows.elements().push_back(Json{{"nick", nick}, {"stage", stage}});
    return rows;
}

static const Route routes[] = {{"dungeon_rank.php", rankDungeon}};

}  // namespace server
