/*
 * Changes a node over time through small action objects that are stepped frame by frame. An action
 * gets start(), then step() until it returns true, then stop(). Time goes in by reference: a timed
 * action takes what it needs and leaves the rest, which a list hands to its next action in the
 * same frame. TimedAction turns time into a part from 0 to 1, bends it by the ease and passes it
 * to the subclass's show(). The functions at the end build these objects and give them out as
 * owned pointers.
 */
#include "engine/scene/action.h"

#include "engine/scene/node.h"

#include <algorithm>
#include <array>
#include <numbers>

std::unique_ptr<Action> Action::reversed() const { return nullptr; }

// Going back to zero lets a list run the same object round after round; begin() then reads the
// node afresh.
void TimedAction::start(Node& node) {
    elapsed = 0;
    begin(node);
}

bool TimedAction::step(Node& node, double& seconds) {
    // Takes no more than is left of the duration. With a duration of 0.5, 0.4 gone and a step of
    // 0.25, it uses 0.1 and leaves 0.15.
    double used = std::min(seconds, std::max(0.0, duration - elapsed));
    elapsed += used;
    seconds -= used;
    // Sums of many small steps fall a hair short of the end.
    bool ended = duration - elapsed < 1e-6;
    // The end is exactly 1, which subclasses compare against. A duration of 0 has ended at its
    // first step, so it never gets to the division.
    float part = ended ? 1.0f : static_cast<float>(elapsed / duration);
    show(node, ease ? ease(part) : part);
    return ended;
}

namespace {

// Carries out a list of actions one after the other, any number of times.
class Sequence : public Action {
public:
    Sequence(std::vector<ActionPtr> list, int rounds) : actions(std::move(list)), times(rounds) {
        std::erase(actions, nullptr);
    }

    // Starts no child yet. Each one starts in step() when its turn comes, so that it reads the
    // node as the one before left it.
    void start(Node&) override { index = 0, round = 0, started = false; }

    bool step(Node& node, double& seconds) override {
        if (actions.empty()) return true;
        double before = seconds;
        for (;;) {
            if (!started) {
                started = true;
                actions[index]->start(node);
            }
            if (!actions[index]->step(node, seconds)) return false;
            // The child's step can run a callback that leads to stop() on this list. That has
            // already stopped the child, and going on would stop it twice.
            if (!started) return true;  // it has stopped us
            started = false;
            actions[index]->stop(node);
            if (++index < actions.size()) continue;
            index = 0;
            // Rounds are counted once they are done, so 3 ends when round reaches 3. An endless
            // list skips the count, and round can't overflow.
            if (times != Node::forEver && ++round >= times) return true;
            // Rounds that take no time must not go on for ever within one frame.
            if (times == Node::forEver && seconds == before) return false;
            before = seconds;
        }
    }

    void stop(Node& node) override {
        if (started) actions[index]->stop(node);
        started = false;
    }

    ActionPtr reversed() const override {
        std::vector<ActionPtr> back;
        for (auto action = actions.rbegin(); action != actions.rend(); ++action) {
            back.push_back((*action)->reversed());
            // One child without a way back makes the whole list irreversible. The constructor
            // would silently drop the null and leave a list that does something else.
            if (!back.back()) return nullptr;
        }
        return std::make_unique<Sequence>(std::move(back), times);
    }

    bool isEndless() const override {
        // Asks the child whose turn it is: a wait followed by an endless child becomes endless
        // when the wait is over.
        return times == Node::forEver || (index < actions.size() && actions[index]->isEndless());
    }

private:
    std::vector<ActionPtr> actions;
    int times;
    size_t index = 0;
    int round = 0;
    bool started = false;
};

// Carries out a list of actions side by side; ends with the longest.
class Together : public Action {
public:
    explicit Together(std::vector<ActionPtr> list) : actions(std::move(list)) {
        std::erase(actions, nullptr);
    }

    void start(Node& node) override {
        running.assign(actions.size(), true);
        for (auto& action : actions) action->start(node);
    }

    bool step(Node& node, double& seconds) override {
        // Each child gets its own copy of the full step, and the smallest rest is passed on. Of
        // 0.25 seconds, children that need 0.1 and 0.2 leave 0.15 and 0.05, so 0.05 remains.
        double least = seconds;
        bool ended = true;
        for (size_t i = 0; i < actions.size(); ++i) {
            if (!running[i]) continue;
            double left = seconds;
            bool done = actions[i]->step(node, left);
            // stop() empties the flags, so this comes before running[i] is touched again.
            if (running.empty()) return true;  // it has stopped us
            if (done) {
                running[i] = false;
                actions[i]->stop(node);
            } else {
                ended = false;
            }
            least = std::min(least, left);
        }
        seconds = least;
        return ended;
    }

