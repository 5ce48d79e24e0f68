#pragma once

#include "Classes/Manager/NetworkManager.h"

// Sends the player's whole state to the server, one upload after the other, and tells the player what the
// server says to it. Only for LoginManager::save and the requests that carry the state along.
namespace StateSender {

struct Upload {
    std::string path = "upload_data_v4.php";
    Params fields = {};  // that the path wants besides the state
    bool logout = false;
    int logSave = 0;
    bool quiet = false;
    bool says = true;   // when it did not reach the server
    int ownAnswer = 1;  // an "r" that is no refusal, and leaves the state as it was

    std::function<void(const Reply&)> taken;  // also for its own answer
    std::function<void()> failed = {};        // it did not reach the server
};
void send(Upload upload);

void forget();     // the player is gone: neither sends what waits nor hears of what is under way
bool isRefused();  // the server has refused one since the app started

}  // namespace StateSender
