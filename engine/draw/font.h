#pragma once

#include "engine/base/geometry.h"

#include <cstdint>
#include <memory>
#include <vector>

// The device's font in one weight, with the fonts that step in for characters it lacks. Sizes are for text
// of size 1: they don't depend on the screen, nor do they need one.
class Font {
public:
    static const Font& get(bool bold);

    // A character as it will be drawn.
    struct Letter {
        int face = -1;  // none: takes its place, but there is nothing to see
        int glyph = 0;
        float advance = 0;
        bool isDense = false;  // many strokes, evenly spaced: looks best on whole pixels
    };
    const Letter& letter(char32_t character) const;  // stays where it is for good
    float kerning(const Letter& left, const Letter& right) const;

    // How all texts are set, whatever font they come from: words then look centred in their line.
    static constexpr float lineHeight = 1.2f;
    static constexpr float middle = 0.35f;    // of the letters, above the baseline
    static constexpr float capitals = 0.74f;  // their height

    // How much of each pixel the letter covers, from the upper left corner.
    struct Picture {
        int left = 0, top = 0;  // of the corner, from the letter's place on the baseline
        int width = 0, height = 0;
        std::vector<uint8_t> coverage;
    };
    // `size` is in pixels and may differ in width and height; `shift` moves the letter right by a part of a
    // pixel; with an outline the picture is that of the letter grown by so many pixels.
    Picture draw(const Letter& letter, Size size, float shift, float outline) const;

private:
    explicit Font(bool bold);
    ~Font();
    struct State;
    std::unique_ptr<State> state;
};
