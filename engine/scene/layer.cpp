/*
 * Sets up the screen-sized layer that can take touches, and two layers that fill themselves with
 * one colour or a gradient. Entering and turning modal draw numbers from one shared counter, so
 * that they can be compared for which came first. The filled layers run Layer::init() first and
 * then replace the size if one is given.
 */
#include "engine/scene/layer.h"

#include "engine/draw/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/keyboard.h"

bool Layer::init() {
    setPositionIsAnchor(false);
    setAnchor({0.5f, 0.5f});
    setContentSize(Director::designSize);
    return true;
}

static unsigned events = 0;  // entries and openings so far

void Layer::setModal(bool on) {
    // Numbers start at 1, which leaves 0 for not modal. Switching it on again takes a later
    // number.
    modalSince = on ? ++events : 0;
    if (!on) return;
    // A touch or typing begun before the window opened would otherwise go on beneath it.
    Director::get().touchCancelled();
    keyboard::close(keyboard::target());
}

void Layer::enter() {
    // Taken before Node::enter(), so that whatever enters during that call gets a later number.
    entered = ++events;
    Node::enter();
}

bool ColorLayer::init(Color fill, Size size) {
    if (!Layer::init()) return false;
    if (size != Size{}) setContentSize(size);
    setColor(fill);
    setOpacity(fill.a);
    return true;
}

void ColorLayer::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    renderer.quad(nullptr, toScreen, {0, 0, width(), height()}, {}, shade);
}

bool GradientLayer::init(Color start, Color end, Point towards, Size size) {
    if (!Layer::init()) return false;
    if (size != Size{}) setContentSize(size);
    from = start;
    to = end;
    float length = std::abs(towards.x) + std::abs(towards.y);
    // Scaled so that |x| + |y| is 1, which keeps the part in draw() within 0 to 1. With (0, -1) it
    // is 0 at the top and 1 at the bottom.
    direction = length > 0 ? towards * (1 / length) : Point{0, -1};
    return true;
}

void GradientLayer::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    Vertex corners[4];
    for (int i = 0; i < 4; ++i) {
        Point corner{i == 1 || i == 2 ? 1.0f : 0.0f, i >= 2 ? 1.0f : 0.0f};
        // How far the corner lies along the direction, from one end of the layer to the other.
        float part = (corner.x - 0.5f) * direction.x + (corner.y - 0.5f) * direction.y + 0.5f;
        auto mix = [part](uint8_t a, uint8_t b) {
            return static_cast<uint8_t>(std::lround(a + (static_cast<float>(b) - a) * part));
        };
        Point at = toScreen * Point{corner.x * width(), corner.y * height()};
        Color color{mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
        corners[i] = {at.x, at.y, 0, 0, Tint{shade}.over(color)};
    }
    renderer.quad(nullptr, corners);
}
