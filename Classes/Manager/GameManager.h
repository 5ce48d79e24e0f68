#pragma once

#include "Classes/Manager/Reason.h"
#include "engine/base/object.h"

#include <array>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// What every screen needs to know of the running game: who plays, and what the master data has switched on.
// Begins anew after each logout.
class GameManager {
public:
    static GameManager* getInstance();
    static void removeGameManager();

    static bool writeUpdTime();  // stamps the player's file with the time and the app's version

    // --- the player
    int getUserNo() const { return userNo; }  // 0 before signing in
    void setUserNo(int to) { userNo = to; }
    const std::string& getUserNick() const { return userNick; }
    void setUserNick(const std::string& to) { userNick = to; }

    // --- raids
    int raidChance = 0;  // percent
    std::string raidNotice;
    int raidMonsterRequest = 0;

    // --- the master data's switches and values
    int event = 0;
    int eventRate = 0;
    int polEvent = 0;
    std::array<int, 6> polMultipliers{};  // extra diamonds
    int goldAndExpMultiplier = 1;
    int expMultiplier2 = 1;
    int xmasEvent = 0;
    bool newYearEvent = false;
    int itemToCode = 0;
    int showDiamonds = 0;
    int smsAgree = 1;  // 0: the title asks for it
    int research = 1;  // 0: the title offers the survey
    int rewardedVideo = 1;
    bool showOtherGames = true;
    bool newerVersion = false;
    bool pushOn = false;
    struct Package {
        int event = 0, egg = 0, amount = 0;
        std::string rewardType, itemType, comment;
    } package;

    // --- web pages and other games
    using Rows = std::vector<std::map<std::string, std::string>>;
    void setNoticeUrl(const std::string& page);  // adds what the page wants to know
    std::string noticeUrl, marketUrl, reviewUrl, fullSizeBanner;
    Rows otherGames;
    bool hasNewGame = false;  // among them
    Rows eventNotices;        // "title" and "photoUrl"
    int cardEventState = 1;

    // --- what was there already since the start
    bool villageGreeted = false;
    bool worldmapNoticeShown = false;
    bool tutorialStarted = false;

    // The player has closed a notice page; code 2: not again today.
    void closeFullscreenWebviewNotic(int code);
    void closeFullscreenWebviewPromo(int code);

    static int getResourceVersion();  // of the downloaded pictures; 0 without any
    static void fingraphLog(const std::string& text);

    // Writes a framed block to the log and tells the analytics service tag and detail. Works at any time,
    // also before there is a game state.
    static void logError(std::string_view tag, std::string_view function, std::string_view detail,
                         std::string_view extra);

    // What the game lets a new state begin with (see startGame). Rules in a test do without.
    static inline std::function<void(GameManager&)> onInit = [](GameManager&) {};

private:
    GameManager() = default;
    static GameManager& only();

    bool hasBegun = false;
    int userNo = 0;
    std::string userNick;
};
