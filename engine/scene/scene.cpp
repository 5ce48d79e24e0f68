/*
 * Holds the stack of scenes, moves the game on frame by frame, draws it and hands touches and the
 * back key to layers. A change of scene is just noted when asked for; the next frame() that isn't
 * paused starts it, and the old scene stays in `leaving` until the change is over, at once for a
 * cut. Nodes with work lie in `busy`, which is packed after the steps of a frame. A touch belongs
 * to the listener that claimed it until it ends, is cancelled or the listener is gone.
 */
#include "engine/scene/scene.h"

#include "engine/base/clock.h"
#include "engine/base/post.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"

#include <algorithm>
#include <numbers>

bool Scene::init() {
    setContentSize(Director::designSize);
    return true;
}

Director& Director::get() {
    static Director& director = *new Director;  // scenes don't outlive the process in any order
    return director;
}

// --- scenes -----------------------------------------------------------------------------------------------

void Director::replace(Scene* scene, Transition how) {
    if (!scene) return;
    Ref<Scene> before = running();
    stack.assign(1, scene);
    change(before, how);
}

void Director::push(Scene* scene, Transition how) {
    if (!scene) return;
    Ref<Scene> before = running();
    stack.emplace_back(scene);
    change(before, how);
}

void Director::pop(Transition how) {
    if (stack.size() < 2) return;  // the last one stays
    Ref<Scene> before = running();
    stack.pop_back();
    change(before, how);
}

void Director::change(Ref<Scene> before, Transition how) {
    if (before == running()) return;
    if (before) keepForFrame(before);  // its own button may have asked for the change
    touchCancelled();
    // A scene that was asked for but never ran gives way without a trace.
    if (changing == Asked) before = leaving;
    else endChange();
    // Asking for B and then for C while A is on the screen leaves A here; B was not entered, so it
    // has nothing to leave.
    leaving = before;
    transition = before ? how : Transition{};
    transitionTime = 0;
    changing = Asked;
}

void Director::startChange() {
    changing = Running;
    // For a cut the old scene leaves before the new one enters; otherwise both run side by side
    // until endChange().
    if (transition.kind == Transition::Cut) endChange();
    Ref<Scene> scene = running();
    if (scene && !scene->isRunning()) scene->enter();
}

void Director::endChange() {
    changing = Still;
    // After a push and a pop within one frame the leaving scene is the running one again and must
    // stay.
    if (leaving && leaving != running() && leaving->isRunning()) leaving->leave();
    if (leaving) post(sheets::dropUnused);  // once the frame has let go of it
    leaving = nullptr;
}

// --- the screen -------------------------------------------------------------------------------------------

Rect Director::viewport() const {
    if (stretched) return {0, 0, frameSize.width, frameSize.height};
    // The smaller factor lets the whole design fit: a frame of 1920 x 1080 gives 2.4 and 2.25, so
    // the inner size is 1800 x 1080 with a border of 60 on the left.
    float fit = std::min(frameSize.width / designSize.width, frameSize.height / designSize.height);
    Size inner{std::round(designSize.width * fit), std::round(designSize.height * fit)};
    return {std::floor((frameSize.width - inner.width) / 2),
            std::floor((frameSize.height - inner.height) / 2), inner.width, inner.height};
}

Point Director::toDesign(Point pixel) const {
    Rect view = viewport();
    // y is turned over, as pixels count from the top and the design from the bottom. In that same
    // frame, pixel (960, 540) becomes (400, 240). A touch on a border lands outside the design.
    return {(pixel.x - view.x) * designSize.width / view.width,
            (frameSize.height - pixel.y - view.y) * designSize.height / view.height};
}

