/*
 * Keeps the tree of nodes, works out where they lie and in what colour they are drawn, and moves
 * their actions and timers on. A parent holds its children sorted by z, which drawing relies on,
 * and they point back to it with a plain pointer. Setters mark the transform as old, and it is
 * worked out again when next asked for. A running node with work joins the director's busy list,
 * is stepped from there, and parts once its work is done or it leaves the scene.
 */
#include "engine/scene/node.h"

#include "engine/draw/renderer.h"
#include "engine/scene/scene.h"

#include <algorithm>
#include <numbers>

// What a node is doing. An action may stop itself or others, and start new ones, while it is carried out:
// what has ended lies in `ended` until the step is over.
struct Node::Work {
    struct List {
        std::vector<ActionPtr> items;  // null where one has ended
        std::vector<ActionPtr> ended;

        // The slot is emptied before stop() is called, so code run from there finds this action
        // gone, while `ended` keeps the object alive.
        void end(Node& node, size_t i) {
            ended.push_back(std::move(items[i]));
            ended.back()->stop(node);
        }
        const Action* add(ActionPtr action) {
            // Noted so that step() passes over what was started in this very frame; its first step
            // comes in a later one.
            action->born = Director::get().frameNumber();
            return items.emplace_back(std::move(action)).get();
        }
        void step(Node& node, double seconds) {
            for (size_t i = 0; i < items.size() && node.running && !node.paused; ++i) {
                if (!items[i] || items[i]->born == Director::get().frameNumber()) continue;
                double left = seconds;
                // An action may have ended itself inside its step; its slot is null then and must
                // not be ended twice.
                if (items[i]->step(node, left) && items[i]) end(node, i);
            }
        }
        void clean() {
            std::erase(items, nullptr);
            ended.clear();
        }
        bool any() const {
            return std::any_of(items.begin(), items.end(), [](auto& item) { return item != nullptr; });
        }
    };
    template<class Which> void stop(Node& node, List& list, Which which) {
        for (size_t i = 0; i < list.items.size(); ++i)
            if (list.items[i] && which(*list.items[i])) list.end(node, i);
        // Erasing slots while a step walks the list would shift those it has yet to reach, so
        // Node::step() cleans up afterwards.
        if (!stepping) list.clean();
    }

    List actions, timers;
    int place = -1;  // among the director's busy nodes
    Timer lastTimer = 0;
    bool stepping = false;
};

namespace {

// Calls back every so many seconds, or each frame.
class TimerAction : public Action {
public:
    TimerAction(double seconds, double delay, int count, std::function<void(double)> toCall) :
        interval(seconds),
        waiting(delay < 0 ? seconds : delay),
        left(count),
        callback(std::move(toCall)) {}

    bool step(Node&, double& seconds) override {
        if (interval <= 0 && waiting <= 0) return fire(seconds);
        waiting -= seconds;
        // Catches up after a long frame: with an interval of 0.5 and a step of 1.2, waiting falls
        // from 0.5 to -0.7, fires, rises to -0.2, fires again and stops at 0.3. The margin keeps a
        // rounding error from putting a call off by a frame.
        while (waiting <= 1e-6) {
            if (fire(seconds)) return true;
            // The callback may have cancelled its own timer, and with an interval of 0 the loop
            // would not end.
            if (stopped || interval <= 0) break;
            waiting += interval;
        }
        return false;
    }
    void stop(Node&) override { stopped = true; }
    bool isEndless() const override { return left == Node::forEver; }

private:
    bool fire(double seconds) {
        callback(seconds);
        return left != Node::forEver && --left <= 0;
    }

    double interval, waiting;
    int left;
    std::function<void(double)> callback;
    bool stopped = false;
};

float radians(float degrees) { return degrees * std::numbers::pi_v<float> / 180; }

}  // namespace

Color Tint::over(Color own) const {
    // Adding 127 rounds to the nearest value: 200 times 200 gives 40127 / 255 = 157, where plain
    // division would give 156.
    auto times = [](int a, int b) { return static_cast<uint8_t>((a * b + 127) / 255); };
    return {times(own.r, color.r), times(own.g, color.g), times(own.b, color.b), times(own.a, color.a)};
}

Node::Node() = default;

// Children that are held elsewhere live on and must not point to a parent that is gone.
Node::~Node() {
    for (auto& kid : kids) kid->parent = nullptr;
}

// --- children ---------------------------------------------------------------------------------------------

void Node::attach(Node* child, const Place& place) {
    Ref<Node> held(child);
    if (child->parent) child->parent->detach(child);
    auto or_ = [](float value, float own) { return std::isnan(value) ? own : value; };
    if (!std::isnan(place.anchor.x)) child->setAnchor(place.anchor);
    // x decides whether a position is given at all; y may then be left out and stays as it was.
    if (!std::isnan(place.at.x)) child->setPosition({place.at.x, or_(place.at.y, child->position.y)});
    if (!std::isnan(place.scale)) child->setScale(place.scale);
    if (!std::isnan(place.rotation)) child->setRotation(place.rotation);
    if (place.opacity >= 0) child->setOpacity(place.opacity);
    if (place.tag != -1) child->tag = place.tag;
    // Unlike the rest, z is not kept: without one the child gets 0. It must be set before
    // insert(), which sorts by it.
    child->z = place.z;
    child->parent = this;
    insert(held);
    if (running) child->enter();
}

