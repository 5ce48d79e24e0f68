#pragma once

#include <cstdint>
#include <string>

// The server's time, now(), as the sample world reckons with it.
namespace server {

constexpr int secondsOfDay = 86400;

int64_t seconds();
int64_t today();  // the day's number

std::string date(const char* form);  // as strftime() writes it

}  // namespace server
