#pragma once

#include "assets/painter/manifest.h"

#include <cairo.h>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

// Pixels: alpha and the colours multiplied by it, as cairo keeps them.
class Image {
public:
    Image() : Image(1, 1) {}
    Image(int width, int height) :
        surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy) {}

    int width() const { return cairo_image_surface_get_width(surface.get()); }
    int height() const { return cairo_image_surface_get_height(surface.get()); }
    uint32_t* row(int y) const {
        return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                           static_cast<ptrdiff_t>(y) *
                                               cairo_image_surface_get_stride(surface.get()));
    }
    cairo_surface_t* get() const { return surface.get(); }

private:
    std::shared_ptr<cairo_surface_t> surface;
};

std::string png(const Image& image);
std::string jpeg(const Image& image);

// What pictures are made of: the templates of the look, and the named pictures of looks.txt, which serve as
// templates in others. Loaded once, then read by every thread.
class Look {
public:
    explicit Look(const std::filesystem::path& assets);

    const std::string* templateText(const std::string& name) const;
    std::optional<Line> named(const std::string& name) const;  // "dragons/12:adult"

    // Everything a picture is made of, to tell whether it changed.
    std::string digest(const Line& picture) const;

private:
    std::map<std::string, std::string> templates, digests;
    std::map<std::string, Line> looks;
};

// Finds the text of a key for the language a picture is made for.
using Texts = std::function<std::string(const std::string& key)>;

// Paints a manifest line:
//   NAME WxH LAYER...
// A layer is a template ("kit/button"), a named picture ("dragons/12:adult"), a caption ("Bag") or a text of
// the table (text=bag), followed by its options. Frames fill the picture and leave what comes after them the
// room within; everything else goes to the middle of that room, as large as fits.
//   fire, main=#fff, light=, dark=   its colours; for a caption the letters'
//   WxH, 60%                         its size, or how much of the room it takes
//   @20,30                           where its middle is; negative counts from the right and the lower edge
//   left, right, top, bottom         lies at that side and leaves the rest of the room to what follows
//   tint=#99aaff                     its colours in the light of that one: evening, a cave
//   flip, turn=15, faded=0.5, grey, shape=ink (only its outline, filled), stretch (to the size, whatever
//   its own shape is), #5fb760>#4f9de0 (one colour of the template for another)
//   size=20, plain (no outline), outline=amber, thin (letters)
//   part=arm (what it is of a figure that moves)
Image paint(const Line& picture, const Look& look, const Texts& texts);

// The same picture in the parts that a figure moves, from back to front, each on a canvas of the whole size.
struct Part {
    std::string name;  // "wing"; several pictures may be of one part
    std::string on;    // the part it hangs on, when that isn't the body
    double x, y;       // where it hangs there, in pixels
    Image image;
};
std::vector<Part> paintParts(const Line& picture, const Look& look, const Texts& texts);
