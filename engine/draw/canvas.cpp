/*
 * Gathers corners, indices and batches for one target until they are drawn. start() sets the sizes
 * and the drawing state, then each shape asks next() or nextQuads() for room, and a new batch
 * begins when texture, blend or other state changes. clear() empties the lists but keeps clips and
 * stencil.
 */
#include "engine/draw/canvas.h"

#include <cmath>

void Canvas::start(Size pixelSize, Rect view, Size designSize) {
    pixels = pixelSize;
    viewport = view;
    design = designSize;
    wasCleared = false;
    clear();
    clips = {toPixels({0, 0, design.width, design.height})};
    masks = 0;
    setStencil({});
}

void Canvas::clear() {
    corners.clear();
    indices.clear();
    batches.clear();
    needsBatch = true;
}

uint16_t Canvas::next(Texture* texture, Blend blend, size_t count) {
    size_t base = batches.empty() ? 0 : batches.back().firstCorner;
    // Indices have 16 bits and count from the batch's first corner. With 65534 corners since then,
    // four more would pass 65536, so counting starts anew at 0.
    if (corners.size() - base + count > 0x10000) base = corners.size(), needsBatch = true;
    if (needsBatch || batches.back().texture != texture || batches.back().blend != blend)
        batches.push_back({texture, blend, clips.back(), stencil, alphaThreshold, base, indices.size()});
    needsBatch = false;
    return static_cast<uint16_t>(corners.size() - base);
}

// The pointer holds until corners grows again.
Corner* Canvas::nextQuads(Texture* texture, Blend blend, size_t count) {
    size_t corner = next(texture, blend, count * 4), drawn = corners.size(), index = indices.size();
    corners.resize(drawn + count * 4);
    indices.resize(index + count * 6);
    for (uint16_t* to = &indices[index]; to != indices.data() + indices.size(); corner += 4)
        for (int each : {0, 1, 2, 0, 2, 3}) *to++ = static_cast<uint16_t>(corner + each);
    return &corners[drawn];
}

void Canvas::setStencil(Stencil to, float threshold) {
    stencil = to;
    alphaThreshold = threshold;
    needsBatch = true;
}

Box Canvas::toPixels(Rect rect) const {
    float x = viewport.width / design.width, y = viewport.height / design.height;
    // Textures have their rows the other way up, so the rectangle is mirrored within the design's
    // height.
    float bottom = isUpright() ? rect.y : design.height - rect.top();
    // A pixel belongs to what covers its middle, as it does when shapes are drawn.
    auto edge = [](float at) { return static_cast<int>(std::ceil(std::clamp(at, -1e6f, 1e6f) - 0.5f)); };
    // An edge at 2.4 becomes 2 and one at 2.6 becomes 3; rectangles that share an edge round it
    // alike, without gap or overlap.
    return {edge(viewport.x + rect.x * x), edge(viewport.y + bottom * y), edge(viewport.x + rect.right() * x),
            edge(viewport.y + (bottom + rect.height) * y)};
}
