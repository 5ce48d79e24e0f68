#include "engine/draw/line_breaks.h"

#include <algorithm>
#include <string_view>

namespace {

bool isSpace(char32_t c) { return c == ' ' || c == 0x3000; }

// Chinese and Japanese are written without spaces. Korean has them.
bool isUnspaced(char32_t c) {
    return (c >= 0x2E80 && c < 0x3130) || (c >= 0x3190 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) ||
           (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x20000 && c < 0x40000);
}

bool isOneOf(std::u32string_view set, char32_t c) { return set.find(c) != set.npos; }

bool mayBegin(char32_t c) {
    return !isOneOf(U".,:;!?%)]}"
                    U"…”’»·、。，．：；！？％）］｝」』】》〉〕・ー～々ゝゞヽヾぁぃぅぇぉっゃゅょゎァィゥェォ"
                    U"ッャュョヮヵヶ",
                    c);
}
bool mayEnd(char32_t c) { return !isOneOf(U"([{“‘«（［｛「『【《〈〔￥$", c); }

bool isLetter(char32_t c) {  // of Latin or Korean
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= 0xAC00 && c < 0xD7A4);
}

bool isHiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }

// Japanese words mostly begin with another kind of sign and end in hiragana.
bool endsPhrase(char32_t before, char32_t after) {
    if (isOneOf(U"、。，！？；：", before) || isOneOf(U"「『（", after)) return true;
    return isHiragana(before) && !isHiragana(after) && !isOneOf(U"おご", before);
}

// "a dragon", "5 eggs": a word of one letter or a number belongs to the next one.
bool leansOnNext(std::span<const SetCharacter> text) {
    if (text.empty() || !isSpace(text.back().character)) return false;
    while (!text.empty() && isSpace(text.back().character)) text = text.first(text.size() - 1);
    size_t begin = text.size();
    while (begin > 0 && !isSpace(text[begin - 1].character)) --begin;
    auto word = text.subspan(begin);
    auto isDigit = [](const SetCharacter& one) { return one.character >= '0' && one.character <= '9'; };
    return std::ranges::all_of(word, isDigit) || (word.size() == 1 && isLetter(word[0].character));
}

bool mayBreakBetween(char32_t before, char32_t after, Breaks at) {
    if (isSpace(after)) return false;
    if (isSpace(before)) return true;
    return (isUnspaced(before) || isUnspaced(after)) && mayBegin(after) && mayEnd(before) &&
           (at != Breaks::Phrases || endsPhrase(before, after));
}

// The narrowest lines that are as few as `count`, if there are any.
float breakNarrowly(std::span<const SetCharacter> text, float width, Breaks at, size_t count,
                    std::vector<TextLine>& lines) {
    const float exactness = width / 200;
    std::vector<TextLine> tried;
    auto widest = [](const std::vector<TextLine>& of) {
        return std::ranges::max(of, {}, &TextLine::width).width;
    };
    auto isEnough = [&](float to) {
        breakLines(text, to, at, tried);
        if (tried.size() != count || widest(tried) > to + 0.01f) return false;
        lines.swap(tried);
        return true;
    };
    if (!isEnough(width)) return 0;
    for (float tooNarrow = 0; width - tooNarrow > exactness;) {
        float between = (width + tooNarrow) / 2;
        (isEnough(between) ? width : tooNarrow) = between;
    }
    return widest(lines);
}

}  // namespace

void breakLines(std::span<const SetCharacter> text, float width, Breaks at, std::vector<TextLine>& lines) {
    lines.clear();
    size_t begin = 0;
    auto widthTo = [&](size_t end) {
        return end > begin ? text[end - 1].x + text[end - 1].advance - text[begin].x : 0;
    };
    auto fits = [&](size_t end) { return width <= 0 || widthTo(end) <= width + 0.01f; };
    size_t chance = 0;  // where the line can be broken; its begin: nowhere yet
    for (size_t i = 0; i <= text.size() && !text.empty(); ++i) {
        if (i == text.size() || text[i].character == '\n') {
            size_t end = i;
            while (!fits(end) && isSpace(text[end - 1].character)) --end;
            lines.push_back({begin, end, widthTo(end)});
            begin = chance = i + 1;
            continue;
        }
        if (i > begin && mayBreakBetween(text[i - 1].character, text[i].character, at) &&
            (at != Breaks::Phrases || !leansOnNext(text.subspan(begin, i - begin))))
            chance = i;
        if (isSpace(text[i].character) || fits(i + 1)) continue;
        if (chance == begin && at == Breaks::Anywhere) chance = i;
        if (chance == begin) continue;
        size_t end = chance;
        while (end > begin && isSpace(text[end - 1].character)) --end;
        if (end > begin) lines.push_back({begin, end, widthTo(end)});
        begin = chance;
        i = chance - 1;
    }
}

void breakEvenly(std::span<const SetCharacter> text, float width, Breaks at, std::vector<TextLine>& lines) {
    constexpr float mostUneven = 1.3f;  // for the sake of whole phrases
    breakLines(text, width, at, lines);
    if (lines.size() < 2 || width <= 0) return;
    std::vector<TextLine> paragraph, phrases;
    lines.clear();
    for (size_t begin = 0; begin <= text.size();) {
        auto rest = text.subspan(begin);
        auto end = std::ranges::find(rest, U'\n', &SetCharacter::character);
        auto characters = rest.first(static_cast<size_t>(end - rest.begin()));
        breakLines(characters, width, at, paragraph);
        if (size_t count = paragraph.size(); count > 1) {
            float even = breakNarrowly(characters, width, Breaks::Words, count, paragraph);
            float whole = breakNarrowly(characters, width, Breaks::Phrases, count, phrases);
            if (whole > 0 && whole <= mostUneven * even) paragraph.swap(phrases);
        }
        if (paragraph.empty()) lines.push_back({begin, begin, 0});
        for (const TextLine& line : paragraph)
            lines.push_back({line.begin + begin, line.end + begin, line.width});
        begin += characters.size() + 1;
    }
}
