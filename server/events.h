#pragma once

#include "server/json.h"

namespace server {

// What goes on now (events.txt), by member; what a test or a script has set comes first.
Json events(std::string_view language = "en");

// Diamonds that others have paid for, as rewards of the reply with which the game starts; until the game
// reports that it has given those before a number.
Json giftsFor(const std::string& user);
void receivedGifts(const std::string& user, int64_t before);

// Whether the player has had the anniversary's free spin.
bool hasSpun(const std::string& user);

}  // namespace server
