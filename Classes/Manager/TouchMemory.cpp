#include "Classes/Manager/TouchMemory.h"

#include "engine/scene/scene.h"

#include <algorithm>
#include <utility>

static TouchMemory* instance = nullptr;

TouchMemory* TouchMemory::getInstance() {
    if (!instance) instance = new TouchMemory;
    return instance;
}

void TouchMemory::Destroy() { delete std::exchange(instance, nullptr); }

TouchMemory::TouchMemory() {
    setTouchPriority(-1000);  // before every menu and layer
    setTouchEnabled(true);
    Director::get().listen(this);
}

TouchMemory::~TouchMemory() { Director::get().unlisten(this); }

void TouchMemory::start() {
    remembered.clear();
    refused.clear();
    strikes = 0;
    isCounting = true;
}

void TouchMemory::addMemory(const Touch& touch) {
    constexpr unsigned hitsAllowed = 3, detectionsAllowed = 3, strikesAllowed = 2;
    constexpr size_t manyPoints = 50;

    bool isKnown = false;
    for (auto& memory : remembered) {
        if (memory.point == touch.view) {
            ++memory.hits;
            isKnown = true;
        }
        if (memory.hits > hitsAllowed) {
            memory.hits = 0;
            ++detections;
        }
    }
    if (detections > detectionsAllowed) {
        detections = 0;
        if (++strikes > strikesAllowed) refused.push_back(touch.view);
    }
    if (isKnown) return;
    if (remembered.size() > manyPoints)
        std::erase_if(remembered, [](auto& memory) { return memory.hits == 0; });
    remembered.push_back({touch.view, 0});
}

bool TouchMemory::isDisableTouch(const Touch& touch) const {
    return std::find(refused.begin(), refused.end(), touch.view) != refused.end();
}

bool TouchMemory::onTouchBegan(const Touch& touch) {
    if (isCounting) addMemory(touch);
    return isDisableTouch(touch);
}
