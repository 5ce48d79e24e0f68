#include "engine/draw/texture.h"

#include "engine/base/text.h"
#include "engine/draw/decode.h"
#include "engine/draw/decoder.h"
#include "engine/draw/packed.h"
#include "engine/files/files.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <algorithm>
#include <cstring>
#include <map>
#include <optional>

namespace {

struct Shared {
    packed::Key key{};
    int surface = 1;
    uint64_t uses = 0;
    std::map<std::string, Ref<Texture>, std::less<>> loaded;  // each file once
    std::vector<Texture*> coming;                             // from their files
    std::vector<Texture*> targets;
    std::vector<unsigned> goneTextures, goneFrameBuffers, goneStencils;  // still on the graphics chip
};

// Lives to the end of the process, as textures in other static places do.
Shared& shared() {
    static Shared& all = *new Shared;
    return all;
}

std::optional<std::string> readPicture(const std::string& name) {
    auto content = files::read(name);
    if (content) packed::decrypt(*content, shared().key);
    else logLine("no picture " + name);
    return content;
}

}  // namespace

Texture* Texture::load(std::string_view name) {
    auto& loaded = shared().loaded;
    Ref<Texture> texture;
    if (auto found = loaded.find(name); found != loaded.end()) {
        texture = found->second;
        if (texture->surface != shared().surface) texture->beginDecoding();
    } else {
        auto content = readPicture(std::string(name));
        if (!content) return nullptr;
        int width = 0, height = 0;
        if (!pictures::readSize(*content, width, height)) {
            logLine("damaged picture " + std::string(name));
            return nullptr;
        }
        texture = make<Texture>(width, height, Size{});
        texture->name = name;
        texture->decode(std::move(*content));
        loaded[texture->name] = texture;
    }
    texture->lastUse = ++shared().uses;
    keepForFrame(texture);
    return texture;
}

void Texture::beginDecoding() {
    if (decoding) return;
    if (auto content = readPicture(name)) decode(std::move(*content));
}

void Texture::decode(std::string content) {
    decoding = Decoding::begin(std::move(content));
    shared().coming.push_back(this);
}

void Texture::dropUnused(size_t bytes) {
    auto& loaded = shared().loaded;
    size_t all = 0;
    std::vector<std::pair<uint64_t, std::string>> unused;
    for (auto& [name, texture] : loaded) {
        all += texture->byteAt(0, texture->height);
        if (!texture->isShared()) unused.emplace_back(texture->lastUse, name);
    }
    std::sort(unused.begin(), unused.end());
    for (auto& [lastUse, name] : unused) {
        if (all <= bytes) return;
        auto texture = loaded.find(name);
        all -= texture->second->byteAt(0, texture->second->height);
        loaded.erase(texture);
    }
}

void Texture::forgetFiles() { shared().loaded.clear(); }

Texture* Texture::ofPixels(int width, int height, std::vector<uint8_t> rgba) {
    Texture* texture = make<Texture>(width, height, Size{});
    rgba.resize(texture->byteAt(0, height));
    pictures::multiplyAlpha(rgba.data(), rgba.size() / 4);
    texture->pixels = std::move(rgba);
    return texture;
}

Texture* Texture::ofCoverage(int width, int height) {
    Texture* texture = make<Texture>(width, height, Size{});
    texture->bytesPerPixel = 1;
    texture->pixels.resize(texture->byteAt(0, height));
    return texture;
}

Texture* Texture::target(int width, int height, Size size) {
    Texture* texture = make<Texture>(std::max(width, 1), std::max(height, 1), size);
    texture->isTarget = true;
    shared().targets.push_back(texture);
    return texture;
}

bool Texture::init(int pixelsWide, int pixelsHigh, Size units) {
    width = pixelsWide;
    height = pixelsHigh;
    size = units != Size{} ? units : Size{static_cast<float>(width), static_cast<float>(height)};
    return true;
}

Texture::~Texture() {
    auto& all = shared();
    if (isTarget) std::erase(all.targets, this);
    if (!name.empty()) std::erase(all.coming, this);
    if (surface != all.surface) return;
    all.goneTextures.push_back(id);
    all.goneFrameBuffers.push_back(frameBuffer);
    all.goneStencils.push_back(stencil);
}

void Texture::update(int x, int y, int wide, int high, const uint8_t* content) {
    if (x < 0 || y < 0 || wide <= 0 || high <= 0 || x + wide > width || y + high > height || pixels.empty())
        return;
    size_t row = static_cast<size_t>(wide) * bytesPerPixel;
    for (int i = 0; i < high; ++i) {
        uint8_t* to = &pixels[byteAt(x, y + i)];
        std::memcpy(to, content + static_cast<size_t>(i) * row, row);
        if (!isCoverage()) pictures::multiplyAlpha(to, static_cast<size_t>(wide));
    }
    missingFrom = missingFrom == missingTo ? y : std::min(missingFrom, y);
    missingTo = std::max(missingTo, y + high);
}

void Texture::setKey(uint32_t a, uint32_t b, uint32_t c, uint32_t d) { shared().key = {a, b, c, d}; }

// --- on the graphics chip ---------------------------------------------------------------------------------

