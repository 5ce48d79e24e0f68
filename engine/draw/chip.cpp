/*
 * Draws the batches of a canvas with OpenGL ES 2. draw() first gets the textures ready, then
 * bind() chooses the target and sets the common state, the corners and indices are uploaded in one
 * go, and apply() sets for each batch what differs from the one drawn before. Shader programs and
 * the two buffers are made at first use and kept until surfaceLost() forgets them. All of it needs
 * the thread on which the GL context is current.
 */
#include "engine/draw/chip.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"

#include <GLES2/gl2.h>
#include <cstddef>

namespace {

// Each corner packs its position in xy and its place in the texture in zw; view packs a scale in
// xy and a shift in zw.
const char* cornerCode = R"(
attribute vec4 corner;
attribute vec4 tint;
uniform vec4 view;
varying vec2 place;
varying lowp vec4 shade;
void main() {
    gl_Position = vec4(corner.xy * view.xy + view.zw, 0.0, 1.0);
    place = corner.zw;
    shade = tint;
})";

// With COVERAGE only the texture's alpha counts and the tint gives the colour. With THRESHOLD
// faint pixels are discarded, which also keeps them from changing the stencil.
const char* pixelCode = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 place;
varying lowp vec4 shade;
uniform sampler2D picture;
uniform float threshold;
void main() {
#ifdef COVERAGE
    lowp vec4 color = texture2D(picture, place).a * shade;
#else
    lowp vec4 color = texture2D(picture, place) * shade;
#endif
#ifdef THRESHOLD
    if (color.a <= threshold) discard;
#endif
    gl_FragColor = color;
})";

unsigned compile(GLenum kind, const char* head, const char* code) {
    unsigned shader = glCreateShader(kind);
    // The head comes first so that its defines hold for the code after it.
    const char* parts[] = {head, code};
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    // A failure is logged and the shader's id is returned all the same.
    if (!good) {
        char why[500] = "";
        glGetShaderInfoLog(shader, sizeof why, nullptr, why);
        logLine(format("can't compile a shader: %s", why));
    }
    return shader;
}

}  // namespace

struct Chip::Program {
    unsigned id = glCreateProgram();
    int view, threshold;

    explicit Program(const char* head) {
        for (unsigned shader :
             {compile(GL_VERTEX_SHADER, head, cornerCode), compile(GL_FRAGMENT_SHADER, head, pixelCode)}) {
            glAttachShader(id, shader);
            glDeleteShader(shader);  // once the program goes
        }
        // Locations must be bound before linking to take effect. Being the same in every program,
        // they let the corner arrays stay set when the program changes.
        glBindAttribLocation(id, 0, "corner");
        glBindAttribLocation(id, 1, "tint");
        glLinkProgram(id);
        view = glGetUniformLocation(id, "view");
        threshold = glGetUniformLocation(id, "threshold");
    }
};

Chip::Chip() = default;
Chip::~Chip() = default;

// The GL names went with the context, so they are dropped without being deleted there. Zeroed
// buffers make the next draw() create new ones.
void Chip::surfaceLost() {
    for (auto& some : programs)
        for (auto& program : some) program.reset();
    cornerBuffer = indexBuffer = 0;
    Texture::forgetHandles();
}

// Builds a variant when it is first asked for; the two flags choose both its slot and the defines
// at its head.
Chip::Program& Chip::program(bool isCoverage, bool hasThreshold) {
    static constexpr const char* heads[2][2] = {
        {"", "#define THRESHOLD\n"}, {"#define COVERAGE\n", "#define COVERAGE\n#define THRESHOLD\n"}};
    auto& found = programs[isCoverage][hasThreshold];
    if (!found) found = std::make_unique<Program>(heads[isCoverage][hasThreshold]);
    return *found;
}

int Chip::draw(Canvas& canvas) {
    Texture::freeHandles();
    // Both buffers are made and forgotten together, so checking one is enough.
    if (!cornerBuffer) {
        glGenBuffers(1, &cornerBuffer);
        glGenBuffers(1, &indexBuffer);
    }
    // A texture that was drawn into gets its content now, before this canvas is bound. The screen doesn't
    // wait for pictures that are still being decoded: a few frames later they are there. Only the one behind
    // all others can't be left out, or it would flash black.
    bool isPatient = canvas.target || Clock::isStepped(), hasGround = false;
    for (auto& batch : canvas.batches) {
        if (hasGround && !isPatient && batch.texture->rowsToCome() > 0) {
            // A null texture tells the loop below to skip the batch. It stays in the list because
            // its firstIndex marks where the batch before it ends.
            batch.texture = nullptr;
            continue;
        }
        batch.texture->handle();
        hasGround |= batch.texture->pixelWidth() > 1;  // not only a colour
    }
    bind(canvas);

    // Uploads go to the buffers that bind() has just bound, so they can't come earlier.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(canvas.corners.size() * sizeof(Corner)),
                 canvas.corners.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(canvas.indices.size() * sizeof(uint16_t)),
                 canvas.indices.data(), GL_STREAM_DRAW);
    // The last batch really drawn, not the last in the list: a skipped one has set no state to
    // compare with. It starts as null, so the first batch sets everything.
    const Batch* before = nullptr;
    for (auto& batch : canvas.batches) {
        if (!batch.texture) continue;
        apply(batch, before, canvas);
        // A batch ends where the next begins: with starts at 0 and 12 and 30 indices in all, the
        // two draw 12 and 18.
        size_t end = &batch == &canvas.batches.back() ? canvas.indices.size() : (&batch + 1)->firstIndex;
        // With an index buffer bound, the last argument is an offset in bytes and not an address.
        glDrawElements(GL_TRIANGLES, static_cast<int>(end - batch.firstIndex), GL_UNSIGNED_SHORT,
                       reinterpret_cast<void*>(batch.firstIndex * sizeof(uint16_t)));
        before = &batch;
    }
    int calls = static_cast<int>(canvas.batches.size());
    canvas.clear();
    return calls;
}

