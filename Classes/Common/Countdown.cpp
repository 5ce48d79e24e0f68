#include "Classes/Common/Countdown.h"

#include <algorithm>

void countDown(Label* label, std::function<int64_t()> secondsLeft, std::function<std::string(int64_t)> write,
               std::function<void()> then) {
    label->cancelTimers();
    auto tick = [=] {
        int64_t left = std::max<int64_t>(secondsLeft(), 0);
        label->setText(write(left));
        if (left > 0) return;
        label->cancelTimers();
        if (then) label->once(0, then);
    };
    label->every(1, tick);
    tick();
}
