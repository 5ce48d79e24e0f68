#pragma once

#include <atomic>
#include <functional>

// Hands work over to the engine thread: it runs at the next frame, in the order in which it was posted.
// May be called from any thread.
void post(std::function<void()> work);

// Runs what was posted before the call. The engine calls it at the start of each frame.
void runPosted();

// Kept by work that another thread does for the game, until its outcome was posted. Tests let no time of the
// game pass meanwhile: so they see the same each time, however long a transfer takes.
class Errand {
public:
    Errand() { ++running; }
    Errand(const Errand&) : Errand() {}
    Errand& operator=(const Errand&) = default;
    ~Errand() { --running; }

    static int count() { return running; }

private:
    static std::atomic<int> running;
};
