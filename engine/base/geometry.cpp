/*
 * Works out overlaps of rectangles and the joining, undoing and use of affine maps.
 */
#include "engine/base/geometry.h"

#include <algorithm>

Rect Rect::common(const Rect& other) const {
    float left = std::max(x, other.x), bottom = std::max(y, other.y);
    // Spans 0 to 10 and 20 to 30 give 10 - 20 = -10, which becomes width 0.
    return {left, bottom, std::max(0.0f, std::min(right(), other.right()) - left),
            std::max(0.0f, std::min(top(), other.top()) - bottom)};
}

Affine Affine::operator*(const Affine& i) const {
    return {a * i.a + c * i.b, b * i.a + d * i.b,        a * i.c + c * i.d,
            b * i.c + d * i.d, a * i.tx + c * i.ty + tx, b * i.tx + d * i.ty + ty};
}

Affine Affine::inverse() const {
    float determinant = a * d - b * c;
    // A map that flattens the plane can't be undone, and dividing by 0 would spread infinities.
    if (determinant == 0) return {0, 0, 0, 0, 0, 0};
    float f = 1 / determinant;
    return {d * f, -b * f, -c * f, a * f, (c * ty - d * tx) * f, (b * tx - a * ty) * f};
}

Rect Affine::bounds(const Rect& r) const {
    // Turning or mirroring can make any corner the outermost, so all four are mapped.
    Point p[] = {*this * Point{r.x, r.y}, *this * Point{r.right(), r.y}, *this * Point{r.x, r.top()},
                 *this * Point{r.right(), r.top()}};
    auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
    auto [bottom, top] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
    return {left, bottom, right - left, top - bottom};
}
