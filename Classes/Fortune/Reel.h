#pragma once

#include "engine/draw/sprite.h"

#include <functional>
#include <span>
#include <vector>

// A reel of a machine: pictures that pass by without end. Its place is that of the picture that counts.
class Reel : public Node {
public:
    static Reel* create(std::span<const int> items, bool isUpward) { return make<Reel>(items, isUpward); }
    bool init(std::span<const int> items, bool isUpward);

    void spin(float speed);  // pictures each second; mixes them first
    void stop(double seconds, int item, std::function<void()> then);  // runs out, and rests on the item

private:
    void mix();
    void turnTo(float place);

    std::vector<Sprite*> pictures;  // their tags are the items
    float place = 0, speed = 0;     // in pictures
    bool isUpward = true;
    Timer turning = 0;
};
