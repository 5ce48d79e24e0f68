#pragma once

#include <cstdint>

// The one clock of the game. On a phone it is the device's; a test sets it and it then moves only by
// frames, so that an hour passes in a moment.
class Clock {
public:
    static double now();  // seconds since 1970
    static int64_t seconds() { return static_cast<int64_t>(now()); }

    static void set(double time);      // from now on the clock stands still but for advance()
    static bool isStepped();           // set() was called: each frame is then 1/60 s long
    static void advance(double step);  // called each frame; does nothing on the device's clock
};
