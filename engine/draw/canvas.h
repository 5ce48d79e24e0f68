#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"

// What is to be drawn, in the form in which the graphics chip takes it. Only the renderer's own parts use it.

// A corner of a triangle.
struct Corner {
    float x, y, u, v;
    uint8_t r, g, b, a;  // alpha multiplied in
};

// A rectangle of whole pixels, from the lower left corner.
struct Box {
    int left = 0, bottom = 0, right = 0, top = 0;

    bool operator==(const Box&) const = default;
    bool isEmpty() const { return left >= right || bottom >= top; }
    Box common(const Box& other) const {
        return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
                std::min(top, other.top)};
    }
};

// What drawing does to the stencil. Only pixels are touched whose value there is `level`.
struct Stencil {
    enum Change : uint8_t { Keep, Raise, Lower };
    uint8_t level = 0;
    Change change = Keep;  // anything else leaves the colours alone

    bool operator==(const Stencil&) const = default;
};

// What goes to the chip in one call.
struct Batch {
    Ref<Texture> texture;
    Blend blend;
    Box clip;
    Stencil stencil;
    float alphaThreshold;
    size_t firstCorner;  // from which the indices count
    size_t firstIndex;
};

// The screen, or a texture that is drawn into, with what is still to be drawn there.
struct Canvas {
    explicit Canvas(Texture* into) : target(into) { start({1, 1}, {0, 0, 1, 1}, {1, 1}); }
    void start(Size pixelSize, Rect view, Size designSize);
    void clear();  // once everything is drawn

    Texture* target;  // null: the screen
    Size pixels, design;
    Rect viewport;            // of the design, in pixels from the lower left corner
    bool wasCleared = false;  // since the start

    std::vector<Corner> corners;
    std::vector<uint16_t> indices;
    std::vector<Batch> batches;

    // What holds for what is drawn next.
    std::vector<Box> clips;
    int masks = 0;
    Stencil stencil;
    float alphaThreshold = 0;
    bool needsBatch = true;

    // Makes room for corners that are drawn like this, and says what number the first one has.
    uint16_t next(Texture* texture, Blend blend, size_t count);
    // Makes room for rectangles: four corners each, to be filled in before anything else is drawn.
    Corner* nextQuads(Texture* texture, Blend blend, size_t count);
    void setStencil(Stencil to, float threshold = 0);
    // The screen's pixels begin at the picture's lower edge, those of a texture at the upper one.
    bool isUpright() const { return !target; }
    Box toPixels(Rect rect) const;
    Size pixelsPerUnit() const { return {viewport.width / design.width, viewport.height / design.height}; }
};
