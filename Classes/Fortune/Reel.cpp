#include "Classes/Fortune/Reel.h"

#include "Classes/Manager/Random.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cmath>
#include <utility>

bool Reel::init(std::span<const int> items, bool upward) {
    if (!Node::init()) return false;
    isUpward = upward;
    for (int item : items)
        pictures.push_back(add(Sprite::frame(format("item/medium/%d", item)), {.tag = item}));
    mix();
    turnTo(0);
    return true;
}

void Reel::mix() {
    for (size_t left = pictures.size(); left > 1; --left)
        std::swap(pictures[left - 1], pictures[static_cast<size_t>(roll(static_cast<int>(left)))]);
}

void Reel::turnTo(float to) {
    float step = pictures.front()->height(), count = static_cast<float>(pictures.size());
    place = std::fmod(to, count);
    for (size_t i = 0; i < pictures.size(); ++i) {
        // How far it is from the middle, on the shorter way round.
        float away = std::remainder(static_cast<float>(i) - place, count);
        pictures[i]->setPosition({0, (isUpward ? -away : away) * step});
    }
}

void Reel::spin(float to) {
    mix();
    speed = to;
    turning = eachFrame([this](double seconds) { turnTo(place + speed * static_cast<float>(seconds)); });
}

// Its pictures pass too fast for anybody to see that two of them change places.
void Reel::stop(double seconds, int item, std::function<void()> then) {
    cancel(turning);
    float from = place, end = std::round(from + speed * static_cast<float>(seconds) / 2);
    size_t rest = static_cast<size_t>(std::lround(end)) % pictures.size();
    auto wanted = std::ranges::find(pictures, item, &Node::getTag);
    if (pictures[rest]->getTag() != item && wanted != pictures.end()) std::swap(pictures[rest], *wanted);
    auto slowDown = progress(seconds, [=, this](Node*, float part) { turnTo(from + (end - from) * part); });
    run(sequence(easeOut(std::move(slowDown), 2), call(std::move(then))));
}