void Director::frame(double seconds) {
    // Counted first, so that what is started from here on bears this frame's number and waits for
    // a later one.
    ++frames;
    Clock::advance(seconds);
    runPosted();
    if (!paused) {
        size_t count = busy.size();  // what enters now is first seen as it was built
        if (changing == Asked) startChange();
        for (size_t i = 0; i < count; ++i)
            if (Ref<Node> node = busy[i].first) node->step(seconds);
        // Nodes that part leave a hole, so that indexes hold during the steps. Here the rest close
        // up, and each node's place is rewritten through its pointer: with the second of three
        // gone, the third moves from 2 to 1.
        int kept = 0;
        for (auto& entry : busy)
            if (entry.first) busy[static_cast<size_t>(*entry.second = kept++)] = entry;
        busy.resize(static_cast<size_t>(kept));
        if (changing == Running && (transitionTime += seconds) >= transition.seconds) endChange();
    }
    endFrameObjects();
}

void Director::draw(Renderer& renderer) {
    renderer.begin(frameSize, viewport(), designSize);
    if (changing == Running && leaving) drawChange(renderer);
    else if (Scene* scene = changing == Asked ? leaving.get() : running()) scene->visit(renderer, {}, {});
    renderer.end();
}

void Director::drawChange(Renderer& renderer) {
    float part = static_cast<float>(std::min(1.0, transitionTime / transition.seconds));
    Rect whole{0, 0, designSize.width, designSize.height};
    switch (transition.kind) {
    case Transition::Cut: break;
    case Transition::Fade: {
        (part < 0.5f ? leaving : stack.back())->visit(renderer, {}, {});
        Color veil = transition.through;
        // The veil is at 127 after a quarter of the time and at 255 halfway, so the scenes are
        // swapped under full cover.
        veil.a = static_cast<uint8_t>(255 * (1 - std::abs(2 * part - 1)));
        renderer.quad(nullptr, {}, whole, {}, veil);
        break;
    }
    case Transition::Sweep: {
        leaving->visit(renderer, {}, {});
        // The new scene shows in a fan that opens clockwise from the top.
        constexpr int slices = 64;
        Point middle = designSize.middle();
        std::vector<Vertex> fan{{middle.x, middle.y, 0, 0, white}};
        std::vector<uint16_t> corners;
        for (int i = 0; i <= slices; ++i) {
            float angle = 2 * std::numbers::pi_v<float> * part * static_cast<float>(i) / slices;
            // A radius of 500 reaches past the corners of the design, which lie about 466 from its
            // middle.
            fan.push_back({middle.x + 500 * std::sin(angle), middle.y + 500 * std::cos(angle), 0, 0, white});
            if (i) corners.insert(corners.end(), {0, static_cast<uint16_t>(i), static_cast<uint16_t>(i + 1)});
        }
        renderer.beginMask();
        renderer.triangles(nullptr, fan, corners);
        renderer.useMask();
        running()->visit(renderer, {}, {});
        renderer.endMask();
        break;
    }
    }
}

void Director::join(Node* node, int& place) {
    // The address is kept too, so `place` must stay where it is until part().
    place = static_cast<int>(busy.size());
    busy.emplace_back(node, &place);
}

void Director::part(int& place) {
    busy[static_cast<size_t>(place)] = {};
    place = -1;
}

// --- touches and keys -------------------------------------------------------------------------------------

// All layers that are to be seen, from the back to the front.
void Director::gather(Node* node, std::vector<Layer*>& found) {
    if (!node->isVisible()) return;
    auto layer = dynamic_cast<Layer*>(node);
    // A deaf layer shuts out its whole branch, including layers that are not deaf themselves.
    if (layer && layer->deaf) return;
    auto& kids = node->children();
    size_t i = 0;
    for (; i < kids.size() && kids[i]->getZ() < 0; ++i) gather(kids[i], found);
    if (layer) found.push_back(layer);
    for (; i < kids.size(); ++i) gather(kids[i], found);
}

static bool isWithin(const Node* node, const Node* outer) {
    while (node && node != outer) node = node->getParent();
    return node;
}

const Layer* Director::frontWindow() const {
    std::vector<Layer*> layers;
    if (running()) gather(running(), layers);
    auto window = std::find_if(layers.rbegin(), layers.rend(), [](Layer* layer) { return layer->isModal(); });
    return window == layers.rend() ? nullptr : *window;
}

