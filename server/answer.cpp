#include "server/answer.h"

#include "server/route.h"

#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

namespace asio = boost::asio;
using std::chrono::steady_clock;

namespace server {

namespace {

constexpr size_t rememberedBytes = 256 << 20;  // of requests; the oldest are forgotten first

struct SetReplies {
    std::deque<Reply> once;       // these first
    std::optional<Reply> always;  // then this
};

// Something that waits for its time.
struct Delay {
    double due;
    bool isReply;
    asio::steady_timer timer{work()};
};

// What the server's thread shares with those who set replies and read requests.
std::mutex lock;
std::map<std::string, SetReplies> replies;
std::deque<Request> asked;
size_t askedBytes = 0;
std::vector<std::shared_ptr<Delay>> delays;
std::optional<double> setClock;  // the time that a test has set

double timeNow() {
    auto machine = std::chrono::system_clock::now().time_since_epoch();
    return setClock.value_or(std::chrono::duration<double>(machine).count());
}

void remember(const Request& request) {
    std::lock_guard guard(lock);
    asked.push_back(request);
    askedBytes += request.body.size();
    while (askedBytes > rememberedBytes && asked.size() > 1) {
        askedBytes -= asked.front().body.size();
        asked.pop_front();
    }
}

std::optional<Reply> setReply(const std::string& path) {
    std::lock_guard guard(lock);
    auto found = replies.find(path);
    if (found == replies.end()) return {};
    auto& [once, always] = found->second;
    if (once.empty()) return always;
    Reply next = std::move(once.front());
    once.pop_front();
    return next;
}

Reply replyTo(const Request& request) {
    auto set = setReply(request.path);
    if (set && !set->lost) return std::move(*set);
    if (auto handler = findRoute(request.path)) {
        Reply reply = (*handler)(request);
        if (set) reply.cut = true;
        return reply;
    }
    std::fprintf(stderr, "server: nothing answers \"%s\"\n", request.path.c_str());
    return {.status = 404};
}

}  // namespace

void answer(const Request& request, std::function<void(Reply reply)> send) {
    remember(request);
    Reply reply = spoil(request, replyTo(request));
    if (reply.delay <= 0) send(std::move(reply));
    else
        after(
            reply.delay, [=] { send(reply); }, true);
}

void after(double seconds, std::function<void()> next, bool isReply) {
    auto delay = std::make_shared<Delay>();
    delay->isReply = isReply;
    {
        std::lock_guard guard(lock);
        delay->due = timeNow() + seconds;
        if (setClock) delay->timer.expires_at(steady_clock::time_point::max());
        else delay->timer.expires_after(std::chrono::milliseconds(std::lround(seconds * 1000)));
        delays.push_back(delay);
    }
    delay->timer.async_wait([delay, next = std::move(next)](boost::system::error_code) {
        {
            std::lock_guard guard(lock);
            std::erase(delays, delay);
        }
        next();
    });
}

void forgetAll() {
    std::lock_guard guard(lock);
    replies.clear();
    asked.clear();
    askedBytes = 0;
    delays.clear();
    setClock.reset();
}

void reply(std::string_view path, std::string body) { reply(path, Reply{.body = std::move(body)}); }

void reply(std::string_view path, Reply reply) {
    std::lock_guard guard(lock);
    auto& [once, always] = replies[std::string(path)];
    if (reply.once) once.push_back(std::move(reply));
    else always = std::move(reply);
}

void replyAsUsual(std::string_view path) {
    std::lock_guard guard(lock);
    replies.erase(std::string(path));
}

std::vector<Request> requests(std::string_view path) {
    std::lock_guard guard(lock);
    std::vector<Request> found;
    std::copy_if(asked.begin(), asked.end(), std::back_inserter(found),
                 [&](const Request& request) { return path.empty() || request.path == path; });
    return found;
}

void setTime(double now) {
    std::lock_guard guard(lock);
    setClock = now;
    for (auto& delay : delays)
        if (delay->due <= now) asio::post(work(), [delay] { delay->timer.cancel(); });
}

double now() {
    std::lock_guard guard(lock);
    return timeNow();
}

int held() {
    std::lock_guard guard(lock);
    auto waits = [](auto& delay) { return delay->isReply && delay->due > timeNow(); };
    return static_cast<int>(std::count_if(delays.begin(), delays.end(), waits));
}

}  // namespace server
