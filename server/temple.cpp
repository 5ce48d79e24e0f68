#include "server/luck.h"
#include "server/people.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <cstdlib>

// The temple below the sea: pieces of its eggs become codes to give away, and five of them an egg.
namespace server {

static Reply makeCode(const Request& request) {
    std::string code = newCode();
    Json piece{{"egg", request["eggNo"]}, {"piece", request["pieceNo"]}};
    store::save("piece code", code, piece);
    return Json{
        {"eggNo", number(request["eggNo"])}, {"pieceNo", number(request["pieceNo"])}, {"cardCode", code}};
}

static Reply checkCodes(const Request& request) {
    Json rows = Json::list();
    for (const Json& code : Json::parse(request["codeData"])["EGG_CODE"].elements()) {
        bool isUsed = !store::load("used card code", code.string()).isNull();
        rows.elements().push_back(Json{{"used", isUsed ? 1 : 0}});
    }
    return rows;
}

static Reply combine(const Request& request) {
    constexpr int dragons[] = {153, 151, 152, 149, 154, 150};
    int egg = number(request["eggNo"]);
    return Json{{"eggNo", egg >= 1 && egg <= 6 ? dragons[egg - 1] : -1}};
}

// --- the quiz ---------------------------------------------------------------------------------------------

static Reply addScore(const Request& request) {
    Json scores = store::load("temple", "scores");
    Json& best = scores[request["user_no"]];
    best = std::max<int64_t>(best.integer(), number(request["rankPoint"]));
    store::save("temple", "scores", scores);
    return Json{{"point", 1}};
}

// One more than the game shows.
static Reply rankScores(const Request&) {
    constexpr int64_t most = 96400, step = 8700;
    constexpr size_t places = 11;
    std::vector<std::pair<int64_t, Person>> ranking;
    for (const auto& [user, score] : store::load("temple", "scores").members())
        if (auto player = byNumber(number(user))) ranking.emplace_back(score.integer(), *player);
    int64_t score = most;
    for (const Person& person : people()) {
        if (score <= 0) break;
        ranking.emplace_back(score, person);
        score -= step;
    }
    std::ranges::stable_sort(ranking, [](auto& one, auto& other) { return one.first > other.first; });
    ranking.resize(std::min(ranking.size(), places));
    Json rows = Json::list();
    for (const auto& [points, person] : ranking)
        rows.elements().push_back(Json{{"userNo", person.no}, {"nick", person.name}, {"point", points}});
    return Json{{"rankList", rows}};
}

static const Route routes[] = {{"temple/temple_updateEggPieceCode.php", makeCode},
                               {"temple/temple_checkEggCode.php", checkCodes},
                               {"temple/temple_combineEggPiece.php", combine},
                               {"temple/temple_minigameRank.php", rankScores},
                               {"temple/temple_updateUserRank.php", addScore}};

}  // namespace server