    void stop(Node& node) override {
        for (size_t i = 0; i < running.size(); ++i)
            if (running[i]) actions[i]->stop(node);
        running.clear();
    }

    ActionPtr reversed() const override {
        std::vector<ActionPtr> back;
        for (auto& action : actions) {
            back.push_back(action->reversed());
            if (!back.back()) return nullptr;
        }
        return std::make_unique<Together>(std::move(back));
    }

    bool isEndless() const override {
        for (size_t i = 0; i < running.size(); ++i)
            if (running[i] && !actions[i]->isEndless()) return false;
        return true;
    }

private:
    std::vector<ActionPtr> actions;
    std::vector<bool> running;
};

// Calls a function and ends in the same step, leaving the seconds untouched, so the next action in
// a list follows within the frame. Its reverse is the same call: a reversed show() still shows.
class Call : public Action {
public:
    explicit Call(std::function<void(Node*)> toCall) : function(std::move(toCall)) {}
    bool step(Node& node, double&) override {
        if (function) function(&node);
        return true;
    }
    ActionPtr reversed() const override { return std::make_unique<Call>(function); }

private:
    std::function<void(Node*)> function;
};

// Any timed action that is a pure function of the part.
class Progress : public TimedAction {
public:
    Progress(double seconds, std::function<void(Node*, float)> toShow) :
        TimedAction(seconds),
        function(std::move(toShow)) {}
    void show(Node& node, float part) override { function(&node, part); }
    ActionPtr reversed() const override {
        auto back = [function = function](Node* node, float part) { function(node, 1 - part); };
        return std::make_unique<Progress>(duration, back);
    }

private:
    std::function<void(Node*, float)> function;
};

// Moves by the difference to the last step, so that what others do to the place adds up.
class Move : public TimedAction {
public:
    Move(double seconds, Point way, bool isTo, float high = 0, int times = 0) :
        TimedAction(seconds),
        target(way),
        to(isTo),
        height(high),
        jumps(times) {}

    void begin(Node& node) override {
        start = last = node.getPosition();
        // A place and a difference both become a way from the present start, so a repeated
        // moveBy() goes on from where the last round ended.
        way = to ? target - start : target;
    }
    void show(Node& node, float part) override {
        // If this action left the node at x 10 and something else has put it at 13, the start and
        // the rest of the path shift by 3.
        start += node.getPosition() - last;
        Point now = start + way * part;
        // Snaps only from this close; a node that others have pushed aside keeps the difference.
        if (to && part == 1 && (now - target).length() < 0.01f) now = target;  // sums are a hair off
        if (jumps > 0) {
            // How far the present jump has come. With 2 jumps, a part of 0.25 gives 0.5, and 4 *
            // 0.5 * 0.5 is 1, the full height. At part 1 it is 0 again, so the node lands.
            float hop = std::fmod(part * static_cast<float>(jumps), 1.0f);
            now.y += height * 4 * hop * (1 - hop);
        }
        node.setPosition(now);
        // Holds the hop too, so that the next step doesn't take this action's own jump for a move
        // by others.
        last = node.getPosition();
    }
    ActionPtr reversed() const override {
        // A move to a place doesn't know beforehand where it will start, so it can't be turned
        // round.
        return to ? nullptr : std::make_unique<Move>(duration, target * -1, false, height, jumps);
    }

private:
    Point target, way, start, last;
    bool to;
    float height;
    int jumps;
};

// Leads up to two numbers of a node to a target, or on by a difference.
class Change : public TimedAction {
public:
    using Get = Point (*)(const Node&);
    using Set = void (*)(Node&, Point);
    enum Kind { To, By, Times };

    Change(double seconds, Get getter, Set setter, Point value, Kind how) :
        TimedAction(seconds),
        get(getter),
        set(setter),
        target(value),
        kind(how) {}

