#include "server/clock.h"
#include "server/events.h"
#include "server/luck.h"
#include "server/people.h"
#include "server/raids.h"
#include "server/receipts.h"
#include "server/route.h"
#include "server/store.h"
#include "server/war.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <algorithm>
#include <random>

// Accounts and players: the account service, all ways to sign in with the game's server, and the state that a
// player leaves there.
//
// An account is known by a key ("id/anna", "facebook/100001") and belongs to a player once that one has a
// nickname. What the account service has checked, it tells the game's server by the account's number "an".
namespace server {

// --- passwords --------------------------------------------------------------------------------------------

static std::string hashed(const std::string& password, const std::string& salt) {
    unsigned char hash[32];
    PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                      reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()),
                      10000, EVP_sha256(), sizeof hash, hash);
    OPENSSL_thread_stop();  // frees what it keeps for this thread, which never ends by itself
    std::string text;
    for (unsigned char byte : hash) text += std::to_string(byte) + '.';
    return text;
}

static void setPassword(Json& account, const std::string& password) {
    std::random_device random;
    account["salt"] = std::to_string(random()) + std::to_string(random());
    account["password"] = hashed(password, account["salt"].string());
}

static bool fits(const Json& account, const std::string& password) {
    return account["password"].string() == hashed(password, account["salt"].string());
}

// --- accounts and players ---------------------------------------------------------------------------------

static Json findAccount(const std::string& key) { return store::load("account", key); }

// The number of the account, which is made when there is none.
static std::string numberOf(const std::string& key, Json account = {}) {
    Json known = findAccount(key);
    if (!known["an"].isNull()) return known["an"].string();
    std::string number = std::to_string(store::names("account").size() + 1);
    account["an"] = number;
    store::save("account", key, account);
    store::save("account number", number, Json{{"key", key}});
    return number;
}

static std::string keyOf(const std::string& number) {
    return store::load("account number", number)["key"].string();
}

static int64_t playerOf(const std::string& key) { return findAccount(key)["player"].integer(); }

static void give(const std::string& key, int64_t player) {
    numberOf(key);
    Json account = findAccount(key);
    account["player"] = player;
    store::save("account", key, account);
    Json document = store::load("player", std::to_string(player));
    document["account"] = key;
    store::save("player", std::to_string(player), document);
}

// Each takes a number of its own, so that no other device can go on with the state.
static Json signIn(int64_t number, const Request& request) {
    Json player = store::load("player", std::to_string(number));
    player["saves"] = player["saves"].integer() + player["counted"].integer() + 1;
    player["counted"] = 0;
    player["move"] = "signed in";  // no log begins so
    player["saved"] = date("%Y-%m-%d %H:%M");
    store::save("player", std::to_string(number), player);
    Json reply{{"result", 1},
               {"NO", std::to_string(number)},
               {"Nick", player["nick"]},
               {"UserData", player["state"].string()},
               {"save_cnt", player["saves"].integer()},
               {"pushStatus", player["push"].integer(1)},
               {"raidlist", raidsOf(std::to_string(number))}};
    tellOfWar(reply, std::to_string(number));
    addGifts(reply, events(request["lang"]), std::to_string(number), true);
    return reply;
}

static bool isTaken(const std::string& nickname) {
    return !store::load("nickname", nickname).isNull() || !search(nickname).empty();
}

// Who signs up again didn't hear of the player that was made. One that was played with is nobody's new one.
static Json welcome(int64_t number) {
    Json player = store::load("player", std::to_string(number));
    if (!player["state"].string().empty()) return refusal("There is a player already. Please log in.");
    return {{"result", 1}, {"NO", std::to_string(number)}, {"Nick", player["nick"]}, {"pushStatus", 1}};
}

static Json makePlayer(const std::string& key, const std::string& nickname) {
    auto number = static_cast<int64_t>(1001 + store::names("player").size());
    store::save("nickname", nickname, Json{{"player", number}});
    store::save("player", std::to_string(number), Json{{"nick", nickname}, {"saves", 0}, {"state", ""}});
    give(key, number);
    return welcome(number);
}

static Json signUp(const std::string& key, const std::string& nickname) {
    if (int64_t player = playerOf(key)) return welcome(player);
    if (key.empty() || nickname.empty()) return refusal("Please choose a nickname.");
    if (isTaken(nickname)) return refusal("This nickname is already taken.");
    return makePlayer(key, nickname);
}

// --- the account service ----------------------------------------------------------------------------------

static Json accepted(const std::string& number) {
    return {{"rs", 0}, {"an", std::stoi(number)}, {"at", "token" + number}, {"sig", "signature" + number}};
}

static Reply memberLogin(const Request& request) {
    Json account = findAccount("id/" + request["id"]);
    if (account.isNull()) return Json{{"rs", 2}};
    if (!fits(account, request["pw"])) return Json{{"rs", 3}};
    return accepted(account["an"].string());
}

