#include "engine/draw/glyph_page.h"

#include <algorithm>
#include <cmath>
#include <utility>

// Texts fill a screen's worth of pixels at most, so there is always room for all letters of one text.
static constexpr int pageSize = 2048;

GlyphPage::GlyphPage() { begin(); }

GlyphPage& GlyphPage::get() {
    static GlyphPage& page = *new GlyphPage;  // to the end of the process
    return page;
}

GlyphPage::Glyph GlyphPage::find(const Font& font, const Font::Letter& letter, Size size, int quarters,
                                 float outline) {
    // Everything in quarters of a pixel: nobody sees more, and sizes that hardly differ share their pictures.
    auto steps = [](float pixels, int bits) {
        return static_cast<uint64_t>(std::clamp(std::lround(pixels * 4), 0L, (1L << bits) - 1));
    };
    uint64_t width = steps(size.width, 12), height = steps(size.height, 12), border = steps(outline, 10);
    uint64_t key = static_cast<uint64_t>(letter.face);
    key = key << 16 | static_cast<uint64_t>(letter.glyph);
    key = key << 12 | width;
    key = key << 12 | height;
    key = key << 10 | border;
    key = key << 2 | static_cast<uint64_t>(quarters);
    if (auto found = glyphs.find(key); found != glyphs.end()) return found->second;
    auto pixels = [](uint64_t steps) { return static_cast<float>(steps) / 4; };
    Glyph glyph = add(font.draw(letter, {pixels(width), pixels(height)}, pixels(quarters), pixels(border)));
    return glyphs[key] = glyph;
}

void GlyphPage::begin() {
    page = Texture::ofCoverage(pageSize, pageSize);
    glyphs.clear();
    x = y = rowHeight = 0;
}

GlyphPage::Glyph GlyphPage::add(const Font::Picture& picture) {
    // With an empty pixel around it, so that it stays apart from its neighbours and has soft edges when
    // turned.
    int width = picture.width + 2, height = picture.height + 2;
    if (picture.coverage.empty() || width > pageSize / 2 || height > pageSize / 2) return {};
    if (x + width > pageSize) y += std::exchange(rowHeight, 0), x = 0;
    if (y + height > pageSize) begin();
    page->update(x + 1, y + 1, picture.width, picture.height, picture.coverage.data());

    Size size{static_cast<float>(width), static_cast<float>(height)};
    constexpr float part = 1.0f / pageSize;
    Glyph glyph{
        {static_cast<float>(picture.left - 1), static_cast<float>(picture.top + 1 - height), size.width,
         size.height},
        {static_cast<float>(x) * part, static_cast<float>(y) * part, size.width * part, size.height * part}};
    x += width;
    rowHeight = std::max(rowHeight, height);
    return glyph;
}
