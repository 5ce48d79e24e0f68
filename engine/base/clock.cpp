/*
 * Gives the time in seconds, from the system clock until a time of 0 or more is set.
 */
#include "engine/base/clock.h"

#include <chrono>

static double setTime = -1;

double Clock::now() {
    if (setTime >= 0) return setTime;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void Clock::set(double time) { setTime = time; }

bool Clock::isStepped() { return setTime >= 0; }

void Clock::advance(double step) {
    if (setTime >= 0) setTime += step;
}
