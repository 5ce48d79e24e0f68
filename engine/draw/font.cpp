#include "engine/draw/font.h"

#include "engine/base/text.h"
#include "engine/draw/kerning.h"
#include "engine/files/files.h"

#include <ft2build.h>

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_MODULE_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

#include <array>
#include <cmath>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace {

// The fonts that make up ours, in the order in which a character is looked for.
enum Part { Latin, Chinese, Korean, partCount };

// Where each may be: packaged with the app, on a PC, on a phone.
struct Source {
    const char* what;
    std::vector<const char*> regular, bold;
    float bolder = 0;  // by how much its bold is thickened, to look as bold as the others
};
constexpr float madeBold = 0.036f;  // the same for a regular one that has to do as the bold
const Source sources[partCount] = {
    {"Latin letters",
     {"fonts/regular.otf", "/usr/share/texmf/fonts/opentype/public/tex-gyre/texgyreadventor-regular.otf",
      "/system/fonts/Roboto-Regular.ttf", "/system/fonts/DroidSans.ttf"},
     {"fonts/bold.otf", "/usr/share/texmf/fonts/opentype/public/tex-gyre/texgyreadventor-bold.otf",
      "/system/fonts/Roboto-Bold.ttf", "/system/fonts/DroidSans-Bold.ttf"}},
    {"Chinese and Japanese",
     {"fonts/fallback.ttf", "/usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf",
      "/system/fonts/NotoSansCJK-Regular.ttc", "/system/fonts/DroidSansFallback.ttf"},
     {}},
    {"Korean",
     {"fonts/korean.ttf", "/usr/share/fonts/truetype/nanum/NanumSquareRoundR.ttf",
      "/system/fonts/NanumGothic.ttf", "/system/fonts/NotoSansCJK-Regular.ttc"},
     {"fonts/korean-bold.ttf", "/usr/share/fonts/truetype/nanum/NanumSquareRoundB.ttf",
      "/system/fonts/NanumGothicBold.ttf"},
     0.015f},
};

constexpr char32_t missingSign = U'□';

bool isKorean(char32_t c) {
    return (c >= 0x1100 && c < 0x1200) || (c >= 0x3130 && c < 0x3190) || (c >= 0xAC00 && c < 0xD7B0);
}

// Controls, joiners, picture selectors, and bytes that are no text (half a character at a cut end).
bool isInvisible(char32_t c) {
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || (c >= 0x200B && c < 0x2010) ||
           (c >= 0xFE00 && c < 0xFE10) || c == 0xFEFF || c == 0xFFFD;
}

// A font file in use. The weights share it where it has none of its own for each.
struct Face {
    std::string content;  // of a packaged one
    FT_Face face = nullptr;
    Kerning kerning;

    float units(FT_Pos value) const { return static_cast<float>(value) / face->units_per_EM; }
};

FT_Library library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0) logLine("can't start the font library");
        FT_Bool off = 0;  // our thin letters are hard to read when they are small
        FT_Property_Set(made, "cff", "no-stem-darkening", &off);
        return made;
    }();
    return library;
}

Kerning readKerning(FT_Face face) {
    FT_ULong tag = FT_MAKE_TAG('G', 'P', 'O', 'S'), size = 0;
    if (FT_Load_Sfnt_Table(face, tag, 0, nullptr, &size) != 0) return {};
    std::vector<uint8_t> table(size);
    if (FT_Load_Sfnt_Table(face, tag, 0, table.data(), &size) != 0) return {};
    return Kerning(std::move(table));
}

// Null when there is no such font, or when it can't be used.
const Face* open(const std::string& name) {
    static auto& all = *new std::map<std::string, std::unique_ptr<Face>>;
    auto [found, isNew] = all.try_emplace(name);
    if (!isNew) return found->second.get();
    auto opened = std::make_unique<Face>();
    FT_Error error = 0;
    if (name.starts_with('/')) {
        error = FT_New_Face(library(), name.c_str(), 0, &opened->face);
        if (error == FT_Err_Cannot_Open_Resource) return nullptr;
    } else if (auto content = files::read(name)) {
        opened->content = std::move(*content);
        error = FT_New_Memory_Face(library(), reinterpret_cast<const FT_Byte*>(opened->content.data()),
                                   static_cast<FT_Long>(opened->content.size()), 0, &opened->face);
    } else {
        return nullptr;
    }
    if (error != 0 || !FT_IS_SCALABLE(opened->face)) {
        logLine("damaged font " + name);
        return nullptr;
    }
    opened->kerning = readKerning(opened->face);
    return (found->second = std::move(opened)).get();
}

}  // namespace