// Goes after those with the same z: among 0, 0, 1 a new 0 lands at index 2.
void Node::insert(Ref<Node> child) {
    auto behind = [](int value, const Ref<Node>& other) { return value < other->z; };
    kids.insert(std::upper_bound(kids.begin(), kids.end(), child->z, behind), child);
}

// Leaves the child's actions and timers alone, so a node that is added elsewhere goes on with
// them. The parent is cleared before leave(), so onLeave() finds none.
void Node::detach(Node* child) {
    auto found = std::find(kids.begin(), kids.end(), child);
    if (found == kids.end()) return;
    Ref<Node> held = *found;
    kids.erase(found);
    child->parent = nullptr;
    if (child->running) child->leave();
}

static void quieten(Node& node) {
    node.stopActions();
    node.cancelTimers();
    for (auto& kid : node.children()) quieten(*kid);
}

void Node::remove() {
    if (!parent) return;
    Ref<Node> self(this);
    keepForFrame(this);  // who removes it may still be busy inside it
    parent->detach(this);
    // Leaving the scene merely suspends work, which would go on after a later add(); this ends it
    // in the whole branch.
    quieten(*this);
}

void Node::removeChildren() {
    while (!kids.empty()) Ref<Node>(kids.back())->remove();
}

Node* Node::child(int wanted) const {
    auto found = std::find_if(kids.begin(), kids.end(), [wanted](auto& kid) { return kid->tag == wanted; });
    return found == kids.end() ? nullptr : found->get();
}

Scene* Node::getScene() const {
    auto node = const_cast<Node*>(this);
    while (node->parent) node = node->parent;
    return dynamic_cast<Scene*>(node);
}

void Node::setZ(int value) {
    z = value;
    if (!parent) return;
    Ref<Node> self(this);
    // Sorted in again without leaving and entering. `self` keeps the node alive while the list
    // doesn't hold it.
    std::erase(parent->kids, this);
    parent->insert(self);
}

// --- place and form ---------------------------------------------------------------------------------------

void Node::setPosition(Point to) { position = to, changed(); }
void Node::setScale(float x, float y) { scaleX = x, scaleY = y, changed(); }
void Node::setRotation(float degrees) { rotation = degrees, changed(); }
void Node::setSkew(float x, float y) { skewX = x, skewY = y, changed(); }
void Node::setTurn(float degrees) { turn = degrees, changed(); }
void Node::setAnchor(Point fraction) { anchor = fraction, changed(); }
void Node::setPositionIsAnchor(bool on) { positionIsAnchor = on, changed(); }
void Node::setContentSize(Size to) { size = to, changed(); }

const Affine& Node::toParent() const {
    if (!transformOld) return transform;
    transformOld = false;
    Point pivot{anchor.x * size.width, anchor.y * size.height};
    // With size 100 x 50, anchor (0.5, 0.5), position (200, 100) and scale 2, the pivot is (50,
    // 25) and the lower left corner lands at (200 - 100, 100 - 50) = (100, 50). With
    // positionIsAnchor off, the corner lies at the position itself while the scale is 1.
    Point at = positionIsAnchor ? position : position + pivot;
    float width = turn == 0 ? scaleX : scaleX * std::cos(radians(turn));
    if (rotation == 0 && skewX == 0 && skewY == 0) {
        transform = {width, 0, 0, scaleY, at.x - pivot.x * width, at.y - pivot.y * scaleY};
    } else {
        // Negated because rotation counts clockwise while y points up.
        float sine = std::sin(radians(-rotation)), cosine = std::cos(radians(-rotation));
        Affine turned{cosine, sine, -sine, cosine, at.x, at.y};
        Affine skewed{1, std::tan(radians(skewY)), std::tan(radians(skewX)), 1, 0, 0};
        // Works from right to left: scaled about the pivot, then skewed, then rotated and moved
        // into place.
        transform = turned * skewed * Affine{width, 0, 0, scaleY, -pivot.x * width, -pivot.y * scaleY};
    }
    return transform;
}

Affine Node::toScreen() const {
    Affine whole = toParent();
    for (Node* above = parent; above; above = above->parent) whole = above->toParent() * whole;
    return whole;
}

bool Node::covers(Point onScreen) const {
    Affine there = toScreen();
    if (there.a * there.d == there.b * there.c) return false;
    return Rect{0, 0, size.width, size.height}.contains(there.inverse() * onScreen);
}

Rect Node::getBoundingBox() const { return toParent().bounds({0, 0, size.width, size.height}); }

// --- look -------------------------------------------------------------------------------------------------

