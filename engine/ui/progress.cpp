#include "engine/ui/progress.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

ProgressBar* ProgressBar::frame(std::string_view name, Fill fill) {
    const Frame* found = sheets::find(name);
    return of(found ? *found : Frame{}, fill);
}

bool ProgressBar::init(const Frame& frame, Fill how) {
    fill = how;
    return Sprite::init(frame);
}

void ProgressBar::setPercentage(float to) { percentage = std::clamp(to, 0.0f, 100.0f); }

void ProgressBar::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    if (percentage <= 0 || !picture.texture) return;
    if (fill == Clockwise || fill == CounterClockwise) return drawRound(renderer, toScreen, shade);
    static constexpr float origins[] = {0, 1, 0.5f};  // from where it grows, as a part of the length
    float part = percentage / 100, start = (1 - part) * origins[fill % 3];
    Size whole = picture.size;
    Rect seen = fill < FromBottom ? Rect{whole.width * start, 0, whole.width * part, whole.height}
                                  : Rect{0, whole.height * start, whole.width, whole.height * part};
    seen = seen.common(picture.cut());
    renderer.picture(picture, flipped(toScreen), seen, seen, shade, blend);
}

// A fan from the middle, beginning at the top.
void ProgressBar::drawRound(Renderer& renderer, const Affine& toScreen, Color shade) {
    constexpr float round = 2 * std::numbers::pi_v<float>;
    Rect cut = picture.cut();
    Point middle{std::clamp(picture.size.width / 2, cut.x, cut.right()),
                 std::clamp(picture.size.height / 2, cut.y, cut.top())};
    float side = fill == Clockwise ? 1 : -1;
    float end = round * percentage / 100;

    // Its rim runs along the picture's edges: it bends where their corners are.
    std::vector<float> angles{0, end};
    for (Point corner : {Point{cut.x, cut.y}, Point{cut.right(), cut.y}, Point{cut.x, cut.top()},
                         Point{cut.right(), cut.top()}}) {
        float angle = std::atan2((corner.x - middle.x) * side, corner.y - middle.y);
        if (angle < 0) angle += round;
        if (angle < end) angles.push_back(angle);
    }
    std::sort(angles.begin(), angles.end());

    Affine onScreen = flipped(toScreen), onTexture = picture.toTexture();
    std::vector<Vertex> corners;
    std::vector<uint16_t> indices;
    auto add = [&](Point at) {
        Point place = onScreen * at, pixel = onTexture * at;
        corners.push_back({place.x, place.y, pixel.x, pixel.y, shade});
    };
    // How far one can go before one of two edges.
    auto reach = [](float way, float low, float high) {
        return way > 0 ? high / way : way < 0 ? low / way : std::numeric_limits<float>::infinity();
    };
    add(middle);
    for (float angle : angles) {
        Point way{std::sin(angle) * side, std::cos(angle)};
        add(middle + way * std::min(reach(way.x, cut.x - middle.x, cut.right() - middle.x),
                                    reach(way.y, cut.y - middle.y, cut.top() - middle.y)));
    }
    for (uint16_t i = 2; i < corners.size(); ++i)
        indices.insert(indices.end(), {0, static_cast<uint16_t>(i - 1), i});
    renderer.triangles(picture.texture, corners, indices, blend);
}

TimedPtr progressTo(double seconds, float from, float to) {
    return progress(seconds, [from, to](Node* node, float part) {
        if (auto bar = dynamic_cast<ProgressBar*>(node)) bar->setPercentage(std::lerp(from, to, part));
    });
}
