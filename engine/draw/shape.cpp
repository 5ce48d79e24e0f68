#include "engine/draw/shape.h"

void Shape::fan(const std::vector<Point>& corners, Color color) {
    auto first = static_cast<uint16_t>(vertices.size());
    for (Point at : corners) vertices.push_back({at.x, at.y, 0, 0, color});
    for (uint16_t i = 2; i < corners.size(); ++i)
        for (int corner : {0, i - 1, i + 0}) indices.push_back(static_cast<uint16_t>(first + corner));
}

// At right angles to the way from one point to another, to its left.
static Point aside(Point from, Point to, float distance) {
    Point way = to - from;
    float length = way.length();
    return length > 0 ? Point{-way.y, way.x} * (distance / length) : Point{};
}

Shape* Shape::polygon(const std::vector<Point>& corners, Color fill, float outline, Color outlineColor) {
    fan(corners, fill);
    size_t count = corners.size();
    if (outline <= 0 || count < 2) return this;
    // Where the edges' borders meet at a corner.
    std::vector<Point> meeting;
    for (size_t i = 0; i < count; ++i) {
        Point here = corners[i];
        Point before = aside(corners[(i + count - 1) % count], here, 1),
              after = aside(here, corners[(i + 1) % count], 1);
        Point both = before + after;
        float length = both.length();
        meeting.push_back(both * (outline / std::max(length * length, 0.25f)));
    }
    for (size_t i = 0; i < count; ++i) {
        size_t next = (i + 1) % count;
        fan({corners[i] - meeting[i], corners[next] - meeting[next], corners[next] + meeting[next],
             corners[i] + meeting[i]},
            outlineColor);
    }
    return this;
}

Shape* Shape::rectangle(Rect at, Color fill, float outline, Color outlineColor) {
    return polygon({{at.x, at.y}, {at.right(), at.y}, {at.right(), at.top()}, {at.x, at.top()}}, fill,
                   outline, outlineColor);
}

Shape* Shape::line(Point from, Point to, float width, Color color) {
    Point half = aside(from, to, width / 2);
    fan({from - half, to - half, to + half, from + half}, color);
    return this;
}

void Shape::clear() {
    vertices.clear();
    indices.clear();
}

void Shape::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    std::vector<Vertex> onScreen = vertices;
    for (Vertex& vertex : onScreen) {
        Point at = toScreen * Point{vertex.x, vertex.y};
        vertex = {at.x, at.y, 0, 0, Tint{shade}.over(vertex.color)};
    }
    renderer.triangles(nullptr, onScreen, indices, blend);
}
