#pragma once

#include <string>

// Web pages over the game, shown by the app's Java side. It reports when the player has closed one of the
// full-screen ones.
class EventManager {
public:
    static EventManager* getInstance();

    // Fixed pages are the terms and the like; notices offer not to come again today.
    static void showFullscreenWebviewNotic(const std::string& url, bool fixed);
    static void showFullscreenWebviewPromo(const std::string& url);
    static void showEventBanner(const std::string& text);
    static void closeEventBanner();
};