void Node::setOpacity(int to) { color.a = static_cast<uint8_t>(std::clamp(to, 0, 255)); }

bool Node::isShown() const { return visible && (!parent || parent->isShown()); }

void Node::draw(Renderer&, const Affine&, Color) {}

void Node::visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) {
    if (visible) drawWithChildren(renderer, parentToScreen * toParent(), tint);
}

void Node::drawWithChildren(Renderer& renderer, const Affine& toScreen, Tint tint) {
    Color shade = tint.over(color);
    // Starts out white, so what doesn't cascade leaves the children untinted. Alpha is set on its
    // own because copying the shade brings it along.
    Tint below;
    if (cascadeColor) below.color = shade;
    below.color.a = cascadeOpacity ? shade.a : 255;
    size_t i = 0;
    for (; i < kids.size() && kids[i]->z < 0; ++i) kids[i]->visit(renderer, toScreen, below);
    draw(renderer, toScreen, shade);
    for (; i < kids.size(); ++i) kids[i]->visit(renderer, toScreen, below);
}

// --- actions and timers -----------------------------------------------------------------------------------

Node::Work& Node::work() {
    if (!jobs) jobs = std::make_unique<Work>();
    // The director keeps the address of `place`, which stays the same because Work lies on the
    // heap. A node that isn't running joins in enter().
    if (running && jobs->place < 0) Director::get().join(this, jobs->place);
    return *jobs;
}

const Action* Node::run(ActionPtr action, int actionTag) {
    if (!action) return nullptr;
    action->tag = actionTag;
    action->start(*this);
    return work().actions.add(std::move(action));
}

void Node::stop(const Action* action) {
    if (jobs) jobs->stop(*this, jobs->actions, [action](auto& one) { return &one == action; });
}
void Node::stopActions() {
    if (jobs) jobs->stop(*this, jobs->actions, [](auto&) { return true; });
}
void Node::stopActions(int wanted) {
    if (jobs) jobs->stop(*this, jobs->actions, [wanted](auto& one) { return one.tag == wanted; });
}
bool Node::isRunningActions() const { return jobs && jobs->actions.any(); }

bool Node::isComingToAnEnd() const {
    auto ends = [](auto& one) { return one && !one->isEndless(); };
    return jobs && !paused &&
           (std::any_of(jobs->actions.items.begin(), jobs->actions.items.end(), ends) ||
            std::any_of(jobs->timers.items.begin(), jobs->timers.items.end(), ends));
}

Node::Timer Node::every(double seconds, std::function<void()> callback, double delay, int times) {
    auto plain = [callback = std::move(callback)](double) { callback(); };
    return startTimer(std::make_unique<TimerAction>(seconds, delay, times, std::move(plain)));
}
Node::Timer Node::eachFrame(std::function<void(double)> callback) {
    return startTimer(std::make_unique<TimerAction>(0, 0, forEver, std::move(callback)));
}
Node::Timer Node::startTimer(ActionPtr timer) {
    // Numbers count up per node, so they mean something only to the node that gave them. work()
    // also creates `jobs`, used below.
    timer->tag = ++work().lastTimer;
    return jobs->timers.add(std::move(timer))->tag;
}
void Node::cancel(Timer timer) {
    if (jobs) jobs->stop(*this, jobs->timers, [timer](auto& one) { return one.tag == timer; });
}
void Node::cancelTimers() {
    if (jobs) jobs->stop(*this, jobs->timers, [](auto&) { return true; });
}

void Node::pause() { paused = true; }
void Node::resume() { paused = false; }

void Node::step(double seconds) {
    // A callback may drop the last other reference while the lists are still in use.
    Ref<Node> self(this);
    Work& now = *jobs;
    if (now.stepping) return;  // a callback runs the frame itself
    now.stepping = true;
    now.actions.step(*this, seconds);
    now.timers.step(*this, seconds);
    now.stepping = false;
    now.actions.clean();
    now.timers.clean();
    // If the node left the scene during the step, its place is -1 already and it must not part
    // again.
    if (now.place >= 0 && now.actions.items.empty() && now.timers.items.empty())
        Director::get().part(now.place);
}

void Node::enter() {
    running = true;
    if (jobs) work();
    Ref<Node> self(this);
    onEnter();
    // Children added in onEnter() were entered by attach() and are passed over. The loop stops if
    // a callback takes this node out of the scene.
    for (size_t i = 0; i < kids.size() && running; ++i)
        if (!kids[i]->running) Ref<Node>(kids[i])->enter();
}

void Node::leave() {
    running = false;
    // The work itself is kept and goes on from where it stood after the next enter().
    if (jobs && jobs->place >= 0) Director::get().part(jobs->place);
    Ref<Node> self(this);
    // Last child first, and before this node's own onLeave(). The index is checked again because a
    // callback may remove children.
    for (size_t i = kids.size(); i-- > 0;)
        if (i < kids.size() && kids[i]->running) Ref<Node>(kids[i])->leave();
    onLeave();
}
