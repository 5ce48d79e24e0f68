/*
 * Turns UTF-8 text into widths, broken lines and cairo outlines. Text is read one character at a
 * time with next(), and the thread's own Faces loads each outline from the first font in the
 * weight's order that has it. The font paths are looked up through fontconfig once and shared,
 * while FreeType's objects are kept per thread. Outlines are taken at one large size and scaled
 * down, so width() and path() move on by the same amounts.
 */
#include "assets/painter/letters.h"

#include "assets/painter/complaints.h"

#include <array>
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace letters {
namespace {

constexpr double unit = 1000;  // pixels for which the outlines are taken; they are scaled from there

// Empty, after a complaint, when no installed font fits. When several fit, the last one listed
// wins.
std::string findFont(const char* family, const char* style) {
    FcPattern* wanted =
        FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, family, FC_STYLE, FcTypeString, style, nullptr);
    FcObjectSet* asked = FcObjectSetBuild(FC_FILE, FC_FONTFORMAT, FC_STYLE, nullptr);
    FcFontSet* found = FcFontList(nullptr, wanted, asked);
    std::string path;
    for (int i = 0; i < found->nfont; ++i) {
        auto about = [&](const char* what) {
            FcChar8* value = nullptr;
            FcPatternGetString(found->fonts[i], what, 0, &value);
            return std::string(value ? reinterpret_cast<char*>(value) : "");
        };
        // The same font comes in older forms too, which not every program reads; and a bold one may also
        // call itself regular.
        if (about(FC_FONTFORMAT) != "Type 1" && about(FC_STYLE) == style) path = about(FC_FILE);
    }
    if (path.empty()) complain("fonts", std::string(family) + " isn't installed");
    FcFontSetDestroy(found);
    FcObjectSetDestroy(asked);
    FcPatternDestroy(wanted);
    return path;
}

// For each weight the fonts that are asked in turn for a character.
constexpr const char* order[2][3] = {{"fonts/regular.otf", "fonts/korean.ttf", "fonts/fallback.ttf"},
                                     {"fonts/bold.otf", "fonts/korean-bold.ttf", "fonts/fallback.ttf"}};

// FreeType's objects serve one thread each.
class Faces {
public:
    Faces() {
        FT_Init_FreeType(&library);
        for (const auto& [name, file] : files()) {
            if (FT_New_Face(library, file.c_str(), 0, &faces[name])) continue;
            FT_Set_Pixel_Sizes(faces[name], 0, static_cast<FT_UInt>(unit));
        }
    }
    // Frees the faces opened from the library as well, so the map needs no clean-up.
    ~Faces() { FT_Done_FreeType(library); }
    Faces(const Faces&) = delete;
    Faces& operator=(const Faces&) = delete;

    // Loads the character's outline from the first font that has it.
    FT_GlyphSlot glyph(char32_t character, Weight weight) {
        for (const char* name : order[weight]) {
            // For a font that isn't installed this adds a null entry, which is then passed over.
            FT_Face face = faces[name];
            FT_UInt index = face ? FT_Get_Char_Index(face, character) : 0;
            // The slot belongs to the face and the next load from that face overwrites it, so it
            // has to be used before another character is asked for.
            if (index && !FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING))
                return face->glyph;
        }
        return nullptr;
    }

private:
    FT_Library library = nullptr;
    std::map<std::string, FT_Face> faces;
};

Faces& faces() {
    thread_local Faces own;
    return own;
}

struct Pen {
    cairo_t* to;
    // For size 20 the scale is 20 / 1000 / 64: an advance of 38400, which is 600 pixels at the
    // unit size, becomes 12.
    double x, base, scale;  // of FreeType's 64ths of a pixel
    double atX = 0, atY = 0;

    double right(FT_Pos value) const { return x + static_cast<double>(value) * scale; }
    double down(FT_Pos value) const { return base - static_cast<double>(value) * scale; }
};

