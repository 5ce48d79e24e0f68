#pragma once

#include "server/json.h"

namespace server {

Json raidsOf(const std::string& user);  // those in the player's list, as the game reads it

}  // namespace server
