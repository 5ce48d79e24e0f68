#pragma once

#include "Classes/Manager/NetworkManager.h"

#include <optional>

enum class Partner { Facebook, GooglePlus, Amazon, Pellwick, Tovrastel };

// Signs in with the account that the player has with a platform or a publishing partner. The app's Java side
// asks the platform who it is; what the servers want to know of them differs by a table.
class SnsLoginManager {
public:
    static void login(Partner partner);

    // The platform has said who the player is; some give a second id.
    static void onLoginDone(Partner partner, const std::string& id, const std::string& second = "");
};
