#pragma once

#include "server/json.h"

namespace server {

// What goes on now (events.txt), by member; what a test or a script has set comes first.
Json events(std::string_view language = "en");

// Adds what goes on has for each player once, and what others have sent, to the reply with which the game
// starts or somebody signs in.
void addGifts(Json& reply, const Json& goingOn, const std::string& user, bool signsIn = false);
std::vector<Json> giftsFor(const std::string& user);  // diamonds that others have paid for

// Whether the player has had the anniversary's free spin.
bool hasSpun(const std::string& user);

}  // namespace server
