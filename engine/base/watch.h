#pragma once

#include "engine/base/text.h"

#include <chrono>

// Writes to the log what takes so long that a player sees the game stand still.
//     Watch watch("a frame");
class Watch {
public:
    explicit Watch(const char* work) : what(work) {}
    ~Watch() {
        std::chrono::duration<double, std::milli> spent = Time::now() - begun;
        if (spent.count() > 50) logLine(format("Slow: %s took %.0f ms", what, spent.count()));
    }
    Watch(const Watch&) = delete;

private:
    using Time = std::chrono::steady_clock;
    const char* what;
    Time::time_point begun = Time::now();
};
