/*
 * Holds the one game state and the helpers around it: the stamp in the player's file, notice pages
 * closed for the day, the picture version and the error log. getInstance creates the state on
 * first use and runs onInit once for it; removeGameManager resets it, so that the next getInstance
 * begins again.
 */
#include "Classes/Manager/GameManager.h"

#include "Classes/Manager/AnaliticsManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/FingraphManager.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Manager/Util.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

// The object is never deleted, so it can still be used while other statics are destroyed at exit.
GameManager& GameManager::only() {
    static auto& one = *new GameManager;
    return one;
}

GameManager* GameManager::getInstance() {
    GameManager& game = only();
    if (!std::exchange(game.hasBegun, true)) {  // before its repairs run, which ask for it
        logLine("Initializing Game");
        onInit(game);
    }
    return &game;
}

// Overwrites the object in place: pointers from getInstance stay valid but see the defaults.
// hasBegun is false again, too.
void GameManager::removeGameManager() { only() = {}; }

// True only when an existing row was updated. The very first stamp inserts the row and returns
// false.
bool GameManager::writeUpdTime() {
    int64_t now = Clock::seconds();
    int version = SystemApp::getVersionCode();
    auto rows = db::find<int>("GameManager::writeUpdTime1", "SELECT count(*) FROM TB_SYSTEM_INFO");
    if (!rows) return false;
    if (*rows == 0) {
        (void)db::exec("GameManager::writeUpdTime3",
                       "INSERT INTO TB_SYSTEM_INFO (DB_MOD_TIME, GAME_VERSION) VALUES (?, ?)", now, version);
        return false;
    }
    // A newer app's version stays.
    return db::exec("GameManager::writeUpdTime2",
                    "UPDATE TB_SYSTEM_INFO SET DB_MOD_TIME = ?, GAME_VERSION = max(GAME_VERSION, ?)", now,
                    version);
}

// Keeps the day on which a page was closed for the day. False when that was known.
static bool closedToday(const char* key, int code) {
    // Any code but 2 stores 0, which forgets an earlier closing, and the function returns true.
    int day = code == 2 ? Util::today() : 0;
    if (day && settings::get(key, 0) == day) return false;
    settings::set(key, day);
    settings::flush();
    return true;
}

void GameManager::setNoticeUrl(const std::string& page) {
    bool closed = settings::get("bannerDateNotic", 0) == Util::today();
    noticeUrl = page + format("&version=%d&today=%d", SystemApp::getVersionCode(), !closed);
}

// Everything from "today" on is replaced, which relies on setNoticeUrl putting that field last:
// "&today=1" becomes "&today=0" after code 2.
void GameManager::closeFullscreenWebviewNotic(int code) {
    if (!closedToday("bannerDateNotic", code)) return;
    size_t today = noticeUrl.find("today");
    if (today != std::string::npos)
        noticeUrl.replace(today, std::string::npos, code == 2 ? "today=0" : "today=1");
}

void GameManager::closeFullscreenWebviewPromo(int code) { closedToday("bannerDatePromo", code); }

// The higher of two files counts. A missing one reads as 0, and only four characters are used, so
// "12345" gives 1234.
int GameManager::getResourceVersion() {
    int version = 0;
    for (const char* file : {".ver", "Images/.ver"})
        version =
            std::max(version, std::atoi(files::read(dataRoot() + file).value_or("").substr(0, 4).c_str()));
    return version;
}

void GameManager::fingraphLog(const std::string&) { FingraphManager::logEvent(""); }

void GameManager::logError(std::string_view tag, std::string_view function, std::string_view detail,
                           std::string_view extra) {
    logLine("\n========== " + std::string(tag) + " ==========");
    for (std::string_view line : {function, detail, extra}) logLine(line);
    AnaliticsManager::logError(std::string(tag), std::string(function), std::string(detail));
}
