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

static void replace(std::string& text, std::string_view name, int64_t number) {
    for (size_t at; (at = text.find(name)) != text.npos;)
        text.replace(at, name.size(), std::to_string(number));
}

Json events() {
    constexpr int secondsOfHour = 3600, secondsOfDay = 24 * secondsOfHour;
    auto time = static_cast<std::time_t>(now());
    std::tm calendar{};
    localtime_r(&time, &calendar);
    char weekday[8], date[8];
    std::strftime(weekday, sizeof weekday, "%a", &calendar);
    std::strftime(date, sizeof date, "%m-%d", &calendar);
    int64_t midnight = time - calendar.tm_hour * secondsOfHour - calendar.tm_min * 60 - calendar.tm_sec;

    Json all;
    for (const Json& row : world::rows("events")) {
        std::string days = row["days"].string(), value = row["value"].string();
        int from = number(row["from"]), to = number(row["to"]);
        bool isToday = days.empty() || days.find(weekday) != days.npos || days.find(date) != days.npos;
        if (!isToday || calendar.tm_hour < from || calendar.tm_hour >= to) continue;
        replace(value, "$begin", midnight + from * secondsOfHour);
        replace(value, "$end", midnight + to * secondsOfHour);
        replace(value, "$day", midnight / secondsOfDay);
        all[row["member"].string()] = Json::parse(value);
    }
    std::lock_guard guard(lock);
    for (auto& [name, value] : set.members()) all[name] = value;
    return all;
}

}  // namespace server
