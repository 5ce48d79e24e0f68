#pragma once

#include "server/json.h"

namespace server {

// What goes on now (events.txt), by member; what a test or a script has set comes first.
Json events();

}  // namespace server
