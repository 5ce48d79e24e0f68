#include "Classes/Common/Poll.h"

#include "Classes/Common/Alert.h"

#include <algorithm>
#include <utility>

bool Poll::init(std::string where, Ask ask, double seconds, OnReply then) {
    path = std::move(where), params = std::move(ask), onReply = std::move(then), pause = seconds;
    once(0, [this] { askNow(); });
    return true;
}

void Poll::wait() {
    isAsking = false;
    cancelTimers();
    once(pause * longer, [this] { askNow(); });
}

void Poll::askNow() {
    if (isAsking) return;
    isAsking = true;
    auto answered = [this](const Reply& reply) {
        longer = 1;
        hasTold = false;
        Ref<Poll> self(this);  // the answer may lead to another screen
        if (onReply(reply)) wait();
        else remove();
    };
    auto failed = [this] {
        // A single failure may be nothing. Who waits hears of the second, and no more until there was an
        // answer.
        if (says && longer > 1 && !std::exchange(hasTold, true)) notice("networkError");
        longer = std::min(longer * 2, 8.0);
        wait();
    };
    request(this, path, params(), answered, {.failed = failed, .loading = false, .says = false});
}
