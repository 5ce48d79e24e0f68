/*
 * Walks the running scene in drawing order and hands down to each node the part of the screen and
 * the opacity that its ancestors leave it. From this walk come the texts that can be read, with
 * the places of their letters. Both searches for faults start from that list, so a text that is
 * hidden, faint or mostly cut off is judged by neither. Nothing is kept between calls: each reads
 * the scene as it stands. The results point to nodes of the scene, so they have to be used before
 * it changes.
 */
#include "desktop/look.h"

#include "engine/base/text.h"
#include "engine/draw/clip.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"
#include "engine/ui/menu.h"
#include "engine/ui/scrollview.h"

#include <algorithm>
#include <cmath>

namespace look {

// In design units, like all places here, so the size of the window in pixels plays no part. As the
// answer of windowOf() it also means that nothing is cut.
static constexpr Rect screen{0, 0, Director::designSize.width, Director::designSize.height};
static constexpr float slack = 2;  // what nobody notices

static bool isEmpty(Rect rect) { return rect.width <= 0 || rect.height <= 0; }

// --- what is to be seen -----------------------------------------------------------------------------------

Rect place(const Node& node) { return node.toScreen().bounds({0, 0, node.width(), node.height()}); }

using Callback = std::function<void(const Node& node, Rect window)>;

// The part of the screen to which a node cuts its children; all of it for most.
static Rect windowOf(const Node& node) {
    if (dynamic_cast<const ScrollView*>(&node) || dynamic_cast<const ClipNode*>(&node)) return place(node);
    auto mask = dynamic_cast<const MaskNode*>(&node);
    if (!mask || !mask->getShape()) return screen;
    // Only the box around the shape counts: a text in its corner is taken as seen even if a round
    // shape hides it.
    return node.toScreen().bounds(mask->getShape()->getBoundingBox());
}

// Follows the order of drawing: children with a negative z, the node itself, then the other
// children. This needs children() to be sorted by z, since the search only finds where the first
// part ends.
static void visit(const Node& node, Rect window, int opacity, const Callback& callback) {
    // Opacities multiply on a scale of 255: 128 within 128 gives 64.
    int own = node.getOpacity() * opacity / 255;
    // Without cascading the children start again from full opacity, however faint the nodes above
    // them are.
    int below = node.isCascadingOpacity() ? own : 255;
    if (!node.isVisible()) return;
    // Lists within lists leave only what they have in common, and a list is held to its own window
    // too.
    window = window.common(windowOf(node));
    // The children could only get less of the screen, so the whole branch is left out.
    if (isEmpty(window)) return;
    auto& kids = node.children();
    auto front = std::find_if(kids.begin(), kids.end(), [](auto& kid) { return kid->getZ() >= 0; });
    for (auto kid = kids.begin(); kid != front; ++kid) visit(**kid, window, below, callback);
    // A node this faint is not reported, but its children are still visited: they may be opaque
    // where opacity doesn't cascade.
    if (own > 10) callback(node, window);
    for (auto kid = front; kid != kids.end(); ++kid) visit(**kid, window, below, callback);
}

void each(const Callback& callback) {
    if (Scene* scene = Director::get().running()) visit(*scene, screen, 255, callback);
}

// A space that doesn't break looks like any other.
static std::string asSeen(std::string text) {
    constexpr std::string_view unbroken = "\u00a0";
    for (size_t at; (at = text.find(unbroken)) != text.npos;) text.replace(at, unbroken.size(), " ");
    return text;
}

// Where the letters are: a label may be much larger than its text.
static Rect lettersOf(const Label& label) {
    TextStyle style = label.getStyle();
    Size box = label.getContentSize();
    // Measured without a box, so nothing wraps. A text wider than its box is cut down to the width
    // of the box below, which is what its wrapped lines can fill.
    Size oneLine = Label::measure(label.getText(), {.size = style.size, .bold = style.bold});
    // Without a height the measuring still wraps at the width of the box, but tells the height of
    // all the lines.
    style.box.height = 0;
    Size letters{std::min(oneLine.width, box.width),
                 std::min(Label::measure(label.getText(), style).height, box.height)};
    // Turns an alignment into the share of free space before the letters: with 1, letters 80 wide
    // in a box of 200 begin at 120 / 2 = 60. The vertical share is turned round because y grows
    // upwards, so 0 puts the letters at the top.
    auto part = [](auto align) { return static_cast<float>(align) / 2; };
    Rect place{(box.width - letters.width) * part(style.align),
               (box.height - letters.height) * (1 - part(style.vertical)), letters.width, letters.height};
    // At size 20 this takes 3 units off each end. The limit of half the height keeps the result
    // from becoming negative.
    float air = std::min(style.size * 0.15f, letters.height / 2);  // above and below the letters of a line
    return {place.x, place.y + air, place.width, place.height - 2 * air};
}

std::vector<Text> texts() {
    std::vector<Text> found;
    each([&](const Node& node, Rect window) {
        Text text{.node = &node};
        if (auto label = dynamic_cast<const Label*>(&node)) {
            text.text = asSeen(label->getText());
            text.letters = lettersOf(*label);
        } else if (auto pictures = dynamic_cast<const PictureLabel*>(&node)) {
            text.text = pictures->getText();
            text.letters = {0, 0, node.width(), node.height()};
        }
        // Nodes of other kinds end here too, as their text was never filled in.
        if (text.text.empty()) return;
        text.letters = node.toScreen().bounds(text.letters);
        // Of a height of 20 more than 10 must be left; of the width a sliver is enough.
        text.seen = text.letters.common(window);
        // Of a line that a list cuts off, less than half is no text.
        if (text.seen.height * 2 > text.letters.height && text.seen.width > 0) found.push_back(text);
    });
    return found;
}

static std::string describe(const Text& text) {
    Rect at = text.letters;
    // The place is the middle of the letters, not their corner: 40 wide from x = 100 reads as 120.
    return "\"" + text.text + "\"" +
           format(" at %.0f, %.0f, %.0f x %.0f", at.middle().x, at.middle().y, at.width, at.height);
}

std::string describe() {
    std::string all;
    for (const Text& text : texts()) all += "\n  " + describe(text);
    return all.empty() ? "\n  no text at all" : all;
}

// --- what is wrong with it --------------------------------------------------------------------------------

// With the node itself and what it lies in.
template<class Test> static bool any(const Node& node, Test test) {
    for (const Node* up = &node; up; up = up->getParent())
        if (test(*up)) return true;
    return false;
}

static bool isMoving(const Node& node) {
    // An action on a node above is enough, since it can carry the text along. Texts under an
    // action that never ends are therefore never judged.
    return any(node, [](const Node& one) { return one.isRunningActions(); });
}

static bool isCut(const Node& node) {
    // Compared exactly: a list that covers just the screen doesn't count as cutting.
    return any(node, [](const Node& one) { return windowOf(one) != screen; });
}

// A landscape that is larger than the screen and moved about.
static bool isOnLandscape(const Node& node) {
    return any(node, [](const Node& one) {
        Rect area = place(one);
        return area.width > screen.width + slack || area.height > screen.height + slack;
    });
}

static bool contains(Rect outer, Rect inner) {
    return inner.x >= outer.x - slack && inner.right() <= outer.right() + slack &&
           inner.y >= outer.y - slack && inner.top() <= outer.top() + slack;
}

// Frames are made for what is written on them; a picture may well be smaller than its caption.
static const MenuItem* framedButton(const Node& node) {
    // Only the nearest button is asked. If its picture is no frame, one further out isn't looked
    // for.
    auto button = above<MenuItem>(node);
    return button && dynamic_cast<const NineSlice*>(button->getPicture()) ? button : nullptr;
}

static bool losesLines(const Text& text) {
    auto label = dynamic_cast<const Label*>(text.node);
    if (!label || label->getStyle().box.height <= 0) return false;
    TextStyle style = label->getStyle();
    // Takes the height out of the style, so that the measuring below counts all lines and not just
    // those that fit.
    float box = std::exchange(style.box.height, 0.0f);
    // If a line of size 20 measures 24, three lines need 72 - 24 + 14 = 62: a box of 60 passes
    // thanks to the slack, one of 59 doesn't.
    float line = Label::measure("x", {.size = style.size}).height;
    // The last line needs room for no more than its capitals.
    return Label::measure(text.text, style).height - line + style.size * 0.7f > box + slack;
}

std::vector<std::string> outside() {
    std::vector<std::string> faults;
    for (const Text& text : texts()) {
        const Node& node = *text.node;
        if (isMoving(node)) continue;
        if (auto button = framedButton(node)) {
            if (!contains(place(*button), text.letters))
                faults.push_back(describe(text) + " leaves its button");
        }
        if (losesLines(text)) faults.push_back(describe(text) + " has more lines than room");
        // What lies in a list or on a landscape may be off the screen, because it can be brought
        // into view.
        if (!contains(screen, text.letters) && !isCut(node) && !isOnLandscape(node))
            faults.push_back(describe(text) + " leaves the screen");
    }
    return faults;
}

// Whether a picture or a dark layer lies between the two, where they meet.
static bool isCovered(const Text& back, const Text& front, Rect where) {
    bool between = false, covered = false;
    // Relies on each() going in the same order as texts(): what comes after the back text and
    // before the front one lies between them.
    each([&](const Node& node, Rect) {
        if (&node == back.node) between = true;
        if (&node == front.node) between = false;
        if (!between || node.getOpacity() < 100) return;
        if (dynamic_cast<const Sprite*>(&node) || dynamic_cast<const NineSlice*>(&node) ||
            dynamic_cast<const ColorLayer*>(&node))
            covered = covered || contains(place(node), where);
    });
    return covered;
}

std::vector<std::string> overlaps() {
    std::vector<std::string> faults;
    std::vector<Text> all = texts();
    std::erase_if(all, [](const Text& text) {
        // The bounds of turned or slanted letters are larger than the letters and would meet where
        // nothing touches.
        Affine at = text.node->toScreen();
        return at.b != 0 || at.c != 0 || isMoving(*text.node);
    });
    // The list runs from the back to the front, so i lies under k. isCovered() needs the pair in
    // this order.
    for (size_t i = 0; i < all.size(); ++i)
        for (size_t k = i + 1; k < all.size(); ++k) {
            Rect common = all[i].seen.common(all[k].seen);
            if (common.width <= slack || common.height <= slack) continue;
            // The same text a little aside is its shadow.
            bool isShadow = all[i].text == all[k].text &&
                            (all[i].letters.middle() - all[k].letters.middle()).length() < 6;
            if (isShadow || isCovered(all[i], all[k], common)) continue;
            faults.push_back(describe(all[i]) + " lies under " + describe(all[k]));
        }
    return faults;
}

}  // namespace look
