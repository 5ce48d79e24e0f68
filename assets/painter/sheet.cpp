/*
 * Cuts the empty edges off pictures, packs the rest on one texture and writes the property list
 * that says where each lies. add() collects the pictures, pack() sorts them and settles their
 * positions and the size of the sheet, and texture() and propertyList() read what it left. They
 * need a pack() that answered true. Since sorting changes the order, a picture is known by its
 * name and not by when it was added.
 */
#include "assets/painter/sheet.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace {

constexpr int largest = 4096;  // what every phone's graphics chip takes

std::string text(int a, int b) { return "{" + std::to_string(a) + "," + std::to_string(b) + "}"; }

std::string half(int doubled) { return std::to_string(doubled / 2) + (doubled % 2 ? ".5" : ""); }

// The sign is put in front by hand because whole division loses it: -1 / 2 is 0, yet -1 has to
// become "-0.5".
std::string halves(int x, int y) {
    return "{" + (x < 0 ? "-" + half(-x) : half(x)) + "," + (y < 0 ? "-" + half(-y) : half(y)) + "}";
}

std::string entry(const char* key, const std::string& value) {
    return std::string("<key>") + key + "</key><string>" + value + "</string>";
}

}  // namespace

void Sheet::add(std::string name, Image image) {
    // The bounds start inside out, so the first visible pixel sets all four. If none is found,
    // right stays -1.
    int left = image.width(), right = -1, top = image.height(), bottom = -1;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (image.row(y)[x] >> 24 == 0) continue;
            left = std::min(left, x), right = std::max(right, x);
            top = std::min(top, y), bottom = std::max(bottom, y);
        }
    }
    if (right < 0) left = right = top = bottom = 0;  // an empty picture keeps one empty pixel
    // The image is kept whole and the cut only noted, because propertyList() needs the full size
    // too.
    Place place{
        std::move(name), std::move(image), 0, 0, right - left + 1, bottom - top + 1, left, top, false};
    // A picture of 50 by 130 is laid on its side, one of 64 by 128 is not.
    place.lying = mayTurn && place.height > 2 * place.width && place.height > 128;
    pictures.push_back(std::move(place));
}

// Puts the pictures from the tallest to the flattest where they come to lie highest, and answers with the
// height that takes.
int Sheet::heightFor(int total) {
    // For each column, the first row that is still free. Starting at the border leaves a margin at
    // the top.
    std::vector<int> skyline(static_cast<size_t>(total), border);
    int deepest = 0;
    for (Place& place : pictures) {
        // The border is counted to the right and below, which keeps neighbours apart.
        int w = (place.lying ? place.height : place.width) + border,
            h = (place.lying ? place.width : place.height) + border;
        int bestX = -1, bestY = INT_MAX;
        for (int x = border; x + w <= total;) {
            int y = 0, highest = x;
            // Of equally high columns the last is taken, for the longest jump. If column 40 is the
            // highest, any start up to 40 would still cover it, so the next try is 41.
            for (int i = x; i < x + w; ++i)
                if (skyline[static_cast<size_t>(i)] >= y) y = skyline[static_cast<size_t>(i)], highest = i;
            if (y < bestY) bestX = x, bestY = y;
            x = highest + 1;  // before that, the same one would be in the way
        }
        // Wider than the sheet. Earlier pictures have been moved by then, so positions count only
        // after a call that succeeds.
        if (bestX < 0) return INT_MAX;
        place.x = bestX, place.y = bestY;
        // Gaps left underneath are given up.
        std::fill_n(skyline.begin() + bestX, w, bestY + h);
        deepest = std::max(deepest, bestY + h);
    }
    return deepest;
}

