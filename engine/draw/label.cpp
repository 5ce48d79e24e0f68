#include "engine/draw/label.h"

#include "engine/base/marked_color.h"
#include "engine/base/text.h"
#include "engine/draw/font.h"
#include "engine/draw/glyph_page.h"
#include "engine/draw/line_breaks.h"
#include "engine/draw/pixel_grid.h"
#include "engine/draw/renderer.h"

#include <algorithm>
#include <cmath>

namespace {

// Takes a mark off the text, and says what colour follows: null is the text's own. False when it begins with
// anything else.
bool takeMark(std::string_view& text, const Color*& color) {
    constexpr std::string_view opening = "&lt;", closing = "&gt;";
    size_t end = text.starts_with(opening) ? text.find(closing) : text.npos;
    if (end == text.npos) return false;
    std::string_view name = text.substr(opening.size(), end - opening.size());
    bool isEnd = name.starts_with('/');
    const Color* named = markedColor(name.substr(isEnd));
    if (!named) return false;
    color = isEnd ? nullptr : named;
    text.remove_prefix(end + closing.size());
    return true;
}

// A text in its lines, which have no place yet.
struct SetText {
    struct Letter {
        const Font::Letter* look;
        const Color* color;  // null: the text's
    };
    std::vector<SetCharacter> characters;
    std::vector<Letter> letters;  // one for each character
    std::vector<TextLine> lines;
    Size size;  // in whole units: a box of this size holds the text
};

constexpr float largestPicture = 200;  // of a letter, in pixels; larger ones are stretched

float lineHeight(const TextStyle& style) { return std::max(std::round(style.size * Font::lineHeight), 1.0f); }

// Keeps its memory: lists measure a lot of texts. It counts until the next call.
const SetText& setInLines(std::string_view text, const TextStyle& style) {
    static SetText& set = *new SetText;
    set.characters.clear();
    set.letters.clear();
    const Font& font = Font::get(style.bold);
    float x = 0;
    const Color* color = nullptr;
    while (!text.empty()) {
        if (text[0] == '&' && takeMark(text, color)) continue;
        char32_t character = nextCharacter(text);
        if (character == '\t') character = ' ';
        const Font::Letter& letter = font.letter(character);
        if (!set.letters.empty()) x += font.kerning(*set.letters.back().look, letter) * style.size;
        set.characters.push_back({character, x, letter.advance * style.size});
        set.letters.push_back({&letter, color});
        x += letter.advance * style.size;
    }
    if (style.isTyped) breakLines(set.characters, style.box.width, Breaks::Anywhere, set.lines);
    else breakEvenly(set.characters, style.box.width, Breaks::Anywhere, set.lines);
    set.size = {0, static_cast<float>(set.lines.size()) * lineHeight(style)};
    for (const TextLine& line : set.lines) set.size.width = std::max(set.size.width, line.width);
    set.size.width = std::ceil(set.size.width - 0.001f);
    return set;
}

Size boxOf(const SetText& set, const TextStyle& style) {
    return {style.box.width > 0 ? style.box.width : set.size.width,
            style.box.height > 0 ? style.box.height : set.size.height};
}

template<class T> float part(T align) { return static_cast<float>(align) / 2; }  // first, middle, last

}  // namespace

// The letters in their places, and the pictures of them for the size at which they were last drawn.
struct Label::Lines {
    struct Letter {
        SetText::Letter set;
        Point at;       // on the baseline, in the label's units
        size_t number;  // of the character in the text
    };
    std::vector<Letter> letters;
    size_t shown = SIZE_MAX;  // characters
    bool isCut = false;       // at the box's upper and lower edge

    // Letters of one colour that follow each other.
    struct Part {
        const Color* color;  // null: the text's
        std::vector<Quad> pictures;
    };
    std::vector<Quad> outlines;
    std::vector<Part> parts;
    Size grain;         // pixels for one of the label's units
    Ref<Texture> page;  // on which the letters lie; none: they are to be made
    PixelGrid grid;

    Size grainFor(Size exact, Size natural) const;
    void makePictures(const TextStyle& style, float height);
    void add(std::vector<Quad>& to, const GlyphPage::Glyph& glyph, Point pixel, float height) const;
};

// While a label grows or shrinks the pictures it has will do, unless they would look coarse. New ones are
// then as large as at its usual size, at which most windows that pop up come to rest.
Size Label::Lines::grainFor(Size exact, Size natural) const {
    if (grid.isResting()) return exact;
    if (exact.width <= grain.width * 1.25f) return grain;
    return {std::max(exact.width, natural.width), std::max(exact.height, natural.height)};
}

