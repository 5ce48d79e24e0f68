#pragma once

#include "Classes/Manager/NetworkManager.h"

// Signs in with an account of the maker's own service, which its games share.
class MerovanLoginManager {
public:
    static constexpr const char* gameId = "W1";  // this game there

    static void login(const std::string& id, const std::string& password);
    // `made` follows once there is the account: a new player needs a nickname then.
    static void signup(const std::string& id, const std::string& email, const std::string& password,
                       std::function<void()> made);

    // Tells the service where to write to the player.
    static void sendPhoneNumber(const std::string& number, std::function<void(const Reply&)> onReply,
                                std::function<void()> onFail = {});
};