unsigned Texture::handle() {
    lastUse = ++shared().uses;
    makeOnChip();
    sendRows(height);
    if (drawing) std::exchange(drawing, nullptr)();
    return id;
}

void Texture::makeOnChip() {
    if (surface == shared().surface) return;
    surface = shared().surface;
    frameBuffer = stencil = 0;
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (!name.empty()) {
        beginDecoding();
        if (decoding && !decoding->take(pixels)) logLine("damaged picture " + name);
        decoding = nullptr;
        pixels.resize(byteAt(0, height));  // the file may have changed since its size was read
    }
    int format = isCoverage() ? GL_ALPHA : GL_RGBA;
    glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, static_cast<GLenum>(format), GL_UNSIGNED_BYTE,
                 nullptr);
    missingFrom = 0;
    missingTo = pixels.empty() ? 0 : height;
}

void Texture::sendRows(int most) {
    int rows = std::min(most, missingTo - missingFrom);
    if (rows <= 0) return;
    glBindTexture(GL_TEXTURE_2D, id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, missingFrom, width, rows, isCoverage() ? GL_ALPHA : GL_RGBA,
                    GL_UNSIGNED_BYTE, &pixels[byteAt(0, missingFrom)]);
    missingFrom += rows;
    if (missingFrom < missingTo) return;
    missingFrom = missingTo = 0;
    if (!name.empty() || isTarget) pixels = std::vector<uint8_t>();  // "= {}" would keep its memory
}

int Texture::rowsToCome() const {
    if (name.empty()) return 0;
    if (surface == 0) return height;
    return surface == shared().surface ? missingTo - missingFrom : 0;
}

// A part in each frame, so that none takes long.
void Texture::bringDecoded() {
    size_t left = 4 << 20;
    std::erase_if(shared().coming, [&](Texture* texture) {
        if (texture->decoding && !texture->decoding->isReady()) return false;
        if (!texture->decoding && texture->surface != shared().surface) return true;  // it was lost again
        size_t row = texture->byteAt(0, 1);
        if (left < row) return false;
        texture->makeOnChip();
        int rows = std::min(texture->missingTo - texture->missingFrom, static_cast<int>(left / row));
        texture->sendRows(rows);
        left -= row * static_cast<size_t>(rows);
        return texture->missingFrom == texture->missingTo;
    });
}

void Texture::drawInto(bool withStencil) {
    handle();
    if (!frameBuffer) {
        glGenFramebuffers(1, &frameBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, id, 0);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    if (!withStencil || stencil) return;
    // Many chips have a stencil only together with a depth.
    auto extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    bool packed = extensions && std::strstr(extensions, "GL_OES_packed_depth_stencil");
    glGenRenderbuffers(1, &stencil);
    glBindRenderbuffer(GL_RENDERBUFFER, stencil);
    glRenderbufferStorage(GL_RENDERBUFFER, packed ? GL_DEPTH24_STENCIL8_OES : GL_STENCIL_INDEX8, width,
                          height);
    if (packed) glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, stencil);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, stencil);
    glClearStencil(0);
    glClear(GL_STENCIL_BUFFER_BIT);
}

void Texture::keepTargets() {
    for (Texture* texture : shared().targets) {
        if (texture->surface != shared().surface || texture->drawing) continue;  // nothing lies there yet
        texture->drawInto(false);
        texture->pixels.resize(texture->byteAt(0, texture->height));
        glReadPixels(0, 0, texture->width, texture->height, GL_RGBA, GL_UNSIGNED_BYTE,
                     texture->pixels.data());
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
}

void Texture::forgetHandles() {
    auto& all = shared();
    ++all.surface;
    for (auto gone : {&all.goneTextures, &all.goneFrameBuffers, &all.goneStencils}) gone->clear();
}

void Texture::freeHandles() {
    auto& all = shared();
    auto free = [](auto remove, std::vector<unsigned>& gone) {
        if (!gone.empty()) remove(static_cast<int>(gone.size()), gone.data());
        gone.clear();
    };
    free(glDeleteTextures, all.goneTextures);
    free(glDeleteFramebuffers, all.goneFrameBuffers);
    free(glDeleteRenderbuffers, all.goneStencils);
}

// --- pictures on a texture --------------------------------------------------------------------------------

Frame Frame::whole(Texture* texture) {
    return part(texture, {0, 0, texture->getSize().width, texture->getSize().height});
}

Frame Frame::part(Texture* texture, Rect pixels) {
    return {texture, pixels, false, {}, {pixels.width, pixels.height}};
}

Rect Frame::cut() const {
    Size left = rotated ? Size{rect.height, rect.width} : Size{rect.width, rect.height};
    Point corner = size.middle() + offset - left.middle();
    return {corner.x, corner.y, left.width, left.height};
}

Affine Frame::toTexture() const {
    if (!texture) return {};
    Rect picture = cut();
    float x = 1 / texture->getSize().width, y = 1 / texture->getSize().height;
    // Turned clockwise, the picture's right points down on the sheet, and its top to the right.
    if (rotated) return {0, y, x, 0, (rect.x - picture.y) * x, (rect.y - picture.x) * y};
    return {x, 0, 0, -y, (rect.x - picture.x) * x, (rect.top() + picture.y) * y};
}
