#include "server/events.h"

#include "server/clock.h"
#include "server/world.h"

#include <ctime>
#include <mutex>

namespace server {

static std::mutex lock;
static Json set;

void setEvent(std::string_view name, std::string_view json) {
    std::lock_guard guard(lock);
    set[name] = Json::parse(json);
}

static void replace(std::string& text, const std::string& name, const std::string& by) {
    for (size_t at = 0; (at = text.find(name, at)) != text.npos; at += by.size())
        text.replace(at, name.size(), by);
}

Json events(std::string_view language) {
    constexpr int secondsOfHour = 3600, secondsOfDay = 24 * secondsOfHour;
    auto time = static_cast<std::time_t>(now());
    std::tm calendar{};
    localtime_r(&time, &calendar);
    char weekday[8], date[8];
    std::strftime(weekday, sizeof weekday, "%a", &calendar);
    std::strftime(date, sizeof date, "%m-%d", &calendar);
    auto words = world::words("events", language);
    int64_t midnight = time - calendar.tm_hour * secondsOfHour - calendar.tm_min * 60 - calendar.tm_sec;

    Json all;
    for (const Json& row : world::rows("events")) {
        std::string days = row["days"].string(), value = row["value"].string();
        int from = number(row["from"]), to = number(row["to"]);
        bool isToday = days.empty() || days.find(weekday) != days.npos || days.find(date) != days.npos;
        if (!isToday || calendar.tm_hour < from || calendar.tm_hour >= to) continue;
        replace(value, "$begin", std::to_string(midnight + from * secondsOfHour));
        replace(value, "$end", std::to_string(midnight + to * secondsOfHour));
        replace(value, "$day", std::to_string(midnight / secondsOfDay));
        for (const auto& [english, theirs] : words) replace(value, '"' + english + '"', '"' + theirs + '"');
        all[row["member"].string()] = Json::parse(value);
    }
    std::lock_guard guard(lock);
    for (auto& [name, value] : set.members()) all[name] = value;
    return all;
}

}  // namespace server
