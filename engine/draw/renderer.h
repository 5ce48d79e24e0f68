#pragma once

#include "engine/base/geometry.h"

#include <memory>
#include <span>
#include <vector>

class Texture;
struct Frame;

enum class Blend {
    Normal,
    Add,      // (source alpha, one): light
    Brighten  // (destination colour, one)
};

struct Vertex {
    float x, y;   // design units of the screen
    float u, v;   // 0 to 1, v from the top of the picture
    Color color;  // straight alpha; the renderer multiplies it in
};

// A rectangle with the part of a texture that is stretched over it.
struct Quad {
    Rect at, uv;
};

// Puts pictures on the screen with OpenGL ES 2. Collects what follows each other with the same texture and
// blending into one call. Pictures are kept with their alpha multiplied in.
class Renderer {
public:
    static Renderer& get();

    void begin(Size framePixels, Rect viewport, Size design);  // clears the frame
    void end();

    // Rectangles of the node with the transform `toScreen`. No texture: filled with the colour.
    void quads(Texture* texture, const Affine& toScreen, std::span<const Quad> quads, Color color,
               Blend blend = Blend::Normal);
    void quad(Texture* texture, const Affine& toScreen, Rect at, Rect uv, Color color,
              Blend blend = Blend::Normal) {
        const Quad one{at, uv};
        quads(texture, toScreen, {&one, 1}, color, blend);
    }
    // A part of a picture, both measured on the whole picture from its lower left corner, stretched to `at`.
    void picture(const Frame& frame, const Affine& toScreen, Rect at, Rect part, Color color,
                 Blend blend = Blend::Normal);
    void quad(Texture* texture, const Vertex (&corners)[4], Blend blend = Blend::Normal);
    void triangles(Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                   Blend blend = Blend::Normal);

    // Cuts what follows to a rectangle on the screen, within those already set.
    void pushClip(Rect onScreen);
    void popClip();

    // Cuts what follows to the shape drawn between beginMask and useMask. Masks nest, but not within a shape.
    // Of a picture, what is no more opaque than the threshold isn't part of the shape.
    void beginMask(bool inverted = false, float alphaThreshold = 0);
    void useMask();
    void endMask();

    // Draws into a texture, empty at first, in place of the screen. Targets nest. Works between frames too.
    void pushTarget(Texture& target, Size design);
    void popTarget();

    // Pixels on the screen for one design unit each way: what a text is rasterised for.
    Size pixelsPerUnit() const { return scale; }

    std::vector<uint8_t> readPixels(int& width, int& height);  // RGBA from the upper left corner

    // The drawing surface was made anew: everything that lay in it is gone and comes back when next used.
    void surfaceLost();

    struct Counts {
        int batches = 0, quads = 0;
    };
    Counts lastFrame() const;

private:
    Renderer();
    ~Renderer();
    struct State;
    std::unique_ptr<State> state;
    Size scale{1, 1};
};
