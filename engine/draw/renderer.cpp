#include "engine/draw/renderer.h"

#include "engine/draw/chip.h"

// Drawing only writes down what is to be drawn. The graphics chip gets it when the frame ends, or when a
// texture that was drawn into is first used; so screens can draw into textures before there is a surface.
struct Renderer::State {
    Ref<Texture> plain = Texture::ofPixels(1, 1, {255, 255, 255, 255});
    // The screen, and the textures that are being drawn into.
    std::vector<std::shared_ptr<Canvas>> canvases{std::make_shared<Canvas>(nullptr)};
    Chip chip;
    bool inFrame = false;
    Counts counts, last;

    Canvas& canvas() { return *canvases.back(); }

    // What can't change the picture isn't drawn. A mask is made of shapes, whether they would be seen or not.
    bool isUnseen(Color color) {
        Canvas& now = canvas();
        return now.clips.back().isEmpty() || (color.a == 0 && now.stencil.change == Stencil::Keep);
    }

    void drawWaiting() {
        for (auto& canvas : canvases) counts.batches += chip.draw(*canvas);
    }

    Corner* nextQuads(Texture* texture, Blend blend, size_t count) {
        counts.quads += static_cast<int>(count);
        return canvas().nextQuads(texture ? texture : plain.get(), blend, count);
    }

    // Changes the stencil everywhere.
    void fill(Stencil stencil) {
        Canvas& now = canvas();
        now.setStencil(stencil);
        get().quad(nullptr, {}, {0, 0, now.design.width, now.design.height}, {}, white);
    }
};

Renderer::Renderer() : state(std::make_unique<State>()) {}
Renderer::~Renderer() = default;

Renderer& Renderer::get() {
    static Renderer& renderer = *new Renderer;
    return renderer;
}

// --- the frame --------------------------------------------------------------------------------------------

void Renderer::begin(Size framePixels, Rect viewport, Size design) {
    state->canvases.resize(1);
    state->canvas().start(framePixels, viewport, design);
    state->inFrame = true;
    state->counts = {};
    scale = state->canvas().pixelsPerUnit();
}

void Renderer::end() {
    state->canvases.resize(1);
    state->drawWaiting();
    Texture::bringDecoded();
    state->inFrame = false;
    state->last = state->counts;
}

Renderer::Counts Renderer::lastFrame() const { return state->last; }

void Renderer::surfaceLost() { state->chip.surfaceLost(); }

std::vector<uint8_t> Renderer::readPixels(int& width, int& height) {
    Size size = state->canvases.front()->pixels;
    width = static_cast<int>(size.width);
    height = static_cast<int>(size.height);
    size_t row = static_cast<size_t>(width) * 4;
    std::vector<uint8_t> read(row * static_cast<size_t>(height)), picture;
    picture.reserve(read.size());
    state->chip.readScreen(width, height, read.data());
    for (auto at = read.end(); at != read.begin(); at -= static_cast<ptrdiff_t>(row))
        picture.insert(picture.end(), at - static_cast<ptrdiff_t>(row), at);
    for (size_t alpha = 3; alpha < picture.size(); alpha += 4)
        picture[alpha] = 255;  // nothing lies behind a screen
    return picture;
}

// --- shapes -----------------------------------------------------------------------------------------------

static Corner cornerAt(Point at, Point onTexture, Color c) {
    auto dim = [&](uint8_t part) { return static_cast<uint8_t>((part * c.a + 127) / 255); };
    return {at.x, at.y, onTexture.x, onTexture.y, dim(c.r), dim(c.g), dim(c.b), c.a};
}

// Thousands come here in each frame.
static void setCorners(Corner* corners, const Affine& toScreen, Rect at, const Point (&onTexture)[4],
                       const Corner& look) {
    const Point places[]{{at.x, at.y}, {at.right(), at.y}, {at.right(), at.top()}, {at.x, at.top()}};
    for (int i = 0; i < 4; ++i) {
        Point place = toScreen * places[i];
        corners[i] = look;
        corners[i].x = place.x, corners[i].y = place.y;
        corners[i].u = onTexture[i].x, corners[i].v = onTexture[i].y;
    }
}

