#pragma once

#include "engine/base/geometry.h"
#include "engine/base/object.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// A picture that can be drawn. Its size is known at once; it is decoded and brought to the graphics chip
// when it is first drawn, so that rules can be tested without a screen, and again after the surface was lost.
class Texture : public Object {
public:
    // By search path ("title.jpg"); null and a line in the log when there is none or it is damaged.
    static Texture* load(std::string_view name);
    static Texture* ofPixels(int width, int height, std::vector<uint8_t> rgba);  // straight alpha
    static Texture* target(int width, int height);                               // to draw into

    int pixelWidth() const { return width; }
    int pixelHeight() const { return height; }
    Size getSize() const { return {static_cast<float>(width), static_cast<float>(height)}; }

    // Replaces a part of a texture made of pixels (a font's page).
    void update(int x, int y, int width, int height, const uint8_t* rgba);

    unsigned handle();            // of the graphics chip; made when missing
    static void forgetHandles();  // after the surface was lost
    static void keepTargets();    // before it may get lost: what was drawn into textures is read back

    // The four parts of the key with which packaged pictures are encrypted.
    static void setKey(uint32_t a, uint32_t b, uint32_t c, uint32_t d);

    ~Texture() override;
    bool init() { return true; }

private:
    friend class Renderer;
    std::string name;             // of the file it comes from, or empty
    std::vector<uint8_t> pixels;  // of one that has no file
    int width = 0, height = 0;
    unsigned id = 0;
    unsigned frameBuffer = 0, depthStencil = 0;
    bool isTarget = false;
};

// A picture on a sheet, as it was before the sheet's packer cut its empty borders off.
struct Frame {
    Ref<Texture> texture;
    Rect rect;             // on the sheet, in pixels from its upper left corner
    bool rotated = false;  // lies a quarter turn clockwise on the sheet
    Point offset;          // of the cut picture's middle from the whole picture's middle
    Size size;             // of the whole picture
};

// The sheets in use. "cave/bag" is a picture on the sheet "cave.plist", which is loaded when first asked for.
namespace sheets {

const Frame* find(std::string_view name);                // null when there is none
bool load(std::string_view sheet);                       // "cave.plist"; true when it is there
std::vector<std::string> names(std::string_view sheet);  // of its pictures, in order
void dropUnused();                                       // frees sheets that nothing shows

}  // namespace sheets
