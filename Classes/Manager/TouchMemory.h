#pragma once

#include "engine/scene/layer.h"

#include <vector>

// Guards against automatic clickers, which hit exactly the same point again and again: after enough
// repetitions that point is refused, and touches on it reach nothing in the game.
class TouchMemory : public TouchListener {
public:
    static TouchMemory* getInstance();
    static void Destroy();

    void start();                        // forgets every point and counts from now on
    void stop() { isCounting = false; }  // refused points stay refused

    void addMemory(const Touch& touch);
    bool isDisableTouch(const Touch& touch) const;

    bool onTouchBegan(const Touch& touch) override;

private:
    struct Memory {
        Point point;
        unsigned hits;  // since its last detection
    };

    TouchMemory();
    ~TouchMemory() override;

    std::vector<Memory> remembered;
    std::vector<Point> refused;
    unsigned detections = 0;  // since the last strike
    unsigned strikes = 0;
    bool isCounting = false;
};
