#pragma once

#include "engine/draw/renderer.h"
#include "engine/scene/node.h"

// Plain figures. Its parts are measured from its position:
//     add(Shape::create()->rectangle({0, 0, 40, 20}, white)->line({0, 10}, {40, 10}, 2, black))
class Shape : public Node {
public:
    static Shape* create() { return make<Shape>(); }

    // Convex. The outline lies half inside and half outside.
    Shape* polygon(const std::vector<Point>& corners, Color fill, float outline = 0,
                   Color outlineColor = white);
    Shape* rectangle(Rect at, Color fill, float outline = 0, Color outlineColor = white);
    Shape* line(Point from, Point to, float width, Color color);
    void clear();

    void setBlend(Blend to) { blend = to; }

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;

private:
    void fan(const std::vector<Point>& corners, Color color);

    std::vector<Vertex> vertices;  // in this node's own units
    std::vector<uint16_t> indices;
    Blend blend = Blend::Normal;
};
