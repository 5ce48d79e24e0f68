#pragma once

#include "Classes/Manager/NetworkManager.h"
#include "Classes/Session/LoginManager.h"

// What all ways of signing in have in common once somebody has proved who they are: the game's server knows
// the player by some fields, signs them in, takes them in as a new player, or ties the game that is being
// played to their account.
namespace GameAccount {

// Posts a form together with the key by which the player gets push messages.
void post(const std::string& path, Params params, std::function<void(const Reply&)> onReply);

// The account service has answered with the number, the token and the signature of an account. Of a player
// who has signed in elsewhere, `partner` are the fields of the account there.
void accepted(const Reply& service, const Params& partner = {});

// New players can't sign up everywhere: says so, and gives true.
bool isSignupBlocked();

// Signs in with the game's server. `newPlayer` follows when it doesn't know the player yet.
void enter(const std::string& path, Params who, std::function<void(const Reply&)> newPlayer);

// Asks for a nickname and makes a new player of it.
void askNickname(const std::string& path, Params who,
                 std::function<void(const Reply&)> onReply = LoginManager::onCompleteSignup);

// Why there is no new account: a text for the code, or what the server says.
std::string refusal(int code, const Reply& reply);

// Ties the game that is being played to the account. One that was made for it a moment ago needs other words
// when that fails.
void link(Params who, bool newAccount = false);
void setLinked();  // remembers that this was done

Params identity(const Reply& service);  // "an", "at" and "sig"

// How the servers recognise an id of another service: both know the same secret beginnings.
std::string loginDigest(const std::string& id);
std::string digest(const std::string& id);

}  // namespace GameAccount
