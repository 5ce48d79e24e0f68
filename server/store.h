#pragma once

#include "server/json.h"

// What the sample world remembers: small documents, each with a kind ("player") and a name of its own.
// Only for the server's thread.
namespace server::store {

void open(std::string folder);

Json load(std::string_view kind, std::string_view name);  // null when there is none, or it is damaged
bool save(std::string_view kind, std::string_view name, const Json& document);  // whole or not at all
bool remove(std::string_view kind, std::string_view name);
std::vector<std::string> names(std::string_view kind);

}  // namespace server::store
