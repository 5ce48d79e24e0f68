#pragma once

#include <functional>

// Hands work over to the engine thread: it runs at the next frame, in the order in which it was posted.
// May be called from any thread.
void post(std::function<void()> work);

// Runs what was posted before the call. The engine calls it at the start of each frame.
void runPosted();