    void begin(Node& node) override {
        // Read at each start, so a repeated By or Times builds on the last round. Times with a
        // scale of 2 and a factor of 1.5 ends at 3.
        from = get(node);
        end = kind == To ? target : kind == By ? from + target : Point{from.x * target.x, from.y * target.y};
    }
    // Sets the value outright, so unlike Move it overrides what others did since the last step. At
    // 1 the end is taken without rounding.
    void show(Node& node, float part) override { set(node, part == 1 ? end : from + (end - from) * part); }
    ActionPtr reversed() const override {
        if (kind == To) return nullptr;
        Point back = kind == By ? target * -1 : Point{1 / target.x, 1 / target.y};
        return std::make_unique<Change>(duration, get, set, back, kind);
    }

private:
    Get get;
    Set set;
    Point target, from, end;
    Kind kind;
};

Point scaleOf(const Node& node) { return {node.getScaleX(), node.getScaleY()}; }
void setScaleOf(Node& node, Point to) { node.setScale(to.x, to.y); }
Point rotationOf(const Node& node) { return {node.getRotation(), 0}; }
void setRotationOf(Node& node, Point to) { node.setRotation(to.x); }
Point opacityOf(const Node& node) { return {static_cast<float>(node.getOpacity()), 0}; }
void setOpacityOf(Node& node, Point to) { node.setOpacity(static_cast<int>(std::lround(to.x))); }

// Turns to an angle the shorter way round.
class RotateTo : public TimedAction {
public:
    RotateTo(double seconds, float degrees) : TimedAction(seconds), target(degrees) {}
    void begin(Node& node) override {
        from = node.getRotation();
        // Gives -180 to 180. From 350 to 10 the difference is -340, which becomes 20, so the node
        // turns on through 360.
        way = std::remainder(target - from, 360.0f);
    }
    void show(Node& node, float part) override { node.setRotation(part == 1 ? target : from + way * part); }

private:
    float target, from = 0, way = 0;
};

// Blends red, green and blue from the node's colour at the start to the target. The part is
// clamped because an ease may pass 1, and 280 would wrap to 24 in a uint8_t.
class TintTo : public TimedAction {
public:
    TintTo(double seconds, Color to) : TimedAction(seconds), target(to) {}
    void begin(Node& node) override { from = node.getColor(); }
    void show(Node& node, float part) override {
        auto mix = [part](uint8_t a, uint8_t b) {
            return static_cast<uint8_t>(
                std::lround(a + (static_cast<float>(b) - a) * std::clamp(part, 0.0f, 1.0f)));
        };
        node.setColor({mix(from.r, target.r), mix(from.g, target.g), mix(from.b, target.b)});
    }

private:
    Color target, from;
};

// Shows and hides a node; leaves it as it was.
class Blink : public TimedAction {
public:
    Blink(double seconds, int count) : TimedAction(seconds), times(count) {}
    void begin(Node& node) override { before = node.isVisible(); }
    void show(Node& node, float part) override {
        // Each blink is hidden first, then shown. With 2 blinks, a part of 0.1 gives 0.2, hidden,
        // and 0.3 gives 0.6, shown.
        node.setVisible(part < 1 ? std::fmod(part * static_cast<float>(times), 1.0f) > 0.5f : before);
    }
    // Matters when the action is broken off while the node is hidden.
    void stop(Node& node) override { node.setVisible(before); }
    ActionPtr reversed() const override { return std::make_unique<Blink>(duration, times); }

private:
    int times;
    bool before = true;
};

TimedPtr change(double seconds, Change::Get get, Change::Set set, Point to, Change::Kind kind) {
    return std::make_unique<Change>(seconds, get, set, to, kind);
}

// An action has one ease, so easing it twice keeps the later curve and doesn't combine them. The
// action must not be null.
TimedPtr eased(TimedPtr action, std::function<float(float)> curve) {
    action->ease = std::move(curve);
    return action;
}

}  // namespace

ActionPtr sequenceOf(std::vector<ActionPtr> actions) {
    return std::make_unique<Sequence>(std::move(actions), 1);
}
ActionPtr togetherOf(std::vector<ActionPtr> actions) {
    return std::make_unique<Together>(std::move(actions));
}
ActionPtr forever(ActionPtr action) { return repeat(Node::forEver, std::move(action)); }
ActionPtr repeat(int times, ActionPtr action) {
    return std::make_unique<Sequence>(actionList(std::move(action)), times);
}
// The given action stays with the caller and must not be null. The result may be, and a list drops
// a null silently.
ActionPtr reversed(const ActionPtr& action) { return action->reversed(); }

ActionPtr callWith(std::function<void(Node*)> function) {
    return std::make_unique<Call>(std::move(function));
}
ActionPtr call(std::function<void()> function) {
    return callWith([function = std::move(function)](Node*) { function(); });
}
ActionPtr show() {
    return callWith([](Node* node) { node->setVisible(true); });
}
ActionPtr hide() {
    return callWith([](Node* node) { node->setVisible(false); });
}
ActionPtr place(Point at) {
    return callWith([at](Node* node) { node->setPosition(at); });
}
ActionPtr removeSelf() {
    return callWith([](Node* node) { node->remove(); });
}