std::vector<TouchListener*> Director::inDrawingOrder() const {
    std::vector<Layer*> layers;
    std::vector<TouchListener*> found;
    if (running()) gather(running(), layers);
    // The window in front leaves out what was there before it, and what lies behind it. Others don't count:
    // one that was opened behind it later has its turn when this one is closed.
    const Layer* window = frontWindow();
    bool isInFront = !window;
    for (Layer* layer : layers) {
        // Layers inside the window with z below 0 are gathered before it, so the order alone would
        // miss them.
        if (!window || isWithin(layer, window) || (isInFront && layer->entered > window->modalSince))
            found.push_back(layer);
        isInFront |= layer == window;
    }
    // Listeners outside the scene are not held back by a window. Being last here, they come first
    // once touchOrder() reverses the list.
    found.insert(found.end(), listeners.begin(), listeners.end());
    return found;
}

std::vector<TouchListener*> Director::touchOrder() const {
    auto order = inDrawingOrder();
    std::erase_if(order, [](auto listener) { return !listener->isTouchEnabled(); });
    std::reverse(order.begin(), order.end());
    // Lower values are asked first, and equal ones stay front to back: with A behind B, both at 0,
    // B comes first; with A at -1, A does.
    std::stable_sort(order.begin(), order.end(),
                     [](auto a, auto b) { return a->getTouchPriority() < b->getTouchPriority(); });
    return order;
}

void Director::touchBegan(Point pixel) {
    if (claimer) touchCancelled();
    if (isChanging() || paused) return;
    Point at = toDesign(pixel);
    touch = {at, at, at, pixel};
    for (TouchListener* listener : touchOrder()) {
        // Asked again because a listener before it may have switched it off in its onTouchBegan().
        if (!listener->isTouchEnabled() || !listener->onTouchBegan(touch)) continue;
        claimer = listener;
        claimerNode = dynamic_cast<Node*>(listener);
        return;
    }
}

// A claimer that has left the scene, or was switched off, hears no more than that it is over.
bool Director::claimerIsThere() {
    if (!claimer) return false;
    bool outside = std::count(listeners.begin(), listeners.end(), claimer) > 0;
    // Null when the node has been destroyed, in which case the claimer is dropped without being
    // called.
    Ref<Node> node = claimerNode.get();
    if (outside || (node && node->isRunning())) {
        if (claimer->isTouchEnabled()) return true;
        std::exchange(claimer, nullptr)->onTouchCancelled(touch);
    }
    claimer = nullptr;
    return false;
}

void Director::moveTouch(Point pixel) {
    touch.before = touch.at;
    touch.at = toDesign(pixel);
    touch.view = pixel;
}

void Director::touchMoved(Point pixel) {
    if (!claimerIsThere()) return;
    moveTouch(pixel);
    claimer->onTouchMoved(touch);
}

void Director::touchEnded(Point pixel) {
    if (!claimerIsThere()) return;
    moveTouch(pixel);
    // Cleared before the call, since the callback may change the scene, and touchCancelled() would
    // then cancel a touch that has already ended.
    std::exchange(claimer, nullptr)->onTouchEnded(touch);
}

void Director::touchCancelled() {
    if (claimerIsThere()) std::exchange(claimer, nullptr)->onTouchCancelled(touch);
}

void Director::handTouchTo(Layer* layer) {
    touchCancelled();
    if (!layer->isTouchEnabled() || !layer->onTouchBegan(touch)) return;
    claimer = layer;
    claimerNode = layer;
}

void Director::unlisten(TouchListener* listener) {
    std::erase(listeners, listener);
    if (claimer == listener) claimer = nullptr;
}

void Director::backKey() {
    if (isChanging() || paused) return;
    // Who was switched off when the key came doesn't get it, even if a window closes because of it.
    auto order = inDrawingOrder();
    std::erase_if(order, [](auto listener) { return !listener->isBackKeyEnabled(); });
    // Unlike a touch, the key goes to all of them, front first, leaving out those switched off in
    // the meantime.
    for (auto listener = order.rbegin(); listener != order.rend(); ++listener)
        if ((*listener)->isBackKeyEnabled()) (*listener)->onBackKey();
}
