#pragma once

#include "desktop/phone.h"
#include "desktop/screen.h"
#include "engine/base/clock.h"
#include "engine/draw/renderer.h"
#include "engine/scene/node.h"

#include <GLES2/gl2.h>
#include <gtest/gtest.h>

#include <vector>

// A surface without a window, whose pixels can be looked at. Drawn in the game's own way: 800 x 480 design
// units; the surface may have other sizes.
class Screen {
public:
    static constexpr Size design{800, 480};

    explicit Screen(int wide = 800, int high = 480) :
        frame{static_cast<float>(wide), static_cast<float>(high)},
        view{0, 0, frame.width, frame.height} {
        Device device;
        device.width = wide;
        device.height = high;
        if (!screen::open(device)) ADD_FAILURE() << "no surface";
        if (!Clock::isStepped()) Clock::set(0);  // so that it waits for its pictures
    }

    // As when the app comes back to the foreground: nothing that lay in the old surface is left.
    void loseSurface() {
        screen::renew();
        Renderer::get().surfaceLost();
    }

    void setViewport(Rect pixels) { view = pixels; }

    template<class F> void draw(F drawing) {
        Renderer& renderer = Renderer::get();
        renderer.begin(frame, view, design);
        drawing(renderer);
        renderer.end();
        EXPECT_EQ(glGetError(), 0u);
        picture = renderer.readPixels(width, height);
    }
    void show(Node* node) {
        draw([node](Renderer& renderer) { node->visit(renderer, {}, {}); });
    }

    // The colour at a place in design units: of the pixel whose middle is nearest.
    Color at(Point place) const {
        int x = static_cast<int>(view.x + place.x * view.width / design.width);
        int y = static_cast<int>(view.y + place.y * view.height / design.height);
        return pixel(x, height - 1 - y);
    }
    Color pixel(int x, int y) const {  // from the upper left corner
        if (x < 0 || y < 0 || x >= width || y >= height) return {0, 0, 0, 0};
        const uint8_t* rgba = &picture[static_cast<size_t>(y * width + x) * 4];
        return {rgba[0], rgba[1], rgba[2], rgba[3]};
    }

    std::vector<uint8_t> picture;
    int width = 0, height = 0;

private:
    Size frame;
    Rect view;
};

inline bool isNear(Color a, Color b, int tolerance = 2) {
    auto near = [=](int x, int y) { return std::abs(x - y) <= tolerance; };
    return near(a.r, b.r) && near(a.g, b.g) && near(a.b, b.b);
}

inline void PrintTo(Color c, std::ostream* out) { *out << int(c.r) << "," << int(c.g) << "," << int(c.b); }

#define EXPECT_COLOR(actual, ...)                                                                            \
    EXPECT_TRUE(isNear(actual, Color{__VA_ARGS__}))                                                          \
        << testing::PrintToString(actual) << " instead of " << testing::PrintToString(Color{__VA_ARGS__})
