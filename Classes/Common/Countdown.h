#pragma once

#include "engine/draw/label.h"

#include <functional>
#include <string>

// Shows on a label how much time is left, anew each second, and goes on with `then` once when it is over.
//     countDown(label, [end] { return end - Clock::seconds(); }, Util::minutesLeft, [this] { refresh(); });
void countDown(Label* label, std::function<int64_t()> secondsLeft, std::function<std::string(int64_t)> write,
               std::function<void()> then = {});
