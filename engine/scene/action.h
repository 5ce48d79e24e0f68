#pragma once

#include "engine/base/geometry.h"

#include <functional>
#include <memory>
#include <vector>

class Node;

// Something a node does over time. Belongs to the node that runs it.
class Action {
public:
    virtual ~Action() = default;

    virtual void start(Node&) {}
    // Goes on by `seconds` and leaves there what it didn't need. True when it has ended.
    virtual bool step(Node& node, double& seconds) = 0;
    virtual void stop(Node&) {}                        // after its end, or when it is broken off
    virtual std::unique_ptr<Action> reversed() const;  // null where there is no way back
    virtual bool isEndless() const { return false; }   // what it still does goes on until it is stopped

    int tag = -1;
    unsigned born = 0;  // the frame in which a node began it: it moves on from the next one
};
using ActionPtr = std::unique_ptr<Action>;

// An action of a known length: subclasses say what it looks like at a given part of it.
class TimedAction : public Action {
public:
    explicit TimedAction(double seconds) : duration(seconds) {}

    void start(Node& node) override;
    bool step(Node& node, double& seconds) final;

    double duration;
    std::function<float(float)> ease;  // of the part of the time; may leave 0..1 in between

protected:
    virtual void begin(Node&) {}
    virtual void show(Node& node, float part) = 0;

private:
    double elapsed = 0;
};
using TimedPtr = std::unique_ptr<TimedAction>;

// --- one after the other, side by side, again ---------------------------------------------------------
ActionPtr sequenceOf(std::vector<ActionPtr> actions);
ActionPtr togetherOf(std::vector<ActionPtr> actions);
ActionPtr forever(ActionPtr action);
ActionPtr repeat(int times, ActionPtr action);
ActionPtr reversed(const ActionPtr& action);

template<class... A> std::vector<ActionPtr> actionList(A... actions) {
    std::vector<ActionPtr> list;
    (list.push_back(std::move(actions)), ...);
    return list;
}
template<class... A> ActionPtr sequence(A... actions) {
    return sequenceOf(actionList(std::move(actions)...));
}
template<class... A> ActionPtr together(A... actions) {
    return togetherOf(actionList(std::move(actions)...));
}
template<class A, class B, class... More> ActionPtr forever(A first, B second, More... more) {
    return forever(sequence(std::move(first), std::move(second), std::move(more)...));
}

// --- at once ------------------------------------------------------------------------------------------
ActionPtr call(std::function<void()> function);
ActionPtr callWith(std::function<void(Node*)> function);
ActionPtr show();
ActionPtr hide();
ActionPtr place(Point at);
ActionPtr removeSelf();

// --- over time ----------------------------------------------------------------------------------------
TimedPtr wait(double seconds);
TimedPtr moveTo(double seconds, Point to);
TimedPtr moveBy(double seconds, Point by);
TimedPtr jumpTo(double seconds, Point to, float height, int jumps);
TimedPtr jumpBy(double seconds, Point by, float height, int jumps);
TimedPtr scaleTo(double seconds, float to);
TimedPtr scaleTo(double seconds, float x, float y);
TimedPtr scaleBy(double seconds, float factor);
TimedPtr rotateTo(double seconds, float degrees);  // the shorter way round
TimedPtr rotateBy(double seconds, float degrees);
TimedPtr turnTo(double seconds, float from, float to);  // about the vertical axis, in degrees
TimedPtr fadeTo(double seconds, int opacity);
TimedPtr fadeIn(double seconds);
TimedPtr fadeOut(double seconds);
TimedPtr tintTo(double seconds, Color to);
TimedPtr blink(double seconds, int times);
TimedPtr progress(double seconds, std::function<void(Node*, float)> showPart);  // any other, from 0 to 1

// --- easing -------------------------------------------------------------------------------------------
TimedPtr easeIn(TimedPtr action, float rate);
TimedPtr easeOut(TimedPtr action, float rate);
TimedPtr easeInOut(TimedPtr action, float rate);
TimedPtr easeSineIn(TimedPtr action);
TimedPtr easeSineOut(TimedPtr action);
TimedPtr easeSineInOut(TimedPtr action);
TimedPtr easeExponentialOut(TimedPtr action);
TimedPtr easeBackOut(TimedPtr action);
TimedPtr easeBounceOut(TimedPtr action);
