#pragma once

#include "server/json.h"

// The guilds of the sample world, as the store has them: guild.cpp tells what is in one.
namespace server {

constexpr int Master = 1, Senior = 2, Ordinary = 3;  // grades of members

std::vector<Json> guilds(const char* by = "points");  // the best first
Json guildNo(int64_t no);                             // null when there is none

// The one in whose list ("members", "asking", "invited") the player is; null when there is none.
Json guildWith(const char* list, const std::string& user);
inline Json guildOf(const std::string& user) { return guildWith("members", user); }
void saveGuild(const Json& guild);

bool isPlayers(const Json& guild);  // somebody who plays here leads it
int64_t membersOf(const Json& guild);
int64_t rankOf(const Json& guild);
Json bufsOf(const Json& guild);  // its blessings, as the game asks for them
bool raiseLevel(Json& guild);    // to what its points bring; false when that is no more than before

}  // namespace server
