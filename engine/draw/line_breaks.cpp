#include "engine/draw/line_breaks.h"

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

bool mayBreakBetween(char32_t before, char32_t after) {
    if (isSpace(after)) return false;
    if (isSpace(before)) return true;
    return (isUnspaced(before) || isUnspaced(after)) && mayBegin(after) && mayEnd(before);
}

}  // namespace

void breakLines(std::span<const SetCharacter> text, float width, bool withinWords,
                std::vector<TextLine>& lines) {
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
        if (i > begin && mayBreakBetween(text[i - 1].character, text[i].character)) chance = i;
        if (isSpace(text[i].character) || fits(i + 1)) continue;
        if (chance == begin && withinWords) chance = i;
        if (chance == begin) continue;
        size_t end = chance;
        while (end > begin && isSpace(text[end - 1].character)) --end;
        if (end > begin) lines.push_back({begin, end, widthTo(end)});
        begin = chance;
        i = chance - 1;
    }
}
