#include "Classes/Manager/LoginManager.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Intro/Intro.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/StateSender.h"
#include "Classes/Model/Guild.h"
#include "Classes/Model/Raid.h"
#include "Classes/Model/UserStatus.h"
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

void LoginManager::logout(bool save) {
    if (save) return StateSender::send({.logout = true, .taken = [](const Reply&) { logout(false); }});
    StateSender::forget();
    GameManager::getInstance()->setUserNo(0);
    GameManager::getInstance()->setUserNick("");
    (void)DBManager::deleteUserData();  // the next sign-in empties it again
    Guild::deleteInstance();
    settings::removeAll(
        {"lastUpdTime", "languageKey", "PUSH", "beforeUpdVersion", "xmasEvent", "newYearEvent"});
    settings::flush();
    GameManager::removeGameManager();
    Director::get().replace(Intro::createScene(), fade(1));
}

// --- signing in -------------------------------------------------------------------------------------------

void LoginManager::showLoginPopup(std::string_view type, Node* over) {
    const char* window = type == "parvolen" ? "MerovanLoginPopup" : type == "old" ? "LoginPopup" : nullptr;
    if (!window) return;
    if (Popup* popup = Screens::createWindow(window)) popup->show(over);
    else notice("notBuiltYet");
}

void LoginManager::login(const std::string& id, const std::string& password, Say refused) {
    (void)UserStatus::updatePrevId(id);
    NetworkManager::getInstance()->loadJson(
        "login_v3.php", {{"ID", NetworkManager::escape(id)}, {"PW", NetworkManager::escape(password)}},
        [=](const Reply& reply) { onCompleteLogin(reply, refused); });
}

void LoginManager::signup(const std::string& id, const std::string& nickname, const std::string& password,
                          Say refused) {
    NetworkManager::getInstance()->loadJson("signup.php",
                                            {{"ID", NetworkManager::escape(id)},
                                             {"NICK", NetworkManager::escape(nickname)},
                                             {"PW", NetworkManager::escape(password)}},
                                            [=](const Reply& reply) { onCompleteSignup(reply, refused); });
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
    DBManager::setSaveCnt(reply.integer("save_cnt"));
    return scope.commit();
}

static void applyRaids(const Reply& reply) {
    GameManager* game = GameManager::getInstance();
    if (reply.has("raid")) game->raidChance = reply.integer("raid");
    if (reply.has("raid") && !game->raidChance) settings::set("RAID_NOTICE", false);
    if (reply.has("raid_notice")) game->raidNotice = reply.text("raid_notice");
    if (reply.has("raidlist")) Raid::setRaidList(reply["raidlist"]);
    if (reply.has("raid_url")) settings::set("RAID_URL", reply.text("raid_url"));
}

void LoginManager::onCompleteLogin(const Reply& reply, const Say& refused) {
    if (!reply.has("result")) return;
    if (reply.integer("result") == 0) return refused ? refused(reply.text("msg")) : void();
    if (reply.integer("banned") == 1) {
        noticeText(reply.text("msg"));
        return;
    }
    if (reply.integer("result") != 1) return;
    if (!restore(reply)) {
        Alert::create("LOGIN FAIL", text("restoreFailed"))->show(windowHost());
        return;
    }
    signIn(reply);
    applyRaids(reply);
    enterGame(0.3);
}

void LoginManager::onCompleteSignup(const Reply& reply, const Say& refused) {
    if (!reply.has("result")) return;
    if (reply.integer("result") == 0) return refused ? refused(reply.text("msg")) : void();
    if (reply.integer("result") != 1) return;
    settings::set("accountLinked", 1);
    settings::flush();
    if (!DBManager::setUserNoAndUserID(reply.integer("NO"), reply.text("Nick"))) {
        notice("dataStoreFailed");
        return;
    }
    signIn(reply);
    Screens::open("PrologueScene", fade(0.3));
}

void LoginManager::enterGame(double fadeSeconds) {
    settings::set("loginCount", settings::get("loginCount", 0) + 1);
    settings::flush();
    Screens::open("Worldmap", fade(fadeSeconds));
}
