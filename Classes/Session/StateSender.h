#pragma once

#include "Classes/Manager/NetworkManager.h"

// Sends the player's whole state to the server, one upload after the other, and tells the player what the
// server says to it. Only for LoginManager::save and the requests that carry the state along, or that must
// keep their place between those.
namespace StateSender {

struct Upload {
    std::string path = "upload_data_v4.php";
    Params fields = {};  // that the path wants besides the state
    bool state = true;   // false: it goes without, and any answer is `taken`
    bool logout = false;
    int logSave = 0;
    RequestOptions options = {};
    int ownAnswer = 1;  // an "r" that is no refusal, and leaves the state as it was

    std::function<bool()> before = {};        // right before it goes; false: it needn't any more
    std::function<void(const Reply&)> taken;  // also for its own answer
};
void send(Upload upload);

void forget();     // the player is gone: neither sends what waits nor hears of what is under way
bool isRefused();  // the server has refused one of this player's since the app started

}  // namespace StateSender
