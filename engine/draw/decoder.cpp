#include "engine/draw/decoder.h"

#include "engine/base/clock.h"
#include "engine/draw/decode.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

namespace {

struct Queue {
    std::mutex lock;  // also of the state of each decoding
    std::condition_variable added, finished;
    std::deque<std::weak_ptr<Decoding>> waiting;
    bool hasWorkers = false;
};

// Lives to the end of the process, as its threads do.
Queue& queue() {
    static Queue& all = *new Queue;
    return all;
}

}  // namespace

std::shared_ptr<Decoding> Decoding::begin(std::string file) {
    auto decoding = std::make_shared<Decoding>();
    decoding->file = std::move(file);
    std::lock_guard guard(queue().lock);
    if (!Clock::isStepped()) startWorkers();
    queue().waiting.push_back(decoding);
    queue().added.notify_one();
    return decoding;
}

bool Decoding::isReady() const {
    std::lock_guard guard(queue().lock);
    return state == Ready;
}

void Decoding::startWorkers() {
    constexpr int workers = 2;
    if (!std::exchange(queue().hasWorkers, true))
        for (int i = 0; i < workers; ++i) std::thread(work).detach();
}

bool Decoding::take(std::vector<uint8_t>& to) {
    std::unique_lock guard(queue().lock);
    startWorkers();
    if (state == Waiting) decode(guard);
    queue().finished.wait(guard, [this] { return state == Ready; });
    to = std::move(pixels);
    return isWhole;
}

void Decoding::decode(std::unique_lock<std::mutex>& guard) {
    state = Begun;
    guard.unlock();
    isWhole = pictures::decode(file, pixels);
    file = std::string();
    guard.lock();
    state = Ready;
    queue().finished.notify_all();
}

void Decoding::work() {
    std::unique_lock guard(queue().lock);
    for (;;) {
        queue().added.wait(guard, [] { return !queue().waiting.empty(); });
        auto next = queue().waiting.front().lock();
        queue().waiting.pop_front();
        if (next && next->state == Waiting) next->decode(guard);
        guard.unlock();
        next = nullptr;
        guard.lock();
    }
}