static Reply memberJoin(const Request& request) {
    std::string key = "id/" + request["ji"];
    if (Json account = findAccount(key); !account.isNull())  // perhaps made before, and not heard of
        return fits(account, request["jp"]) ? accepted(account["an"].string()) : Json{{"rs", 5}};
    if (!store::load("e-mail", request["em"]).isNull()) return Json{{"rs", 9}};
    store::save("e-mail", request["em"], Json{{"key", key}});
    Json account;
    setPassword(account, request["jp"]);
    return accepted(numberOf(key, account));
}

// A platform has said who it is.
static Reply memberPartner(const Request& request) {
    return accepted(numberOf(request["type"] + "/" + request["user"]));
}

static Reply takePhone(const Request&) { return Json{{"rs", 0}}; }

// --- the game's server ------------------------------------------------------------------------------------

// By what a request names its account: the field, and the first part of the key.
static constexpr std::pair<const char*, const char*> names[] = {{"an", ""},
                                                                {"PKID", "pellwick/"},
                                                                {"TOVRASID", "tovrastel/"},
                                                                {"user", "partner/"},
                                                                {"id", "publisher/"}};

static std::string keyOf(const Request& request) {
    for (auto [field, kind] : names)
        if (request.has(field)) return *kind ? kind + request[field] : keyOf(request[field]);
    return {};
}

static Reply enter(const Request& request) {
    std::string key = keyOf(request);
    if (int64_t player = playerOf(key)) return signIn(player, request);
    return Json{{"result", 2}};
}

static Reply join(const Request& request) { return signUp(keyOf(request), request["nick"]); }

// The publisher's accounts have a password of their own; those of platforms don't.
static Reply enterPublisher(const Request& request) {
    if (request.has("user")) return enter(request);
    Json account = findAccount(keyOf(request));
    if (account.isNull()) return Json{{"result", -1}, {"msg", sentence("There is no account with this ID.")}};
    if (!fits(account, request["pw"]))
        return Json{{"result", -1}, {"msg", sentence("The password isn't right.")}};
    return signIn(account["player"].integer(), request);
}

static Reply joinPublisher(const Request& request) {
    if (request.has("user")) return join(request);
    std::string key = keyOf(request), nickname = request["nick"];
    if (Json account = findAccount(key); !account.isNull()) {
        if (!fits(account, request["pw"])) return Json{{"result", 5}};
        return welcome(account["player"].integer());
    }
    if (nickname.empty()) {
        Json again{{"result", 2}};
        for (const char* field : {"id", "pw", "email", "CHNID", "enc"}) again[field] = request[field];
        return again;
    }
    if (isTaken(nickname)) return Json{{"result", 10}};
    Json account;
    setPassword(account, request["pw"]);
    numberOf(key, account);
    return makePlayer(key, nickname);
}

static Reply enterOld(const Request& request) {
    Json account = findAccount("old/" + request["ID"]);
    if (account.isNull()) return refusal("There is no account with this ID.");
    if (!fits(account, request["PW"])) return refusal("The password isn't right.");
    return signIn(account["player"].integer(), request);
}

static Reply joinOld(const Request& request) {
    std::string key = "old/" + request["ID"];
    if (Json account = findAccount(key); !account.isNull()) {
        if (!fits(account, request["PW"])) return refusal("This ID is already taken.");
        return signUp(key, request["NICK"]);
    }
    if (isTaken(request["NICK"])) return refusal("This nickname is already taken.");
    Json account;
    setPassword(account, request["PW"]);
    numberOf(key, account);
    return signUp(key, request["NICK"]);
}

static Reply link(const Request& request) {
    std::string key = keyOf(request), own = store::load("player", request["user_no"])["account"].string();
    int64_t player = std::atoll(request["user_no"].c_str()), owner = playerOf(key);
    if (owner && owner != player) return Json{{"result", 2}, {"id", ""}};
    if (own.starts_with("id/") && own != key) return Json{{"result", 2}, {"id", own.substr(3)}};
    give(key, player);
    return Json{{"result", 1}};
}

static Reply checkLinked(const Request& request) {
    std::string key = store::load("player", request["user_no"])["account"].string();
    return Json{{"result", 1}, {"an", number(findAccount(key)["an"])}};
}

// --- the state --------------------------------------------------------------------------------------------

static std::string firstMove(const Request& request) {
    Json log = Json::parse(request["LOGS2"]);
    const auto& rows = std::as_const(log)["LOGS2"].elements();
    return rows.empty() ? "" : rows[0].text();
}

