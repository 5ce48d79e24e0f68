#include "engine/base/post.h"

#include <mutex>
#include <utility>
#include <vector>

std::atomic<int> Errand::running;

static std::mutex lock;
static std::vector<std::function<void()>> waiting;

void post(std::function<void()> work) {
    std::lock_guard guard(lock);
    waiting.push_back(std::move(work));
}

void runPosted() {
    std::vector<std::function<void()>> now;
    {
        std::lock_guard guard(lock);
        now.swap(waiting);
    }
    for (auto& work : now) work();
}
