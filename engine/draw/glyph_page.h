#pragma once

#include "engine/base/object.h"
#include "engine/draw/font.h"
#include "engine/draw/texture.h"

#include <unordered_map>

// Letters as they lie ready on one large texture that all texts share: texts that follow each other are drawn
// in one go. When it is full a new one is begun, and texts keep the one that they were drawn with.
class GlyphPage {
public:
    static GlyphPage& get();

    struct Glyph {
        Rect
            at;  // in pixels from the letter's place on the baseline, upwards; empty: there is nothing to see
        Rect uv;
    };
    // What Font::draw gives for this; made when it is first asked for. `quarters` of a pixel to the right.
    Glyph find(const Font& font, const Font::Letter& letter, Size size, int quarters, float outline);

    Texture* texture() const { return page; }

private:
    GlyphPage();
    void begin();
    Glyph add(const Font::Picture& picture);

    Ref<Texture> page;
    std::unordered_map<uint64_t, Glyph> glyphs;
    int x = 0, y = 0, rowHeight = 0;  // where there is room
};