TimedPtr progress(double seconds, std::function<void(Node*, float)> showPart) {
    return std::make_unique<Progress>(seconds, std::move(showPart));
}
TimedPtr wait(double seconds) {
    return progress(seconds, [](Node*, float) {});
}
TimedPtr moveTo(double seconds, Point to) { return std::make_unique<Move>(seconds, to, true); }
TimedPtr moveBy(double seconds, Point by) { return std::make_unique<Move>(seconds, by, false); }
TimedPtr jumpTo(double seconds, Point to, float height, int jumps) {
    return std::make_unique<Move>(seconds, to, true, height, jumps);
}
TimedPtr jumpBy(double seconds, Point by, float height, int jumps) {
    return std::make_unique<Move>(seconds, by, false, height, jumps);
}
TimedPtr scaleTo(double seconds, float to) { return scaleTo(seconds, to, to); }
TimedPtr scaleTo(double seconds, float x, float y) {
    return change(seconds, scaleOf, setScaleOf, {x, y}, Change::To);
}
TimedPtr scaleBy(double seconds, float factor) {
    return change(seconds, scaleOf, setScaleOf, {factor, factor}, Change::Times);
}
TimedPtr rotateTo(double seconds, float degrees) { return std::make_unique<RotateTo>(seconds, degrees); }
// Adds the full angle, so 720 makes two turns, where rotateTo() goes half a turn at most.
TimedPtr rotateBy(double seconds, float degrees) {
    return change(seconds, rotationOf, setRotationOf, {degrees, 0}, Change::By);
}
// Runs from the angle given, whatever the node's own is, which is why it can be reversed.
TimedPtr turnTo(double seconds, float from, float to) {
    return progress(seconds,
                    [from, to](Node* node, float part) { node->setTurn(from + (to - from) * part); });
}
TimedPtr fadeTo(double seconds, int opacity) {
    return change(seconds, opacityOf, setOpacityOf, {static_cast<float>(opacity), 0}, Change::To);
}
TimedPtr fadeIn(double seconds) { return fadeTo(seconds, 255); }
TimedPtr fadeOut(double seconds) { return fadeTo(seconds, 0); }
TimedPtr tintTo(double seconds, Color to) { return std::make_unique<TintTo>(seconds, to); }
TimedPtr blink(double seconds, int times) { return std::make_unique<Blink>(seconds, times); }

TimedPtr easeIn(TimedPtr action, float rate) {
    return eased(std::move(action), [rate](float t) { return std::pow(t, rate); });
}
// With rate 2, half the time shows about 0.71 of the way, where easeIn() shows 0.25. The rate must
// not be 0.
TimedPtr easeOut(TimedPtr action, float rate) {
    return eased(std::move(action), [rate](float t) { return std::pow(t, 1 / rate); });
}
TimedPtr easeInOut(TimedPtr action, float rate) {
    return eased(std::move(action), [rate](float t) {
        return t < 0.5f ? std::pow(t * 2, rate) / 2 : 1 - std::pow(2 - t * 2, rate) / 2;
    });
}
static constexpr float pi = std::numbers::pi_v<float>;
// The sine curves return a plain 1 at the end, because the rounded pi could leave them a hair off
// and miss the tests for part == 1.
TimedPtr easeSineIn(TimedPtr action) {
    return eased(std::move(action), [](float t) { return t < 1 ? 1 - std::cos(t * pi / 2) : 1; });
}
TimedPtr easeSineOut(TimedPtr action) {
    return eased(std::move(action), [](float t) { return t < 1 ? std::sin(t * pi / 2) : 1; });
}
TimedPtr easeSineInOut(TimedPtr action) {
    return eased(std::move(action), [](float t) { return t < 1 ? (1 - std::cos(t * pi)) / 2 : 1; });
}
TimedPtr easeExponentialOut(TimedPtr action) {
    // Halfway after a tenth of the time. The formula gives only about 0.999 at the end, so 1 is
    // set there.
    return eased(std::move(action), [](float t) { return t < 1 ? 1 - std::pow(2.0f, -10 * t) : 1; });
}
static constexpr float overshoot = 1.70158f;
TimedPtr easeBackOut(TimedPtr action) {
    return eased(std::move(action), [](float t) {
        t -= 1;
        // With t now running from -1 to 0, this goes from 0 up to about 1.1 and settles back at 1.
        return t * t * ((overshoot + 1) * t + overshoot) + 1;
    });
}
TimedPtr easeBounceOut(TimedPtr action) {
    return eased(std::move(action), [](float t) {
        // Four hops of falling height, each a piece of the same parabola.
        constexpr float curve = 7.5625f;
        // The rows are in order of time, and the first whose end lies ahead is used. The value
        // reaches 1 at 1 / 2.75, dips to 0.75 at 1.5 / 2.75, then less deep each time.
        for (auto [end, middle, floor] : {std::array{1 / 2.75f, 0.0f, 0.0f},
                                          {2 / 2.75f, 1.5f / 2.75f, 0.75f},
                                          {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f}})
            if (t < end) return curve * (t - middle) * (t - middle) + floor;
        return t < 1 ? curve * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f : 1;
    });
}
