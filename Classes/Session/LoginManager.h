#pragma once

#include "Classes/Manager/NetworkManager.h"
#include "engine/scene/node.h"

#include <functional>
#include <string>

// Signs the player in and out, and keeps the server's copy of the player's state up to date.
class LoginManager {
public:
    static LoginManager* getInstance();

    // Uploads the player's state. May be called at any time and again: one upload runs at a time, and all
    // that is asked for meanwhile goes with the next. The player is told here when something is wrong; `then`
    // runs only once the server has taken the state, `options.failed` when it wasn't reached.
    static void save(std::function<void()> then = {}, RequestOptions options = {});
    // The server has refused an upload of this player's since the app started.
    static bool isUploadRefused();

    // Lets go of all that belongs to the player and goes back to the title. With `save` only once the server
    // has the state; else `failed` follows.
    static void logout(bool save, std::function<void()> failed = {});

    // --- signing in
    static void login(const std::string& id, const std::string& password);
    static void signup(const std::string& id, const std::string& nickname, const std::string& password);

    // What follows the game server's reply to any way of signing in: the state is restored, then the player
    // is signed in and enters the game. A new player sees the prologue first. Refusals are told here.
    static void onCompleteLogin(const Reply& reply);
    static void onCompleteSignup(const Reply& reply);

    // Leaves for the world map, or for the war of the realms while the player is in it.
    static void enterGame(double fadeSeconds);
};

// Uploads the state, and does something only when the server has it: purchases and trades begin so. Nothing
// reaches a window that was closed meanwhile.
//     afterSave(this, [this] { request(this, "card/buy.php", ...); });
void afterSave(Node* owner, std::function<void()> then, RequestOptions options = {});