void Renderer::quads(Texture* texture, const Affine& toScreen, std::span<const Quad> quads, Color color,
                     Blend blend) {
    if (quads.empty() || state->isUnseen(color)) return;
    constexpr size_t most = 0x4000;  // whose corners can be numbered
    for (; quads.size() > most; quads = quads.subspan(most))
        this->quads(texture, toScreen, quads.first(most), color, blend);
    Corner look = cornerAt({}, {}, color);
    Corner* corners = state->nextQuads(texture, blend, quads.size());
    for (const auto& [at, uv] : quads) {
        setCorners(corners, toScreen, at,
                   {{uv.x, uv.top()}, {uv.right(), uv.top()}, {uv.right(), uv.y}, {uv.x, uv.y}}, look);
        corners += 4;
    }
}

void Renderer::picture(const Frame& frame, const Affine& toScreen, Rect at, Rect part, Color color,
                       Blend blend) {
    if (state->isUnseen(color)) return;
    Affine map = frame.toTexture();
    setCorners(state->nextQuads(frame.texture, blend, 1), toScreen, at,
               {map * Point{part.x, part.y}, map * Point{part.right(), part.y},
                map * Point{part.right(), part.top()}, map * Point{part.x, part.top()}},
               cornerAt({}, {}, color));
}

void Renderer::quad(Texture* texture, const Vertex (&corners)[4], Blend blend) {
    static constexpr uint16_t indices[]{0, 1, 2, 0, 2, 3};
    triangles(texture, corners, indices, blend);
    ++state->counts.quads;
}

void Renderer::triangles(Texture* texture, std::span<const Vertex> vertices,
                         std::span<const uint16_t> indices, Blend blend) {
    if (vertices.empty() || vertices.size() > 0x10000 || state->isUnseen(white)) return;
    Canvas& now = state->canvas();
    uint16_t first = now.next(texture ? texture : state->plain.get(), blend, vertices.size());
    for (const Vertex& vertex : vertices)
        now.corners.push_back(cornerAt({vertex.x, vertex.y}, {vertex.u, vertex.v}, vertex.color));
    for (uint16_t index : indices) now.indices.push_back(static_cast<uint16_t>(first + index));
}

// --- clips and masks --------------------------------------------------------------------------------------

void Renderer::pushClip(Rect onScreen) {
    Canvas& now = state->canvas();
    now.clips.push_back(now.toPixels(onScreen).common(now.clips.back()));
    now.needsBatch = true;
}

void Renderer::popClip() {
    Canvas& now = state->canvas();
    if (now.clips.size() > 1) now.clips.pop_back();
    now.needsBatch = true;
}

// Within so many masks, the stencil holds their number wherever all of them let something through.
void Renderer::beginMask(bool inverted, float alphaThreshold) {
    Canvas& now = state->canvas();
    auto level = static_cast<uint8_t>(now.masks++);
    if (inverted) state->fill({level, Stencil::Raise});
    now.setStencil(inverted ? Stencil{static_cast<uint8_t>(level + 1), Stencil::Lower}
                            : Stencil{level, Stencil::Raise},
                   alphaThreshold);
}

void Renderer::useMask() {
    Canvas& now = state->canvas();
    now.setStencil({static_cast<uint8_t>(now.masks)});
}

void Renderer::endMask() {
    Canvas& now = state->canvas();
    if (now.masks == 0) return;
    state->fill({static_cast<uint8_t>(now.masks), Stencil::Lower});
    now.setStencil({static_cast<uint8_t>(--now.masks)});
}

// --- textures that are drawn into -------------------------------------------------------------------------

void Renderer::pushTarget(Texture& target, Size design) {
    // What was drawn with its old content must be on its way before it gets a new one.
    if (state->inFrame) state->drawWaiting();
    target.drawing = nullptr;
    Size pixels{static_cast<float>(target.width), static_cast<float>(target.height)};
    state->canvases.push_back(std::make_shared<Canvas>(&target));
    state->canvas().start(pixels, {0, 0, pixels.width, pixels.height}, design);
    scale = state->canvas().pixelsPerUnit();
}

void Renderer::popTarget() {
    if (state->canvases.size() < 2) return;
    std::shared_ptr<Canvas> drawn = state->canvases.back();
    state->canvases.pop_back();
    scale = state->canvas().pixelsPerUnit();
    drawn->target->drawing = [this, drawn] { state->counts.batches += state->chip.draw(*drawn); };
}
