#include "Classes/Session/LoginManager.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/MasterData.h"
#include "Classes/Session/RewardList.h"
#include "Classes/Session/StateSender.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/java/java.h"

LoginManager* LoginManager::getInstance() {
    static LoginManager* instance = new LoginManager;
    return instance;
}

// --- saving -----------------------------------------------------------------------------------------------

void LoginManager::save(std::function<void()> then, RequestOptions options) {
    StateSender::Upload upload{.options = std::move(options)};
    if (then) upload.taken = [then = std::move(then)](const Reply&) { then(); };
    StateSender::send(std::move(upload));
}

bool LoginManager::isUploadRefused() { return StateSender::isRefused(); }

void afterSave(Node* owner, std::function<void()> then, RequestOptions options) {
    if (options.failed) options.failed = whileAlive(owner, std::move(options.failed));
    LoginManager::save(whileAlive(owner, std::move(then)), std::move(options));
}

// --- signing out ------------------------------------------------------------------------------------------

void LoginManager::logout(bool save, std::function<void()> failed) {
    if (save) {
        InAppPurchase::settle();  // a copy from elsewhere may not tell what was credited here
        return StateSender::send({.logout = true,
                                  .options = {.failed = std::move(failed)},
                                  .taken = [](const Reply&) { logout(false); }});
    }
    StateSender::forget();
    GameManager::getInstance()->setUserNo(0);
    GameManager::getInstance()->setUserNick("");
    // The one partner that would keep the player signed in.
    if (Market::current().name == "INDONESIA")
        java::call("com/parvolen/lib/ActPellwickLogin", "logoutPellwick");
    (void)DBManager::deleteUserData();  // the next sign-in empties it again
    Guild::deleteInstance();
    settings::removeAll(
        {"lastUpdTime", "languageKey", "PUSH", "beforeUpdVersion", "xmasEvent", "newYearEvent", "keys"});
    settings::flush();
    WarManager::removeInstance();
    GameManager::removeGameManager();
    RewardList::forget();
    screenHooks.open("Intro", fade(1));
}

// --- signing in -------------------------------------------------------------------------------------------

void LoginManager::login(const std::string& id, const std::string& password) {
    (void)UserStatus::updatePrevId(id);
    NetworkManager::getInstance()->loadJson("login_v3.php", {{"ID", id}, {"PW", password}}, onCompleteLogin);
}

void LoginManager::signup(const std::string& id, const std::string& nickname, const std::string& password) {
    NetworkManager::getInstance()->loadJson("signup.php", {{"ID", id}, {"NICK", nickname}, {"PW", password}},
                                            onCompleteSignup);
}

static void signIn(const Reply& reply) {
    GameManager* game = GameManager::getInstance();
    game->setUserNo(reply.integer("NO"));
    game->setUserNick(reply.text("Nick"));
    game->pushOn = reply.flag("pushStatus", game->pushOn);
}

// The server's copy takes the place of the player's rows together with its count, or nothing changes. A reply
// without a copy is no empty state: that would be uploaded over the real one.
static bool restore(const Reply& reply) {
    int userNo = reply.integer("NO");
    const rapidjson::Value* state = reply["UserData"].json();
    if (userNo < 1 || !state || !state->IsString()) return false;
    db::Scope scope;
    if (!DBManager::setUserData(reply.text("UserData"), userNo, reply.text("Nick"))) return false;
    if (!WarManager::restore(reply)) return false;
    DBManager::setSaveCnt(reply.integer("save_cnt"));
    return scope.commit();
}

// Whether the server has let the player in; tells why not, in its own words if it has any.
static bool isWelcome(const Reply& reply) {
    if (!reply.has("result")) screenHooks.notice("networkError2");
    else if (reply.integer("result") == 0) screenHooks.tell({reply.text("msg", text("loginError3"))});
    else if (reply.integer("banned") == 1) screenHooks.tell({reply.text("msg", text("loginError4"))});
    return reply.integer("result") == 1 && reply.integer("banned") != 1;
}

static void tellUnrestored() {
    screenHooks.tell(
        {.text = text(files::isFull() ? "storageFull" : "restoreFailed"), .title = "LOGIN FAIL"});
}

void LoginManager::onCompleteLogin(const Reply& reply) {
    if (!isWelcome(reply)) return;
    if (!restore(reply)) return tellUnrestored();
    signIn(reply);
    RewardList::parseRewards(reply);
    RewardList::parseSleepRewards(reply["sleepItems"]);
    MasterData::applyRaids(reply);
    WarManager::getInstance()->read(reply);
    enterGame(0.3);
}

void LoginManager::onCompleteSignup(const Reply& reply) {
    if (!isWelcome(reply)) return;
    int userNo = reply.integer("NO");
    if (userNo < 1 || !DBManager::setUserNoAndUserID(userNo, reply.text("Nick"))) return tellUnrestored();
    settings::set("accountLinked", 1);
    settings::flush();
    signIn(reply);
    SystemApp::requestMobilAppTrackingMeasure("signUp");
    screenHooks.open("PrologueScene", fade(0.3));
}

void LoginManager::enterGame(double fadeSeconds) {
    WarManager* war = WarManager::getInstance();
    if (war->isFought() && !war->warEnded)
        return screenHooks.open(war->prologueSeen ? "WarWorldmap" : "WarPrologueScene", fade(1));
    settings::set("loginCount", settings::get("loginCount", 0) + 1);
    settings::flush();
    screenHooks.open("Worldmap", fade(fadeSeconds));
}
