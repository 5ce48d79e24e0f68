#pragma once

#include "server/json.h"

// The guilds of the sample world, as the store has them: guild.cpp tells what is in one.
namespace server {

std::vector<Json> guilds(const char* by = "points");  // the best first

// The one in whose list ("members", "asking", "invited") the player is; null when there is none.
Json guildWith(const char* list, const std::string& user);

}  // namespace server
