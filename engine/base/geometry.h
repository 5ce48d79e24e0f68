/*
 * Holds the plain values that drawing and layout calculate with: points, sizes, rectangles,
 * colours and affine maps. They are copied freely and compared member by member, so floats must
 * match exactly to be equal. A Rect reaches from its x and y to right() and top(), with y growing
 * upwards. Affine maps Points directly and Rects through bounds().
 */
#pragma once

#include <cmath>
#include <cstdint>

struct Point {
    float x = 0, y = 0;

    Point operator+(Point p) const { return {x + p.x, y + p.y}; }
    Point operator-(Point p) const { return {x - p.x, y - p.y}; }
    Point operator*(float f) const { return {x * f, y * f}; }
    Point& operator+=(Point p) { return *this = *this + p; }
    bool operator==(const Point&) const = default;
    float length() const { return std::hypot(x, y); }
};

struct Size {
    float width = 0, height = 0;

    Size operator*(float f) const { return {width * f, height * f}; }
    bool operator==(const Size&) const = default;
    Point middle() const { return {width / 2, height / 2}; }
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    bool operator==(const Rect&) const = default;
    // All edges count as inside, so a point on the border of two touching rectangles is in both.
    bool contains(Point p) const { return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height; }
    float right() const { return x + width; }
    float top() const { return y + height; }
    Point middle() const { return {x + width / 2, y + height / 2}; }
    Rect common(const Rect& other) const;  // empty (no width or height) where they don't meet
};

struct Color {
    // Opaque white by default; the constants below leave out alpha and so are opaque.
    uint8_t r = 255, g = 255, b = 255, a = 255;

    bool operator==(const Color&) const = default;
};

inline constexpr Color white{255, 255, 255};
inline constexpr Color black{0, 0, 0};
inline constexpr Color orange{255, 127, 0};
inline constexpr Color yellow{255, 255, 0};

// x' = a*x + c*y + tx, y' = b*x + d*y + ty
struct Affine {
    // The defaults change nothing. With a = d = 2 and tx = 10, the point (3, 4) goes to (16, 8).
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    bool operator==(const Affine&) const = default;
    Point operator*(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Affine operator*(const Affine& inner) const;  // inner is applied first
    Affine inverse() const;                       // of a flattened one (scale 0): everything at the origin
    Rect bounds(const Rect& rect) const;
};
