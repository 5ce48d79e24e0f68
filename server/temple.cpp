#include "server/luck.h"
#include "server/route.h"
#include "server/store.h"

#include <cstdlib>

// The temple below the sea: pieces of its eggs become codes to give away, and five of them an egg.
namespace server {

static Reply makeCode(const Request& request) {
    std::string code = newCode();
    Json piece{{"egg", request["eggNo"]}, {"piece", request["pieceNo"]}};
    if (!store::save("piece code", code, piece)) return Json{{"eggNo", -1}};
    return Json{{"eggNo", std::atoi(request["eggNo"].c_str())},
                {"pieceNo", std::atoi(request["pieceNo"].c_str())},
                {"cardCode", code}};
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
    int egg = std::atoi(request["eggNo"].c_str());
    return Json{{"eggNo", egg >= 1 && egg <= 6 ? dragons[egg - 1] : -1}};
}

static const Route routes[] = {{"temple/temple_updateEggPieceCode.php", makeCode},
                               {"temple/temple_checkEggCode.php", checkCodes},
                               {"temple/temple_combineEggPiece.php", combine}};

}  // namespace server
