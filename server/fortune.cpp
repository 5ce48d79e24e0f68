#include "server/route.h"
#include "server/store.h"
#include "server/world.h"

#include <cstdlib>

// The fortune teller's house: what the codes of cards stand for. Each is used once.
namespace server {

static Json prize(const Json& type, int number, int count) {
    return Json{{"reward", number}, {"reward_type", type}, {"cnt", count}};
}

// Null for a code that nobody knows. Presents hold codes for dragons (1000 and more) and for eggs (3000 and
// more); those of the table are for everybody.
static Json prizeOf(const std::string& code) {
    if (Json card = store::load("card code", code); !card.isNull()) {
        int no = number(card["dragonNo"]);
        bool isDragon = no > 1000 && no < 3000;
        return isDragon ? prize("Z", no, 1) : prize("E", no % 1000, 1);
    }
    if (Json piece = store::load("piece code", code); !piece.isNull())
        return prize("P", number(piece["egg"]), number(piece["piece"]));
    if (Json egg = store::load("item code", code); !egg.isNull()) return prize("E", number(egg["itemNo"]), 1);
    for (const Json& row : world::rows("card-codes"))
        if (row["CODE"].string() == code)
            return prize(row["TYPE"], number(row["NUMBER"]), number(row["COUNT"]));
    return {};
}

// Phones begin with small letters.
static std::string codeOf(const Request& request) {
    std::string code = request["code"];
    for (char& letter : code)
        if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter + 'A' - 'a');
    return code;
}

static Reply tryCode(const Request& request) {
    std::string code = codeOf(request);
    if (!store::load("used card code", code).isNull())
        return Json{{"msg", sentence("Somebody has used this code already.")}};
    Json found = prizeOf(code);
    return found.isNull() ? Json{{"msg", sentence("There is no such code.")}} : found;
}

static Reply useCode(const Request& request) {
    std::string code = codeOf(request);
    bool isFree = store::load("used card code", code).isNull() && !prizeOf(code).isNull();
    if (isFree) store::save("used card code", code, Json{{"by", request["user_no"]}});
    return Json{{"result", isFree ? 1 : 0}};
}

static Reply leaveCode(const Request&) { return Json{{"result", 1}}; }

static const Route routes[] = {{"card_code_v2.php", tryCode},
                               {"card_code_success_v2.php", useCode},
                               {"card_code_cancel_v2.php", leaveCode}};

}  // namespace server
