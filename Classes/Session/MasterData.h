#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Model/Item/Reward.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

// The parts of the master data that fill tables, and who stores them.
struct Catalogue {
    const char* member;
    bool (*store)(const Reply& rows);
    bool ofSpirits = false;  // which came with the sky update
};

// What the server tells at each start: catalogues, events, gifts.
class MasterData {
public:
    static std::span<const Catalogue> catalogues();

    // What the title goes on with.
    struct News {
        struct Notice {
            std::string words;
            std::vector<Reward> gain = {};  // that it tells of
            bool isNew = true;              // since the app's start
        };
        std::vector<Notice> notices;  // to show, in their order
        struct Pack {
            int no;
            std::string url;
        };
        std::vector<Pack> packs;  // of pictures, to download
    };
    using OnNews = std::function<void(const News* news)>;
    // Asks for it and applies it. Then one of these:
    //   - `then` gets the news. Without any notice or pack also when the reply was unreadable; then nothing
    //     has changed.
    //   - `then` gets null: the server wasn't reached. Nobody has told the player.
    //   - `then` is not called: a message box leads away from the screen. The server is closed ("ok" goes to
    //     a new title, or ends the app), or the player is banned or signed out.
    // The settings' "dataReceived" is 1 once any master data has come. Bind `then` with whileAlive.
    static void loadGameData(OnNews then);
    static bool isOld();  // a war may have been announced since
    static void onCompleteLoadGameData(const Reply& reply, const OnNews& then);

    // How the raids stand, as far as a reply tells of it. Signing in does so too.
    static void applyRaids(const Reply& reply);
};