// In FreeType's order: move, line, curve with one control point, curve with two. A result other
// than 0 would stop the outline halfway.
const FT_Outline_Funcs steps{
    [](const FT_Vector* to, void* user) {
        Pen& pen = *static_cast<Pen*>(user);
        cairo_close_path(pen.to);
        cairo_move_to(pen.to, pen.right(to->x), pen.down(to->y));
        return 0;
    },
    [](const FT_Vector* to, void* user) {
        Pen& pen = *static_cast<Pen*>(user);
        cairo_line_to(pen.to, pen.right(to->x), pen.down(to->y));
        return 0;
    },
    [](const FT_Vector* control, const FT_Vector* to, void* user) {
        Pen& pen = *static_cast<Pen*>(user);
        double x = 0, y = 0, cx = pen.right(control->x), cy = pen.down(control->y);
        cairo_get_current_point(pen.to, &x, &y);
        double endX = pen.right(to->x), endY = pen.down(to->y);
        // Cairo's curves have two control points. The same curve comes out when each lies two
        // thirds of the way from its end to the single one: from 0 to 60 with the control at 30
        // they are 20 and 40.
        cairo_curve_to(pen.to, x + (cx - x) * 2 / 3, y + (cy - y) * 2 / 3, endX + (cx - endX) * 2 / 3,
                       endY + (cy - endY) * 2 / 3, endX, endY);
        return 0;
    },
    [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* user) {
        Pen& pen = *static_cast<Pen*>(user);
        cairo_curve_to(pen.to, pen.right(first->x), pen.down(first->y), pen.right(second->x),
                       pen.down(second->y), pen.right(to->x), pen.down(to->y));
        return 0;
    },
    0,
    0,
};

}  // namespace

const std::map<std::string, std::string>& files() {
    // Filled by the first caller, even if several threads ask at once, so a missing font is
    // complained of once.
    static const std::map<std::string, std::string> found = [] {
        std::map<std::string, std::string> paths;
        for (auto [name, family, style] : std::initializer_list<std::array<const char*, 3>>{
                 {"fonts/regular.otf", "URW Gothic", "Book"},
                 {"fonts/bold.otf", "URW Gothic", "Demi"},
                 {"fonts/korean.ttf", "NanumSquareRound", "Regular"},
                 {"fonts/korean-bold.ttf", "NanumSquareRound", "Bold"},
                 {"fonts/fallback.ttf", "Droid Sans Fallback", "Regular"}})
            if (std::string path = findFont(family, style); !path.empty()) paths[name] = path;
        return paths;
    }();
    return found;
}

double width(std::string_view text, double size, Weight weight) {
    double sum = 0;
    // A character that no font has adds nothing, just as path() skips it without moving on.
    while (!text.empty())
        if (FT_GlyphSlot glyph = faces().glyph(next(text), weight))
            sum += static_cast<double>(glyph->advance.x) / 64;
    return sum * size / unit;
}

// `most` counts in sizes of the letters, because lines are measured at size 1: 200 pixels of room
// at size 20 are 10.
std::vector<std::string> broken(std::string_view text, double most, Weight weight) {
    std::vector<std::string> lines(1);
    size_t space = std::string::npos;  // of the last line, where it may be broken
    while (!text.empty()) {
        std::string_view rest = text;
        char32_t character = next(text);
        std::string& line = lines.back();
        if (character == ' ' && !line.empty()) space = line.size();
        line += rest.substr(0, rest.size() - text.size());
        if (width(line, 1, weight) <= most && character != '\n') continue;
        bool dense = character >= 0x2e80 && !(character >= 0xac00 && character < 0xd7b0);  // no spaces there
        size_t at = character == '\n' ? line.size() - 1 : dense ? line.size() - 3 : space;
        // With no place to break, a word that is too wide stays whole and the line grows until the
        // next space.
        if (at == std::string::npos || at == 0) continue;
        // A space or new line at the break is dropped; any other character there opens the next
        // line.
        std::string over = line.substr(line[at] == ' ' || line[at] == '\n' ? at + 1 : at);
        line.resize(at);
        lines.push_back(over);
        space = std::string::npos;
    }
    return lines;
}

void path(cairo_t* to, std::string_view text, double x, double base, double size, Weight weight) {
    while (!text.empty()) {
        FT_GlyphSlot glyph = faces().glyph(next(text), weight);
        if (!glyph) continue;
        Pen pen{to, x, base, size / unit / 64};
        FT_Outline_Decompose(&glyph->outline, &steps, &pen);
        // The move step closes only the contour before it, so the last one is closed here.
        cairo_close_path(to);
        x += static_cast<double>(glyph->advance.x) * size / unit / 64;
    }
}

// The text must not be empty. At least one byte is taken off, so loops over a text come to an end.
char32_t next(std::string_view& text) {
    auto first = static_cast<unsigned char>(text[0]);
    size_t length = first < 0x80 ? 1 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
    // The bits of the first byte that don't tell the length begin the value. For the bytes c3 a9
    // that is c3 & 1f = 3, and 3 << 6 | 29 gives e9.
    char32_t character = length == 1 ? first : first & (0xffu >> (length + 1));
    for (size_t i = 1; i < length && i < text.size(); ++i)
        character = character << 6 | (static_cast<unsigned char>(text[i]) & 0x3f);
    text.remove_prefix(std::min(length, text.size()));
    return character;
}

}  // namespace letters
