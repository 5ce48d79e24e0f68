#pragma once

#include "engine/base/geometry.h"
#include "engine/base/object.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// A picture that can be drawn. Its size is known at once; it is decoded and brought to the graphics chip
// when it is first drawn, so that rules can be tested without a screen, and again after the surface was lost.
class Texture : public Object {
public:
    // By search path ("title.jpg"); null and a line in the log when there is none or it is damaged.
    static Texture* load(std::string_view name);
    static Texture* ofPixels(int width, int height, std::vector<uint8_t> rgba);  // straight alpha
    // To draw into. `size`: what it measures on the screen, when that isn't a unit for each pixel.
    static Texture* target(int width, int height, Size size = {});

    int pixelWidth() const { return width; }
    int pixelHeight() const { return height; }
    Size getSize() const { return size; }

    // Replaces a part of a texture made of pixels (a font's page). What was drawn before the change may
    // already show it.
    void update(int x, int y, int width, int height, const uint8_t* rgba);

    static void keepTargets();  // before the surface may get lost: what was drawn into textures is read back

    // The four parts of the key with which packaged pictures are encrypted.
    static void setKey(uint32_t a, uint32_t b, uint32_t c, uint32_t d);

    ~Texture() override;
    bool init(int width, int height, Size size);

    // --- for the renderer, while there is a surface
    unsigned handle();                // of the graphics chip; made when missing
    void drawInto(bool withStencil);  // from now on
    static void freeHandles();        // of textures that have gone since
    static void forgetHandles();      // the surface was lost

private:
    friend class Renderer;
    bool readFile();
    void decodeFile();
    void upload();
    size_t byteAt(int x, int y) const {
        return (static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * 4;
    }

    std::string name;               // of the file it comes from, or empty
    std::string file;               // its content, until it is first drawn
    std::vector<uint8_t> pixels;    // of one that has no file; alpha multiplied in
    std::function<void()> drawing;  // of a target: what was drawn into it since it was last used
    Size size;
    int width = 0, height = 0;
    int changedFrom = 0, changedTo = 0;  // rows that the chip doesn't have yet
    unsigned id = 0, frameBuffer = 0, stencil = 0;
    int surface = 0;  // the one that the handles belong to
    bool isTarget = false;
};

// A picture on a sheet, as it was before the sheet's packer cut its empty borders off.
struct Frame {
    Ref<Texture> texture;
    Rect rect;             // on the sheet as it lies there, in pixels from its upper left corner
    bool rotated = false;  // lies a quarter turn clockwise on the sheet
    Point offset;          // of the cut picture's middle from the whole picture's middle
    Size size;             // of the whole picture

    static Frame whole(Texture* texture);
    static Frame part(Texture* texture, Rect pixels);

    // What is left of the picture, counted from the lower left corner of the whole.
    Rect cut() const;
    // From there to the place on the texture, 0 to 1 from its upper left corner.
    Affine toTexture() const;
};

// The sheets in use. "cave/bag" is a picture on the sheet "cave.plist", which is loaded when first asked for.
namespace sheets {

const Frame* find(std::string_view name);                // null when there is none
bool load(std::string_view sheet);                       // "cave.plist"; true when it is there
std::vector<std::string> names(std::string_view sheet);  // of its pictures, in order
void dropUnused();                                       // frees sheets that nothing shows

}  // namespace sheets
