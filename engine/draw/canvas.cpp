#include "engine/draw/canvas.h"

#include <cmath>

Canvas::Canvas(Texture* into, Size pixelSize, Rect view, Size designSize) :
    target(into),
    pixels(pixelSize),
    design(designSize),
    viewport(view) {
    clips.push_back(toPixels({0, 0, design.width, design.height}));
}

uint16_t Canvas::start(Texture* texture, Blend blend, size_t count) {
    size_t base = batches.empty() ? 0 : batches.back().firstCorner;
    if (corners.size() - base + count > 0x10000) base = corners.size(), needsBatch = true;
    if (needsBatch || batches.back().texture != texture || batches.back().blend != blend)
        batches.push_back({texture, blend, clips.back(), stencil, alphaThreshold, base, indices.size()});
    needsBatch = false;
    return static_cast<uint16_t>(corners.size() - base);
}

void Canvas::setStencil(Stencil to, float threshold) {
    stencil = to;
    alphaThreshold = threshold;
    needsBatch = true;
}

Box Canvas::toPixels(Rect rect) const {
    float x = viewport.width / design.width, y = viewport.height / design.height;
    float bottom = isUpright() ? rect.y : design.height - rect.top();
    // A pixel belongs to what covers its middle, as it does when shapes are drawn.
    auto edge = [](float at) { return static_cast<int>(std::ceil(std::clamp(at, -1e6f, 1e6f) - 0.5f)); };
    return {edge(viewport.x + rect.x * x), edge(viewport.y + bottom * y), edge(viewport.x + rect.right() * x),
            edge(viewport.y + (bottom + rect.height) * y)};
}