struct Font::State {
    // One of the fonts, opened when it is first needed.
    struct Used {
        const Face* face = nullptr;
        float bolder = 0;
        bool isSought = false;  // it was looked for
    };

    bool bold;
    std::array<Used, partCount> parts;
    std::unordered_map<char32_t, Letter> letters;

    const Used& part(int index) {
        Used& used = parts[static_cast<size_t>(index)];
        if (std::exchange(used.isSought, true)) return used;
        const Source& source = sources[index];
        auto open = [&](const std::vector<const char*>& places, float bolder) {
            for (size_t i = 0; i < places.size() && !used.face; ++i)
                used.face = ::open(places[i]), used.bolder = bolder;
        };
        if (bold) open(source.bold, source.bolder);
        open(source.regular, bold ? madeBold : 0);
        if (!used.face) logLine(format("no font for %s", source.what));
        return used;
    }

    Letter find(char32_t character) {
        if (isInvisible(character)) return {};
        for (int index :
             isKorean(character) ? std::array{Korean, Latin, Chinese} : std::array{Latin, Chinese, Korean}) {
            const Face* face = part(index).face;
            if (!face) continue;
            FT_UInt glyph = FT_Get_Char_Index(face->face, character);
            if (glyph == 0 || FT_Load_Glyph(face->face, glyph, FT_LOAD_NO_SCALE) != 0) continue;
            return {index + (bold ? partCount : 0), static_cast<int>(glyph),
                    face->units(face->face->glyph->metrics.horiAdvance), index != Latin};
        }
        if (character != missingSign) return find(missingSign);
        return {.advance = 0.6f};
    }
};

Font::Font(bool bold) : state(std::make_unique<State>()) { state->bold = bold; }
Font::~Font() = default;

const Font& Font::get(bool bold) {
    static const Font &regular = *new Font(false), &strong = *new Font(true);  // to the end of the process
    return bold ? strong : regular;
}

const Font::Letter& Font::letter(char32_t character) const {
    auto [found, isNew] = state->letters.try_emplace(character);
    if (isNew) found->second = state->find(character);
    return found->second;
}

float Font::kerning(const Letter& left, const Letter& right) const {
    if (left.face != right.face || left.face < 0) return 0;
    const Face& face = *state->part(left.face % partCount).face;
    return face.units(face.kerning.between(left.glyph, right.glyph));
}

Font::Picture Font::draw(const Letter& letter, Size size, float shift, float outline) const {
    if (letter.face < 0) return {};
    const auto& used = state->part(letter.face % partCount);
    FT_Face face = used.face->face;
    auto fixed = [](float pixels) { return static_cast<FT_F26Dot6>(std::lround(pixels * 64)); };
    // Light hinting moves only the horizontal strokes onto whole pixels; the spacing stays as designed.
    if (FT_Set_Char_Size(face, fixed(size.width), fixed(size.height), 72, 72) != 0 ||
        FT_Load_Glyph(face, static_cast<FT_UInt>(letter.glyph), FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) !=
            0)
        return {};
    if (used.bolder > 0) {
        FT_Pos wider = fixed(size.width * used.bolder), higher = fixed(size.height * used.bolder);
        FT_Outline_EmboldenXY(&face->glyph->outline, wider, higher);
        FT_Outline_Translate(&face->glyph->outline, -wider / 2, -higher / 2);
    }
    FT_Outline_Translate(&face->glyph->outline, fixed(shift), 0);

    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph) != 0) return {};
    if (outline > 0) {
        static FT_Stroker stroker = [] {
            FT_Stroker made = nullptr;
            FT_Stroker_New(library(), &made);
            return made;
        }();
        FT_Stroker_Set(stroker, fixed(outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    }
    Picture picture;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        auto bitmap = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& from = bitmap->bitmap;
        picture = {bitmap->left, bitmap->top, static_cast<int>(from.width), static_cast<int>(from.rows), {}};
        for (int row = 0; row < picture.height; ++row) {
            const uint8_t* line = from.buffer + static_cast<ptrdiff_t>(row) * from.pitch;
            picture.coverage.insert(picture.coverage.end(), line, line + picture.width);
        }
    }
    FT_Done_Glyph(glyph);
    return picture;
}