void Label::Lines::makePictures(const TextStyle& style, float height) {
    GlyphPage& from = GlyphPage::get();
    page = from.texture();
    outlines.clear();
    parts.clear();
    const Font& font = Font::get(style.bold);
    Size size = grain * style.size;
    for (const Letter& letter : letters) {
        if (letter.number >= shown) break;
        // Latin letters may stand between pixels: otherwise they would seem unevenly spaced.
        float x = letter.at.x * grain.width;
        auto quarters = static_cast<int>(letter.set.look->isDense ? std::lround(x) * 4 : std::lround(x * 4));
        Point pixel{static_cast<float>(quarters >> 2), std::round(letter.at.y * grain.height)};
        if (style.outline > 0) {
            float width = style.outline * (grain.width + grain.height) / 2;
            add(outlines, from.find(font, *letter.set.look, size, quarters & 3, width), pixel, height);
        }
        if (parts.empty() || parts.back().color != letter.set.color) parts.push_back({letter.set.color, {}});
        add(parts.back().pictures, from.find(font, *letter.set.look, size, quarters & 3, 0), pixel, height);
    }
}

void Label::Lines::add(std::vector<Quad>& to, const GlyphPage::Glyph& glyph, Point pixel,
                       float height) const {
    if (glyph.at.width == 0) return;
    Rect at{(pixel.x + glyph.at.x) / grain.width, (pixel.y + glyph.at.y) / grain.height,
            glyph.at.width / grain.width, glyph.at.height / grain.height};
    Rect uv = glyph.uv;
    if (isCut) {
        float bottom = std::max(at.y, 0.0f), top = std::min(at.top(), height);
        if (bottom >= top) return;
        float perUnit = uv.height / at.height;
        uv = {uv.x, uv.y + (at.top() - top) * perUnit, uv.width, (top - bottom) * perUnit};
        at = {at.x, bottom, at.width, top - bottom};
    }
    to.push_back({at, uv});
}

Label::Label() = default;
Label::~Label() = default;

bool Label::init(std::string_view to, const TextStyle& how) {
    lines = std::make_unique<Lines>();
    text = to;
    setAnchor({0.5f, 0.5f});
    setStyle(how);
    return true;
}

void Label::setText(std::string_view to) {
    if (text == to) return;
    text = to;
    layOut();
}

void Label::setStyle(const TextStyle& to) {
    style = to;
    Node::setColor(to.color);
    layOut();
}

void Label::setColor(Color to) {
    style.color = {to.r, to.g, to.b, style.color.a};
    Node::setColor(to);
}

void Label::setShownCharacters(size_t count) {
    lines->shown = count;
    lines->page = nullptr;  // its pictures are made anew
}

Size Label::measure(std::string_view text, const TextStyle& style) {
    return boxOf(setInLines(text, style), style);
}

void Label::layOut() {
    const SetText& set = setInLines(text, style);
    Size box = boxOf(set, style);
    setContentSize(box);

    // Lines whose capitals don't fit the box are left out. What remains is hardly higher than the box, and is
    // cut evenly above and below.
    float step = lineHeight(style), room = box.height - style.size * Font::capitals;
    size_t count = std::min(set.lines.size(), static_cast<size_t>(std::max(room / step, 0.0f)) + 1);
    float spare = box.height - static_cast<float>(count) * step;
    float top = box.height - spare * (spare < 0 ? 0.5f : part(style.vertical));

    float lastLine = set.lines.empty() ? 0 : set.lines.back().width;
    textEnd = {(box.width - lastLine) * part(style.align) + lastLine,
               top - (std::max(static_cast<float>(set.lines.size()), 1.0f) - 0.5f) * step};

    lines->letters.clear();
    lines->page = nullptr;
    lines->isCut = spare < 0;
    for (size_t i = 0; i < count; ++i) {
        const TextLine& line = set.lines[i];
        float left = (box.width - line.width) * part(style.align);
        float baseline = top - static_cast<float>(i + 1) * step + step / 2 - style.size * Font::middle;
        for (size_t k = line.begin; k < line.end; ++k)
            if (set.letters[k].look->face >= 0)
                lines->letters.push_back(
                    {set.letters[k],
                     {left + set.characters[k].x - set.characters[line.begin].x, baseline},
                     k});
    }
}

void Label::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    if (lines->letters.empty()) return;
    Affine at = lines->grid.place(renderer, toScreen);
    Size pixels = renderer.pixelsPerUnit();
    Size exact{std::hypot(at.a * pixels.width, at.b * pixels.height),
               std::hypot(at.c * pixels.width, at.d * pixels.height)};
    if (std::min(exact.width, exact.height) * style.size < 1) return;  // too small to be seen

    Size grain = lines->grainFor(exact, pixels);
    grain = grain * std::min(1.0f, largestPicture / (std::max(grain.width, grain.height) * style.size));
    if (lines->grain != grain || !lines->page) {
        lines->grain = grain;
        lines->makePictures(style, height());
        if (lines->page != GlyphPage::get().texture()) lines->makePictures(style, height());  // it was full
    }
    auto fade = [&](Color color) { return Tint{{255, 255, 255, shade.a}}.over(color); };
    renderer.quads(lines->page, at, lines->outlines, fade(style.outlineColor));
    shade.a = fade(style.color).a;
    for (const auto& part : lines->parts)
        renderer.quads(lines->page, at, part.pictures, part.color ? fade(*part.color) : shade);
}
