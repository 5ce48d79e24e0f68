// Draws the same 1,000 moving sprites through the engine and with OpenGL ES alone, in turns, and prints what
// a frame of each costs.
#include "desktop/phone.h"
#include "desktop/screen.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

namespace {

// The corners of all sprites are numbered in 16 bits by Bare, which allows at most 16,384 sprites.
constexpr int count = 1000, rounds = 300;
constexpr float side = 24, speed = 60;
constexpr double frameTime = 1.0 / 60;

// A sheet with a few round pictures.
std::vector<uint8_t> paintSheet(int size) {
    std::vector<uint8_t> pixels;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Distance from the middle of a 32 by 32 cell. Below 200 means a radius of about 14,
            // so the picture stays inside its cell.
            int fromMiddleX = x % 32 - 16, fromMiddleY = y % 32 - 16;
            bool inside = fromMiddleX * fromMiddleX + fromMiddleY * fromMiddleY < 200;
            // Transparent pixels keep their colour here; Bare has to clear it for its way of
            // blending.
            pixels.insert(pixels.end(), {static_cast<uint8_t>(x), static_cast<uint8_t>(y), 128,
                                         static_cast<uint8_t>(inside ? 255 : 0)});
        }
    return pixels;
}

constexpr int sheetSize = 256;
// Spreads the sprites without chance, so both drawers get the same places: number 20 starts at 740
// % 740 = 0 and 1060 % 420 = 220.
Point startOf(int i) { return {static_cast<float>(i * 37 % 740), static_cast<float>(i * 53 % 420)}; }
Rect pictureOf(int i) {
    // The middle 24 by 24 of a cell, 8 cells to a row, beginning again after 64. Number 9 lies in
    // the second column and second row, at 36, 36.
    return {static_cast<float>(i % 8 * 32 + 4), static_cast<float>(i / 8 % 8 * 32 + 4), side, side};
}

class Engine {
public:
    Engine() {
        Ref<Texture> sheet = Texture::ofPixels(sheetSize, sheetSize, paintSheet(sheetSize));
        Scene* scene = Scene::create();
        for (int i = 0; i < count; ++i) {
            Sprite* sprite =
                scene->add(Sprite::part(sheet, pictureOf(i)), {.at = startOf(i), .anchor = {0, 0}});
            // One second there and one back, the same path that Bare works out by itself. Change
            // both together.
            sprite->run(forever(moveBy(1, {speed, 0}), moveBy(1, {-speed, 0})));
        }
        Director::get().replace(scene);
    }
    void frame() {
        // A fixed step instead of the time that passed, so a slow frame doesn't change what the
        // next one draws.
        Director::get().frame(frameTime);
        Director::get().draw(Renderer::get());
    }
};

