#pragma once

#include "server/json.h"

#include <map>

// The sample world: tables of plain text in server/world/, one for each kind of thing (see the README there).
// They are read anew at each call, so that a change shows at once.
namespace server::world {

// A table's rows, whose members are its columns, all of them texts. Names and lines are in the language of
// the game's requests ("ko", "jp", "tw", "pol"), else in English.
std::vector<Json> rows(const std::string& table, std::string_view language = "en");

// What a table says, by the English that stands in it. Empty for languages that nobody has written it in.
std::map<std::string, std::string> words(const std::string& table, std::string_view language);

// The catalogue as data_set_v2.php sends it: one member for each section.
Json catalogue(std::string_view language);

int64_t changedAt();  // when somebody last wrote to one of the tables

}  // namespace server::world
