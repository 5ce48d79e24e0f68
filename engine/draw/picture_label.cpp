#include "engine/base/text.h"
#include "engine/draw/label.h"
#include "engine/draw/line_breaks.h"
#include "engine/draw/pixel_grid.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <unordered_map>

namespace {

// Lines of a font file read like: char id=49 x=2 y=2 width=17 height=24 xoffset=0 ... file="level.png"
std::string_view field(std::string_view line, std::string_view key) {
    for (size_t at = line.find(key); at != line.npos; at = line.find(key, at + 1)) {
        if (at == 0 || line[at - 1] != ' ' || !line.substr(at + key.size()).starts_with('=')) continue;
        line.remove_prefix(at + key.size() + 1);
        if (!line.starts_with('"')) return line.substr(0, line.find_first_of(" \r"));
        return line.substr(1, line.find('"', 1) - 1);
    }
    return {};
}

int number(std::string_view line, std::string_view key) {
    std::string_view digits = field(line, key);
    int value = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return value;
}

float length(std::string_view line, std::string_view key) { return static_cast<float>(number(line, key)); }

uint64_t pairOf(uint32_t first, uint32_t second) { return static_cast<uint64_t>(first) << 32 | second; }

}  // namespace

// A font whose letters are pictures. Pixels of the pictures are units on the screen.
struct PictureLabel::Font {
    struct Character {
        Ref<Texture> page;
        Rect at;  // from the pen and the line's top, upwards
        Rect uv;
        float advance = 0;
    };
    std::unordered_map<char32_t, Character> characters;
    std::unordered_map<uint64_t, float> kerning;
    float lineHeight = 0;

    static std::shared_ptr<const Font> load(std::string_view name);
    void read(std::string_view name, std::string_view content);
    Character readCharacter(std::string_view line, Texture* page) const;
};

// Once each, for good: numbers come and go all the time.
std::shared_ptr<const PictureLabel::Font> PictureLabel::Font::load(std::string_view name) {
    static auto& all = *new std::map<std::string, std::shared_ptr<const Font>, std::less<>>;
    if (auto found = all.find(name); found != all.end()) return found->second;
    auto font = std::make_shared<Font>();
    if (auto content = files::read(name)) font->read(name, *content);
    if (font->characters.empty()) logLine("missing or damaged font " + std::string(name));
    return all[std::string(name)] = font;
}

void PictureLabel::Font::read(std::string_view name, std::string_view content) {
    std::string folder(name.substr(0, name.rfind('/') + 1));
    std::map<int, Ref<Texture>> pages;
    while (!content.empty()) {
        std::string_view line = content.substr(0, content.find('\n'));
        content.remove_prefix(std::min(line.size() + 1, content.size()));
        if (line.starts_with("common ")) lineHeight = length(line, "lineHeight");
        else if (line.starts_with("page "))
            pages[number(line, "id")] = Texture::load(folder + std::string(field(line, "file")));
        else if (line.starts_with("char "))
            characters[static_cast<char32_t>(number(line, "id"))] =
                readCharacter(line, pages[number(line, "page")]);
        else if (line.starts_with("kerning "))
            kerning[pairOf(static_cast<uint32_t>(number(line, "first")),
                           static_cast<uint32_t>(number(line, "second")))] = length(line, "amount");
    }
}

PictureLabel::Font::Character PictureLabel::Font::readCharacter(std::string_view line, Texture* page) const {
    Size size{length(line, "width"), length(line, "height")};
    Character character;
    character.advance = length(line, "xadvance");
    character.at = {length(line, "xoffset"), -length(line, "yoffset") - size.height, size.width, size.height};
    if (!page || size.width <= 0 || size.height <= 0) return character;
    auto width = static_cast<float>(page->pixelWidth()), height = static_cast<float>(page->pixelHeight());
    character.page = page;
    character.uv = {length(line, "x") / width, length(line, "y") / height, size.width / width,
                    size.height / height};
    return character;
}

struct PictureLabel::Lines {
    struct Letter {
        const Font::Character* look;
        Point at;
    };
    std::shared_ptr<const Font> font;
    std::vector<Letter> letters;
    PixelGrid grid;
};

PictureLabel::PictureLabel() = default;
PictureLabel::~PictureLabel() = default;

bool PictureLabel::init(std::string_view to, std::string_view font, float wrap, Align how) {
    lines = std::make_unique<Lines>();
    lines->font = Font::load(font);
    text = to;
    wrapWidth = wrap;
    align = how;
    setAnchor({0.5f, 0.5f});
    layOut();
    return true;
}

void PictureLabel::setText(std::string_view to) {
    if (text == to) return;
    text = to;
    layOut();
}

void PictureLabel::layOut() {
    static auto& set = *new std::vector<SetCharacter>;  // these keep their memory from text to text
    static auto& broken = *new std::vector<TextLine>;
    set.clear();
    lines->letters.clear();
    const Font& font = *lines->font;
    char32_t before = 0;
    float x = 0;
    for (std::string_view rest = text; !rest.empty();) {
        char32_t character = nextCharacter(rest);
        auto found = font.characters.find(character);
        if (found == font.characters.end() && character != '\n') continue;
        if (auto pair = font.kerning.find(pairOf(before, character)); pair != font.kerning.end())
            x += pair->second;
        const Font::Character* look = found == font.characters.end() ? nullptr : &found->second;
        set.push_back({character, x, look ? look->advance : 0});
        lines->letters.push_back({look, {}});
        x += set.back().advance;
        before = character;
    }
    // A number is never broken: where it is wider than its place, it stands out on both sides.
    breakLines(set, wrapWidth, Breaks::Words, broken);

    Size size{0, static_cast<float>(broken.size()) * font.lineHeight};
    for (const TextLine& line : broken) size.width = std::max(size.width, line.width);
    setContentSize(size);
    float top = size.height;
    for (const TextLine& line : broken) {
        float left = (size.width - line.width) * static_cast<float>(align) / 2;
        for (size_t i = line.begin; i < line.end; ++i)
            lines->letters[i].at = {left + set[i].x - set[line.begin].x, top};
        top -= font.lineHeight;
    }
    std::erase_if(lines->letters, [](const auto& letter) { return !letter.look || !letter.look->page; });
}

void PictureLabel::draw(Renderer& renderer, const Affine& toScreen, Color shade) {
    Affine place = lines->grid.place(renderer, toScreen);
    for (const auto& [look, at] : lines->letters)
        renderer.quad(look->page, place,
                      {at.x + look->at.x, at.y + look->at.y, look->at.width, look->at.height}, look->uv,
                      shade);
}