// Everything is set anew: others may use the surface between our frames.
void Chip::bind(Canvas& canvas) {
    if (canvas.target) {
        auto masked = [](auto& batch) { return batch.stencil != Stencil{}; };
        // The texture is told whether any batch uses the stencil.
        canvas.target->drawInto(std::any_of(canvas.batches.begin(), canvas.batches.end(), masked));
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    const Rect& view = canvas.viewport;
    glViewport(static_cast<int>(view.x), static_cast<int>(view.y), static_cast<int>(view.width),
               static_cast<int>(view.height));
    // Clearing obeys the scissor and the colour mask, which the last batch drawn may have left
    // narrowed or off, so both are reset before it.
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glColorMask(true, true, true, true);
    // Cleared once after each start(): a canvas drawn in several goes keeps what the earlier ones
    // drew.
    if (!canvas.wasCleared) {
        // A texture starts out transparent, the screen opaque black.
        glClearColor(0, 0, 0, canvas.target ? 0 : 1);
        glClearStencil(0);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        canvas.wasCleared = true;
    }
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
    glActiveTexture(GL_TEXTURE0);
    glBindBuffer(GL_ARRAY_BUFFER, cornerBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glEnableVertexAttribArray(0);
    glEnableVertexAttribArray(1);
}

// Sets what the batch needs and the one before didn't.
void Chip::apply(const Batch& batch, const Batch* before, const Canvas& canvas) {
    // The program depends on coverage and on whether there is a threshold; the threshold's value
    // also has to be passed on. Each program keeps its own uniforms, so view is set again with
    // every switch.
    if (!before || batch.alphaThreshold != before->alphaThreshold ||
        batch.texture->isCoverage() != before->texture->isCoverage()) {
        Program& use = program(batch.texture->isCoverage(), batch.alphaThreshold > 0);
        float up = canvas.isUpright() ? 1.0f : -1.0f;
        glUseProgram(use.id);
        // Maps the design to -1 to 1. On a screen of 200 by 100 the scale is 0.01 and 0.02, and
        // (100, 50) lands at (0, 0). For a texture y is mirrored, to match toPixels().
        glUniform4f(use.view, 2 / canvas.design.width, up * 2 / canvas.design.height, -1, -up);
        // Without THRESHOLD the uniform is unused and its location is -1, which GL ignores.
        glUniform1f(use.threshold, batch.alphaThreshold);
    }
    if (!before || batch.texture != before->texture) glBindTexture(GL_TEXTURE_2D, batch.texture->handle());
    if (!before || batch.blend != before->blend) {
        // Indexed by the value of Blend, so the order must match that enum. The first row takes
        // our colour whole, as alpha is already multiplied in.
        static constexpr GLenum factors[][2] = {
            {GL_ONE, GL_ONE_MINUS_SRC_ALPHA}, {GL_ONE, GL_ONE}, {GL_DST_COLOR, GL_ONE}};
        auto [ours, theirs] = factors[static_cast<int>(batch.blend)];
        glBlendFunc(ours, theirs);
    }
    if (!before || batch.clip != before->clip) {
        const Box& clip = batch.clip;
        // Clips that don't meet give a negative size, which GL refuses, keeping the old scissor; 0
        // lets nothing through.
        glScissor(clip.left, clip.bottom, std::max(0, clip.right - clip.left),
                  std::max(0, clip.top - clip.bottom));
    }
    if (!before || batch.stencil != before->stencil) {
        static constexpr GLenum changes[] = {GL_KEEP, GL_INCR, GL_DECR};
        // While a batch changes the stencil its colours are masked off, so it leaves a shape there
        // and nothing to see.
        bool seen = batch.stencil.change == Stencil::Keep;
        (batch.stencil == Stencil{} ? glDisable : glEnable)(GL_STENCIL_TEST);
        glStencilFunc(GL_EQUAL, batch.stencil.level, 0xFF);
        // Pixels that fail the level test keep their value. Raise at level 1 turns 1 into 2 where
        // the shape is, and Lower at level 2 turns it back.
        glStencilOp(GL_KEEP, GL_KEEP, changes[batch.stencil.change]);
        glColorMask(seen, seen, seen, seen);
    }
    // ES 2 can't add a base to the indices, so the arrays are moved instead: index 0 then means
    // the corner at firstCorner.
    if (!before || batch.firstCorner != before->firstCorner) {
        auto at = [&](size_t member) {
            return reinterpret_cast<void*>(batch.firstCorner * sizeof(Corner) + member);
        };
        glVertexAttribPointer(0, 4, GL_FLOAT, false, sizeof(Corner), at(offsetof(Corner, x)));
        // The colour bytes are scaled to 0 to 1, so 255 arrives as 1.
        glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, true, sizeof(Corner), at(offsetof(Corner, r)));
    }
}

// Rows come from the bottom up, and rgba must have room for width * height * 4 bytes.
void Chip::readScreen(int width, int height, uint8_t* rgba) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
}
