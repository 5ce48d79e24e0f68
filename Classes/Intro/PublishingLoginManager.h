#pragma once

#include <string>

// Signs in with an account of the Taiwan editions' publisher, which the game's own server keeps.
class PublishingLoginManager {
public:
    static void login(const std::string& id, const std::string& password);
    static void signup(const std::string& id, const std::string& email, const std::string& password);
};
