#pragma once

#include "server/server.h"

namespace server {

// Undoes "+" and "%41". A "%" that begins no such code stays as it is: not every caller escapes its text.
std::string decode(std::string_view text);

// Adds the fields of "a=1&b=2".
void readForm(std::string_view form, Request::Pairs& fields);

}  // namespace server
