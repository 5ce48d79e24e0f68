/*
 * Paints pictures with their English texts and sets them out in rows on one large image, each with
 * its name below. A first pass paints them and finds their places, because the height is known
 * only after the last row; a second one draws.
 */
#include "assets/painter/show.h"

#include "assets/painter/letters.h"

#include <algorithm>

static Image half(const Image& image) {
    // Rounded up, so that an odd last row or column isn't lost.
    Image smaller((image.width() + 1) / 2, (image.height() + 1) / 2);
    cairo_t* to = cairo_create(smaller.get());
    cairo_scale(to, 0.5, 0.5);
    cairo_set_source_surface(to, image.get(), 0, 0);
    cairo_paint(to);
    cairo_destroy(to);
    return smaller;
}

Image overview(const std::vector<Line>& lines, const Look& look, const TextTable& texts) {
    constexpr int width = 1400, gap = 14, caption = 12;
    struct Shown {
        Image image;
        std::string name;
        int x, y;
    };
    std::vector<Shown> shown;
    int x = gap, y = gap, tallest = 0;
    for (const Line& line : lines) {
        if (line.words.size() < 3) continue;
        Image image = paint(line, look, [&](const std::string& key) { return texts.text(key, "EN"); });
        while (image.width() > 460) image = half(image);
        std::string name = line.words[0].substr(line.words[0].find('/') + 1);
        // A caption may be wider than its picture, and then it decides the room.
        int needed =
            std::max(image.width(), static_cast<int>(letters::width(name, caption, letters::Regular)) + 4);
        // At the start of a row nothing wraps, or something too wide would leave an empty row.
        // Three pictures 460 wide don't fit: the third would begin at 962 and end at 1422.
        if (x + needed > width && x > gap) x = gap, y += tallest + caption + gap, tallest = 0;
        shown.push_back({image, name, x, y});
        x += needed + gap;
        tallest = std::max(tallest, image.height());
    }
    // The last row hasn't been added to y yet.
    Image all(width, y + tallest + caption + gap);
    cairo_t* to = cairo_create(all.get());
    cairo_set_source_rgb(to, 0.56, 0.71, 0.64);
    cairo_paint(to);
    for (const Shown& one : shown) {
        cairo_set_source_surface(to, one.image.get(), one.x, one.y);
        cairo_paint(to);
        cairo_new_path(to);
        letters::path(to, one.name, one.x, one.y + one.image.height() + caption, caption, letters::Regular);
        cairo_set_source_rgb(to, 0.1, 0.1, 0.2);
        cairo_fill(to);
    }
    cairo_destroy(to);
    return all;
}
