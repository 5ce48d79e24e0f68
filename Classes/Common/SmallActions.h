#pragma once

#include "engine/scene/action.h"

#include <string>
#include <string_view>

// Counts the number on a label from one value to another.
TimedPtr numberFromTo(double seconds, float from, float to);

// Jitters a node, more and more, and puts it back.
class Shake : public TimedAction {
public:
    static TimedPtr create(double seconds, float strength) {
        return createWithStrength(seconds, strength, strength);
    }
    static TimedPtr createWithStrength(double seconds, float x, float y) {
        return std::make_unique<Shake>(seconds, x, y);
    }
    Shake(double seconds, float x, float y) : TimedAction(seconds), strength{x, y} {}

    void stop(Node& node) override;

protected:
    void begin(Node& node) override;
    void show(Node& node, float part) override;

private:
    Point strength, from;
};

// The text, cut to the width with "..." where it is too long. Keeps 20 units free, as its users expect.
std::string cutToWidth(std::string_view text, float width, float fontSize);