bool Sheet::pack() {
    // Sorted by the height as packed. A stable sort keeps equals in the order they were added, so
    // the same input gives the same sheet.
    std::stable_sort(pictures.begin(), pictures.end(), [](const Place& a, const Place& b) {
        return (a.lying ? a.width : a.height) > (b.lying ? b.width : b.height);
    });
    double area = 0;
    for (const Place& place : pictures) area += (place.width + border) * (place.height + border);
    int bestWidth = 0, best = INT_MAX;
    for (double shape : {0.7, 0.8, 0.9, 1.0, 1.1, 1.25, 1.4, 1.7, 2.2, 3.0}) {
        int trial = std::min(largest, static_cast<int>(std::sqrt(area) * shape) + 2 * border);
        int tall = heightFor(trial);
        // The height is tested first because heightFor() may answer INT_MAX, and multiplying that
        // would overflow.
        if (tall > largest || trial * tall >= best) continue;
        best = trial * tall, bestWidth = trial;
    }
    if (!bestWidth) return false;
    // Packed once more, since later trials have overwritten the positions of the best one.
    width = bestWidth, height = heightFor(bestWidth);
    return true;
}

Image Sheet::texture() const {
    Image image(width, height);
    for (const Place& place : pictures) put(place, image);
    cairo_surface_mark_dirty(image.get());
    return image;
}

void Sheet::put(const Place& place, const Image& on) const {
    int w = place.lying ? place.height : place.width, h = place.lying ? place.width : place.height;
    auto pixel = [&](int x, int y) {
        // A lying picture is turned clockwise: with 3 by 10 pixels, its top left one lands at x =
        // 9, y = 0.
        return place.lying ? place.image.row(place.cutY + place.height - 1 - x)[place.cutX + y]
                           : place.image.row(place.cutY + y)[place.cutX + x];
    };
    // A picture that is solid to its edge goes on for a pixel, so that none of the emptiness beside it is
    // mixed in when it is drawn larger or between two pixels.
    for (int y = -1; y <= h; ++y) {
        // The extra pixel on each side falls into the border, which therefore must be at least one
        // wide.
        for (int x = -1; x <= w; ++x) {
            bool outside = x < 0 || y < 0 || x == w || y == h;
            uint32_t value = pixel(std::clamp(x, 0, w - 1), std::clamp(y, 0, h - 1));
            if (!outside || value >> 24 == 255) on.row(place.y + y)[place.x + x] = value;
        }
    }
}

std::string Sheet::propertyList(const std::string& textureName) const {
    std::string frames;
    std::vector<const Place*> byName;
    for (const Place& place : pictures) byName.push_back(&place);
    std::sort(byName.begin(), byName.end(), [](auto* a, auto* b) { return a->name < b->name; });
    for (const Place* place : byName) {
        int wholeWidth = place->image.width(), wholeHeight = place->image.height();
        // The size is that of the upright picture even if it lies. The offset leads from the
        // middle of the whole picture to that of the cut, upwards positive, and is doubled to stay
        // whole: 100 wide, cut at 10 and 60 wide, gives 20 + 60 - 100 = -20, written as -10.
        frames +=
            "<key>" + place->name + "</key><dict>" +
            entry("frame", "{" + text(place->x, place->y) + "," + text(place->width, place->height) + "}") +
            entry("offset", halves(2 * place->cutX + place->width - wholeWidth,
                                   wholeHeight - 2 * place->cutY - place->height)) +
            "<key>rotated</key>" + (place->lying ? "<true/>" : "<false/>") +
            entry("sourceSize", text(wholeWidth, wholeHeight)) + "</dict>\n";
    }
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
           "<!DOCTYPE plist PUBLIC \"-//Apple//DTD PLIST 1.0//EN\" "
           "\"http://www.apple.com/DTDs/PropertyList-1.0.dtd\">\n"
           "<plist version=\"1.0\"><dict>\n<key>frames</key><dict>\n" +
           frames + "</dict>\n<key>metadata</key><dict><key>format</key><integer>2</integer>" +
           entry("size", text(width, height)) + entry("textureFileName", textureName) +
           "</dict>\n</dict></plist>\n";
}
