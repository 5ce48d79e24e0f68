#pragma once

#include <cstdint>
#include <string>

// The server's time, now(), as the sample world reckons with it.
namespace server {

constexpr int secondsOfDay = 86400;

int64_t seconds();
int64_t today();     // the day's number
int64_t thisWeek();  // the week's

std::string date(const char* form);  // as strftime() writes it

}  // namespace server
