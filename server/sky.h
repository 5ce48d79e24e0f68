#pragma once

#include "server/json.h"

namespace server {

int64_t ticketsToday(const Request& request);  // for the sky, that its player has given to others

}  // namespace server