// Only who has the newest state may follow it with the next. A game that didn't hear that its state was taken
// sends it again under the same number, with all that was done since: its movement log begins as it did then,
// or with anything where nothing had moved yet. "counted" are the numbers that were left out since.
static Reply upload(const Request& request) {
    Json player = store::load("player", request["user_no"]);
    int64_t number = std::atoll(request["saveCnt"].c_str()), saves = player["saves"].integer(),
            next = saves + 1 + player["counted"].integer();
    const Json state = Json::parse(request["DATA"]);
    bool isForKeys = !state["EXCHANGES"].isNull() || !state["RECEIPTS"].isNull();
    if (!state.isObject() || (isForKeys && isPlain())) return Json{{"r", 0}};
    std::string move = firstMove(request), last = player["move"].string();
    bool isAgain = number == saves && (last.empty() || move == last),
         isNext = number > saves && number <= next;
    if (!player.isNull() && !isAgain && !isNext) return Json{{"r", -1}, {"saveDate", player["saved"]}};
    player["state"] = request["DATA"];
    player["saves"] = number;
    player["counted"] = 0;
    player["move"] = move;
    player["saved"] = date("%Y-%m-%d %H:%M");
    store::save("player", request["user_no"], player);
    takeReceipts(request["user_no"], state);
    return Json{{"r", 1}};
}

// The game leaves a number out, unless it doesn't hear this answer.
static Reply countSave(const Request& request) {
    Json player = store::load("player", request["user_no"]);
    player["counted"] = player["counted"].integer() + 1;
    store::save("player", request["user_no"], player);
    return Json{{"r", 1}};
}

// --- what a player has besides ----------------------------------------------------------------------------

static Reply changeNickname(const Request& request) {
    std::string nickname = request["nick"];
    Json player = store::load("player", request["user_no"]);
    if (nickname.empty() || isTaken(nickname))
        return Json{{"r", 0}, {"msg", sentence("This nickname is already taken.")}};
    store::remove("nickname", player["nick"].string());
    store::save("nickname", nickname, Json{{"player", std::atoll(request["user_no"].c_str())}});
    player["nick"] = nickname;
    store::save("player", request["user_no"], player);
    return Json{{"r", 1}};
}

// For a card of that dragon, or one of the other things that codes stand for.
static Reply makeCardCode(const Request& request) {
    std::string code = newCode();
    store::save("card code", code, Json{{"dragonNo", request["dragonNo"]}});
    return Json{{"cardCode", code}};
}

// An item leaves the player's state, which comes along, and becomes a code.
static Reply takeState(const Request& request) {
    Reply taken = upload(request);
    return Json::parse(taken.body)["r"].integer() == 1 ? Reply() : taken;
}

static Reply makeCode(const Request& request) {
    std::string item = request["itemNo"], code = newCode();
    store::save("item code", code, Json{{"itemNo", item}});
    Json player = store::load("player", request["user_no"]);
    Json& codes = player["codes"][item];
    codes = codes.isNull() ? code : codes.string() + "|" + code;
    store::save("player", request["user_no"], player);
    return Json{{"r", 1}, {"dia", -10}, {"itemNo", number(item)}};
}

static Reply listCodes(const Request& request) {
    Json list = Json::list();
    const Json player = store::load("player", request["user_no"]);
    for (auto& [item, codes] : player["codes"].members()) {
        std::string text = codes.string();
        list.elements().push_back(Json{{"itemNo", number(item)},
                                       {"itemCode", text},
                                       {"count", std::count(text.begin(), text.end(), '|') + 1}});
    }
    return Json{{"rs", 1}, {"list", list}};
}

// Whether the player wants notices on the phone.
static Reply setPush(const Request& request) {
    Json player = store::load("player", request["user_no"]);
    if (player.isNull()) return Json{{"result", 0}};
    player["push"] = number(request["turnOn"]);
    store::save("player", request["user_no"], player);
    return Json{{"result", 1}};
}

static Reply thank(const Request& request) {
    if (request["check"] != "1") return Json{{"rs", 1}};
    return Json{{"rs", 1}, {"msg", sentence("We'll write when there is something to win.")}};
}

static const Route routes[] = {
    {"member/login/logging_process.hb", memberLogin},
    {"member/login/logging_process_etc.hb", memberPartner},
    {"member/join/register.hb", memberJoin},
    {"member/collect/tel.hb", takePhone},
    {"login_v3.php", enterOld},
    {"signup.php", joinOld},
    {"account/login_new.php", enter},
    {"account/signup_new.php", join},
    {"account/login_pk.php", enter},
    {"account/signup_pk.php", join},
    {"account/login_pol.php", enter},
    {"account/signup_pol.php", join},
    {"account/login_chn.php", enterPublisher},
    {"account/signup_chn.php", joinPublisher},
    {"account/link.php", link},
    {"account/check_linked.php", checkLinked},
    {"account/users_phone.php", thank},
    {"account/change_nick.php", changeNickname},
    {"upload_data_v4.php", upload},
    {"save_count.php", countSave},
    {"trade/item_to_code.php", makeCode, takeState},
    {"updateCardCode_V2.php", makeCardCode},
    {"trade/item_code_list.php", listCodes},
    {"pushSetting.php", setPush},
};

}  // namespace server
