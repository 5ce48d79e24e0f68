#include "Classes/Session/LoginManager.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Intro/Intro.h"
#include "Classes/Intro/LoginPopup.h"
#include "Classes/Intro/MerovanLoginPopup.h"
#include "Classes/Intro/SnsLoginManager.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/StateSender.h"
#include "engine/files/settings.h"

LoginManager* LoginManager::getInstance() {
    static LoginManager* instance = new LoginManager;
    return instance;
}

// --- saving -----------------------------------------------------------------------------------------------

void LoginManager::save(std::function<void()> then, SaveOptions options) {
    StateSender::send({.quiet = options.quiet,
                       .says = options.says,
                       .taken =
                           [then = std::move(then)](const Reply&) {
                               if (then) then();
                           },
                       .failed = std::move(options.failed)});
}

bool LoginManager::isUploadRefused() { return StateSender::isRefused(); }

void afterSave(Node* owner, std::function<void()> then, SaveOptions options) {
    if (options.failed) options.failed = whileAlive(owner, std::move(options.failed));
    LoginManager::save(whileAlive(owner, std::move(then)), std::move(options));
}

// --- signing out ------------------------------------------------------------------------------------------

void LoginManager::logout(bool save, std::function<void()> failed) {
    if (save)
        return StateSender::send(
            {.logout = true, .taken = [](const Reply&) { logout(false); }, .failed = std::move(failed)});
    StateSender::forget();
    GameManager::getInstance()->setUserNo(0);
    GameManager::getInstance()->setUserNick("");
    if (Market::current().name == "INDONESIA") SnsLoginManager::logout(Partner::Pellwick);
    (void)DBManager::deleteUserData();  // the next sign-in empties it again
    Guild::deleteInstance();
    settings::removeAll(
        {"lastUpdTime", "languageKey", "PUSH", "beforeUpdVersion", "xmasEvent", "newYearEvent"});
    settings::flush();
    WarManager::removeInstance();
    GameManager::removeGameManager();
    ScenarioManager::fight = {};
    Director::get().replace(Intro::createScene(), fade(1));
}

// --- signing in -------------------------------------------------------------------------------------------

void LoginManager::showLoginPopup(std::string_view type, Node* over) {
    const std::string& market = Market::current().name;
    if (market == "INDONESIA") SnsLoginManager::login(Partner::Pellwick);
    else if (market == "POLAND") SnsLoginManager::login(Partner::Tovrastel);
    else if (market == "AMAZON") SnsLoginManager::login(Partner::Amazon);
    else if (market == "TAIWAN" || type == "parvolen") MerovanLoginPopup::create()->show(over);
    else if (type == "old") LoginPopup::create()->show(over);
}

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
    if (!reply.has("result")) notice("networkError2");
    else if (reply.integer("result") == 0) noticeText(reply.text("msg", text("loginError3")));
    else if (reply.integer("banned") == 1) noticeText(reply.text("msg", text("loginError4")));
    return reply.integer("result") == 1 && reply.integer("banned") != 1;
}

void LoginManager::onCompleteLogin(const Reply& reply) {
    if (!isWelcome(reply)) return;
    if (!restore(reply)) return Alert::create("LOGIN FAIL", text("restoreFailed"))->show(windowHost());
    signIn(reply);
    GameManager::parseRewards(reply);
    GameManager::parseSleepRewards(reply["sleepItems"]);
    GameManager::applyRaids(reply);
    WarManager::getInstance()->read(reply);
    enterGame(0.3);
}

void LoginManager::onCompleteSignup(const Reply& reply) {
    if (!isWelcome(reply)) return;
    int userNo = reply.integer("NO");
    if (userNo < 1 || !DBManager::setUserNoAndUserID(userNo, reply.text("Nick")))
        return Alert::create("LOGIN FAIL", text("restoreFailed"))->show(windowHost());
    settings::set("accountLinked", 1);
    settings::flush();
    signIn(reply);
    SystemApp::requestMobilAppTrackingMeasure("signUp");
    Screens::open("PrologueScene", fade(0.3));
}

void LoginManager::enterGame(double fadeSeconds) {
    WarManager* war = WarManager::getInstance();
    if (war->warStarted && war->warStatus && !war->warEnded)
        return Screens::open(war->prologueSeen ? "WarWorldmap" : "WarPrologueScene", fade(1));
    settings::set("loginCount", settings::get("loginCount", 0) + 1);
    settings::flush();
    Screens::open("Worldmap", fade(fadeSeconds));
}
