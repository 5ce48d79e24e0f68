#include "engine/ui/scrollview.h"

#include "engine/draw/clip.h"

#include <algorithm>

namespace {

constexpr int scrolling = 0x5c011;  // tag of the action that moves the offset

// Beyond an end the list follows the finger only in part.
float pulled(float from, float by, float low, float high) {
    float to = from + by;
    return to < low || to > high ? from + by * 0.4f : to;
}

}  // namespace

bool ScrollView::init(Size view, Node* content, Scroll towards) {
    if (!Layer::init()) return false;
    direction = towards;
    inner = content ? content : Node::create();
    if (!content) inner->setContentSize(view);
    inner->setAnchor({0, 0});
    inner->setCascadeOpacity(true);
    setCascadeOpacity(true);
    add(inner.get());
    setContentSize(view);
    setTouchEnabled(true);
    toStart();
    return true;
}

// --- how far it goes --------------------------------------------------------------------------------------

// What is smaller than the view stays at its start: at the left, at the top.
Point ScrollView::lowestOffset() const {
    return {direction == Scroll::Vertical ? 0 : std::min(inset, width() - inner->width() - inset),
            direction == Scroll::Horizontal ? 0 : height() - inner->height() - inset};
}

Point ScrollView::highestOffset() const {
    return {direction == Scroll::Vertical ? 0 : inset,
            direction == Scroll::Horizontal ? 0 : std::max(inset, lowestOffset().y)};
}

Point ScrollView::nearest(Point offset) const {
    Point low = lowestOffset(), high = highestOffset();
    return {std::clamp(offset.x, low.x, high.x), std::clamp(offset.y, low.y, high.y)};
}

// Changes the sizes, while what is in view stays where it is, seen from the start.
template<class Change> void ScrollView::resize(Change change) {
    Point before = getOffset() - start();
    change();
    place(nearest(start() + before));
}

void ScrollView::setContentSize(Size view) {
    if (!inner) return Layer::setContentSize(view);
    resize([&] { Layer::setContentSize(view); });
}

void ScrollView::setInnerSize(Size size) {
    resize([&] { inner->setContentSize(size); });
}

void ScrollView::setInset(float space) {
    resize([&] { inset = space; });
}

// --- moving it --------------------------------------------------------------------------------------------

void ScrollView::setOffset(Point to, double seconds) {
    stopActions(scrolling);
    speed = {};
    to = nearest(to);
    if (seconds <= 0) return place(to);
    Point from = getOffset();
    run(easeSineOut(
            progress(seconds, [this, from, to](Node*, float part) { place(from + (to - from) * part); })),
        scrolling);
}

void ScrollView::reveal(Rect part, double seconds) {
    Point to = getOffset();
    to.x = std::max(std::min(to.x, width() - part.right()), -part.x);
    to.y = std::max(std::min(to.y, height() - part.top()), -part.y);
    setOffset(to, seconds);
}

void ScrollView::place(Point offset) {
    if (offset == getOffset()) return;
    inner->setPosition(offset);
    onScrolled();
}

void ScrollView::onScrolled() {
    if (auto tell = onScroll) tell();
}

void ScrollView::drag(Point by) {
    if (direction == Scroll::Vertical) by.x = 0;
    if (direction == Scroll::Horizontal) by.y = 0;
    moved += by;
    Point now = getOffset(), low = lowestOffset(), high = highestOffset();
    place({pulled(now.x, by.x, low.x, high.x), pulled(now.y, by.y, low.y, high.y)});
}

// Each frame while a finger holds the list, to know how fast it goes, and after that until the list rests.
void ScrollView::glide(double time) {
    auto seconds = static_cast<float>(time);
    if (seconds <= 0) return;
    if (held) {
        speed = speed * 0.5f + moved * (0.5f / seconds);
        moved = {};
        return;
    }
    float kept = std::exp(-4 * seconds);
    Point to = getOffset() + speed * ((1 - kept) / 4);
    speed = speed * kept;
    Point end = nearest(to);
    if (to != end) {  // thrown or dragged beyond an end: it springs back
        to = end + (to - end) * std::exp(-12 * seconds);
        speed = speed * std::exp(-20 * seconds);
    }
    if (speed.length() < 20 && (to - end).length() < 0.5f) {
        to = end;
        cancel(gliding);
    }
    place(to);
}

void ScrollView::leave() {
    Layer::leave();
    held = false;
    cancel(gliding);
    place(nearest(getOffset()));
}

// --- touches ----------------------------------------------------------------------------------------------

bool ScrollView::onTouchBegan(const Touch& touch) {
    if (!isTouchable(*this, touch.start)) return false;
    stopActions(scrolling);
    cancel(gliding);
    gliding = eachFrame([this](double seconds) { glide(seconds); });
    held = true;
    dragged = false;
    moved = speed = {};
    if (touch.isDrag()) onTouchMoved(touch);  // taken over from a button
    return true;
}

void ScrollView::onTouchMoved(const Touch& touch) {
    dragged = dragged || touch.isDrag();
    if (dragged) drag(fromScreen(touch.at) - fromScreen(touch.before));
}

void ScrollView::onTouchEnded(const Touch& touch) {
    onTouchMoved(touch);
    held = false;
    if (!dragged && covers(touch.at)) onTapped(inner->fromScreen(touch.at));
}

void ScrollView::onTouchCancelled(const Touch&) { held = false; }

// --- in the tree ------------------------------------------------------------------------------------------

void ScrollView::visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) {
    if (!isVisible()) return;
    Affine toScreen = parentToScreen * toParent();
    Clip clip(renderer, toScreen, {0, 0, width(), height()});
    drawWithChildren(renderer, toScreen, tint);
}

ScrollView* ScrollView::around(const Node& node) {
    for (Node* above = node.getParent(); above; above = above->getParent())
        if (auto list = dynamic_cast<ScrollView*>(above)) return list;
    return nullptr;
}

bool isTouchable(const Node& node, Point onScreen) {
    if (!node.isShown() || !node.covers(onScreen)) return false;
    for (auto list = ScrollView::around(node); list; list = ScrollView::around(*list))
        if (!list->isTouchEnabled() || !list->covers(onScreen)) return false;
    return true;
}