// The least that draws them: one buffer, one call.
class Bare {
public:
    Bare() {
        // Turns places on a screen of 800 by 480 into the range from -1 to 1: x = 0 becomes -1,
        // 400 becomes 0 and 800 becomes 1.
        unsigned vertex = compile(GL_VERTEX_SHADER, R"(
            attribute vec4 corner; varying vec2 place;
            void main() { gl_Position = vec4(corner.xy / vec2(400.0, 240.0) - 1.0, 0.0, 1.0); place = corner.zw; })");
        unsigned pixel = compile(GL_FRAGMENT_SHADER, R"(
            precision mediump float; varying vec2 place; uniform sampler2D sheet;
            void main() { gl_FragColor = texture2D(sheet, place); })");
        program = glCreateProgram();
        glAttachShader(program, vertex);
        glAttachShader(program, pixel);
        // Has to come before linking, which is when the number takes effect; frame() passes the
        // corners as attribute 0.
        glBindAttribLocation(program, 0, "corner");
        glLinkProgram(program);

        std::vector<uint8_t> pixels = paintSheet(sheetSize);
        // The blending in frame() adds colours as they are, so they must already be multiplied by
        // their alpha. As alpha is only 0 or 255, clearing the transparent pixels is enough.
        for (size_t i = 0; i < pixels.size(); i += 4)
            if (pixels[i + 3] == 0) pixels[i] = pixels[i + 1] = pixels[i + 2] = 0;
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        // The default filter wants smaller copies of the texture, and without them it would count
        // as incomplete and not be sampled.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, sheetSize, sheetSize, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     pixels.data());

        std::vector<uint16_t> indices;
        // Two triangles share four corners: sprite 2 uses 8, 9, 10 and 8, 10, 11.
        for (int i = 0; i < count; ++i)
            for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<uint16_t>(i * 4 + corner));
        glGenBuffers(2, buffers);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 2), indices.data(),
                     GL_STATIC_DRAW);
    }

    void frame() {
        time += frameTime;
        // Where in the two seconds of there and back it stands: 2.5 s gives 0.5 and 30 to the
        // right; 3.5 s gives 1.5, which is 30 again, on the way back.
        double part = time - 2 * static_cast<int>(time / 2);
        float moved = speed * static_cast<float>(part < 1 ? part : 2 - part);
        corners.clear();
        for (int i = 0; i < count; ++i) {
            Point at = startOf(i) + Point{moved, 0};
            Rect place = pictureOf(i);
            // The first row of the sheet is at 0, so the lower edge of a sprite gets the larger
            // value.
            float left = place.x / sheetSize, right = place.right() / sheetSize, top = place.y / sheetSize,
                  bottom = place.top() / sheetSize;
            corners.insert(corners.end(),
                           {at.x, at.y, left, bottom, at.x + side, at.y, right, bottom, at.x + side,
                            at.y + side, right, top, at.x, at.y + side, left, top});
        }
        // The engine draws in the same context in between, so each frame sets the state it relies
        // on. The scissor would also limit glClear.
        glDisable(GL_SCISSOR_TEST);
        glClear(GL_COLOR_BUFFER_BIT);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glUseProgram(program);
        glBindTexture(GL_TEXTURE_2D, texture);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(float)), corners.data(),
                     GL_STREAM_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glEnableVertexAttribArray(0);
        glDisableVertexAttribArray(1);
        glVertexAttribPointer(0, 4, GL_FLOAT, false, 0, nullptr);
        glDrawElements(GL_TRIANGLES, count * 6, GL_UNSIGNED_SHORT, nullptr);
    }

private:
    static unsigned compile(GLenum kind, const char* code) {
        unsigned shader = glCreateShader(kind);
        glShaderSource(shader, 1, &code, nullptr);
        glCompileShader(shader);
        return shader;
    }

    unsigned program = 0, texture = 0, buffers[2]{};
    std::vector<float> corners;
    double time = 0;
};

template<class Drawer> double measure(Drawer& drawer) {
    auto start = std::chrono::steady_clock::now();
    drawer.frame();
    // Waits until the drawing is done; without it mostly the handing over of commands would be
    // timed.
    glFinish();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

// The middle one: other programs disturb some frames.
double usual(std::vector<double> times) {
    // Sorts only as far as the middle needs, in a copy of the times. It counts on exactly as many
    // as there are rounds.
    std::nth_element(times.begin(), times.begin() + rounds / 2, times.end());
    return times[rounds / 2];
}

}  // namespace

int main() {
    Device device;
    if (!screen::open(device)) return 1;
    Engine engine;
    Bare bare;
    std::vector<double> engineTimes, bareTimes;
    // Ten extra turns that are thrown away, which leaves the 300 that usual() expects. Taking
    // turns spreads disturbances over both.
    for (int i = 0; i < rounds + 10; ++i) {
        double ours = measure(engine), theirs = measure(bare);
        if (i < 10) continue;  // while textures are loaded and shaders compiled
        engineTimes.push_back(ours);
        bareTimes.push_back(theirs);
    }
    double ours = usual(engineTimes), theirs = usual(bareTimes);
    std::printf("%d moving sprites: engine %.0f us, OpenGL ES alone %.0f us, ratio %.2f (%d calls)\n", count,
                ours, theirs, ours / theirs, Renderer::get().lastFrame().batches);
}
