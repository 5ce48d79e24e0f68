/*
 * Collects work from all threads under one lock and runs it on the caller of runPosted().
 */
#include "engine/base/post.h"

#include <mutex>
#include <utility>
#include <vector>

std::atomic<int> Errand::running;

namespace {

struct Posted {
    std::mutex lock;
    std::vector<std::function<void()>> waiting;
};

// Never destroyed: other threads still post while the process ends.
Posted& posted() {
    static Posted& all = *new Posted;
    return all;
}

}  // namespace

void post(std::function<void()> work) {
    std::lock_guard guard(posted().lock);
    posted().waiting.push_back(std::move(work));
}

void runPosted() {
    std::vector<std::function<void()>> now;
    {
        std::lock_guard guard(posted().lock);
        // Taking the list out frees the lock before the work runs, so work may itself post; that
        // waits for the next call.
        now.swap(posted().waiting);
    }
    for (auto& work : now) work();
}
