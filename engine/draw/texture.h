#pragma once

#include "engine/base/geometry.h"
#include "engine/base/object.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Decoding;

// A picture that can be drawn. Its size is known at once; it is decoded while the game goes on, and then
// brought to the graphics chip. Until then the screen leaves it out. Where the clock is stepped, and in what
// is drawn into a texture, it is waited for; so it is after the surface was lost.
class Texture : public Object {
public:
    // By search path ("title.jpg"); null and a line in the log when there is none or it is damaged.
    static Texture* load(std::string_view name);
    static Texture* ofPixels(int width, int height, std::vector<uint8_t> rgba);  // straight alpha
    // White, of which each pixel shows as much as is drawn into it with update(): a page of letters.
    static Texture* ofCoverage(int width, int height);
    // To draw into. `size`: what it measures on the screen, when that isn't a unit for each pixel.
    static Texture* target(int width, int height, Size size = {});

    int pixelWidth() const { return width; }
    int pixelHeight() const { return height; }
    Size getSize() const { return size; }

    // Replaces a part of a texture made of pixels: with RGBA, or with one byte for each where it has only its
    // coverage. What was drawn before the change may already show it.
    void update(int x, int y, int width, int height, const uint8_t* content);
    bool isCoverage() const { return bytesPerPixel == 1; }

    // Pictures from files are kept when nothing shows them any more, for the way back to their screen. This
    // lets go of those used longest ago, until all take no more memory than that.
    static void dropUnused(size_t bytes);
    static void forgetFiles();  // they have changed: each is read anew when it is next asked for

    static void keepTargets();  // before the surface may get lost: what was drawn into textures is read back

    // The four parts of the key with which packaged pictures are encrypted.
    static void setKey(uint32_t a, uint32_t b, uint32_t c, uint32_t d);

    ~Texture() override;
    bool init(int width, int height, Size size);

    // --- for the renderer, while there is a surface
    unsigned handle();                // of the graphics chip; made when missing
    void drawInto(bool withStencil);  // from now on
    int rowsToCome() const;           // from its file, before it is seen for the first time
    static void freeHandles();        // of textures that have gone since
    static void bringDecoded();       // some of those that are coming
    static void forgetHandles();      // the surface was lost

private:
    friend class Renderer;
    void beginDecoding();  // of its file
    void decode(std::string content);
    void makeOnChip();        // where all its rows are still missing
    void sendRows(int most);  // of those that are missing
    size_t byteAt(int x, int y) const {
        return (static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * bytesPerPixel;
    }

    std::string name;                    // of the file it comes from, or empty
    std::shared_ptr<Decoding> decoding;  // of that file, until the chip has it
    std::vector<uint8_t> pixels;         // of one that has no file; alpha multiplied in
    std::function<void()> drawing;       // of a target: what was drawn into it since it was last used
    Size size;
    int width = 0, height = 0;
    size_t bytesPerPixel = 4;
    uint64_t lastUse = 0;
    int missingFrom = 0, missingTo = 0;  // rows that the chip doesn't have yet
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

// What pictures from files may take on the graphics chip, in bytes. Only what nothing shows is let go.
inline size_t budget = 100 << 20;
void dropUnused();
void forgetFiles();  // new pictures were downloaded: those on the screen stay

}  // namespace sheets
