#include "server/clock.h"

#include "server/server.h"

#include <ctime>

namespace server {

int64_t seconds() { return static_cast<int64_t>(now()); }
int64_t today() { return seconds() / secondsOfDay; }
int64_t thisWeek() { return today() / 7; }

std::string date(const char* form) {
    auto time = static_cast<std::time_t>(seconds());
    char text[32];
    std::strftime(text, sizeof text, form, std::localtime(&time));
    return text;
}

}  // namespace server
