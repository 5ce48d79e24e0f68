/*
 * Formats strings, converts between UTF-8, UTF-16 and single characters, and writes log lines.
 * Both conversions go character by character, through nextCharacter() one way and
 * appendCharacter() the other, and put U+FFFD in place of what is malformed, so they don't fail on
 * bad input.
 */
#include "engine/base/text.h"

#include <cstdarg>
#include <cstdio>

#ifdef __ANDROID__
#include <android/log.h>
#endif

std::string format(const char* literal, ...) {
    va_list args, again;
    va_start(args, literal);
    // The measuring call uses up args, so the writing call needs its own copy.
    va_copy(again, args);
    std::string text(static_cast<size_t>(std::vsnprintf(nullptr, 0, literal, args)), '\0');
    std::vsnprintf(text.data(), text.size() + 1, literal, again);
    va_end(again);
    va_end(args);
    return text;
}

// The text must not be empty, as its first byte is read unchecked. At least one byte is taken each
// time, so loops over a text come to an end.
char32_t nextCharacter(std::string_view& text) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned char first = byte(0);
    size_t length = first < 0x80                  ? 1
                  : first >= 0xF0 && first < 0xF5 ? 4
                  : first >= 0xE0                 ? 3
                  : first >= 0xC2                 ? 2
                                                  : 0;
    if (first >= 0xF5) length = 0;
    // The mask drops the length bits of the first byte: it keeps 0x1F of two bytes, 0x0F of three,
    // 0x07 of four.
    char32_t character = length == 1 ? first : length ? first & (0x7Fu >> length) : 0xFFFD;
    for (size_t i = 1; i < length; ++i) {
        if (i >= text.size() || (byte(i) & 0xC0) != 0x80) {
            length = 0;
            break;
        }
        character = character << 6 | (byte(i) & 0x3Fu);
    }
    // Also broken are characters written longer than needed, halves of UTF-16 pairs, and values
    // above U+10FFFF.
    bool broken = length == 0 ||
                  (length == 3 && (character < 0x800 || (character >= 0xD800 && character < 0xE000))) ||
                  (length == 4 && (character < 0x10000 || character > 0x10FFFF));
    text.remove_prefix(broken ? 1 : length);
    return broken ? 0xFFFD : character;
}

void appendCharacter(std::string& text, char32_t character) {
    int shift = character < 0x80 ? 0 : character < 0x800 ? 6 : character < 0x10000 ? 12 : 18;
    char32_t lead = shift == 0 ? 0 : shift == 6 ? 0xC0 : shift == 12 ? 0xE0 : 0xF0;
    // U+20AC has shift 12: 0xE0 | 2 gives E2, then the loop adds 82 and AC.
    text += static_cast<char>(lead | character >> shift);
    while ((shift -= 6) >= 0) text += static_cast<char>(0x80 | (character >> shift & 0x3F));
}

std::u16string toUtf16(std::string_view text) {
    std::u16string units;
    while (!text.empty()) {
        char32_t character = nextCharacter(text);
        if (character >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, which takes off the offset in one step: U+1F600
            // becomes D83D DE00.
            units += static_cast<char16_t>(0xD7C0 + (character >> 10));
            character = 0xDC00 + (character & 0x3FF);
        }
        units += static_cast<char16_t>(character);
    }
    return units;
}

std::string fromUtf16(std::u16string_view units) {
    auto isHalf = [](char32_t unit, char32_t first) { return unit >= first && unit < first + 0x400; };
    std::string text;
    for (size_t i = 0; i < units.size(); ++i) {
        // After the last unit next is 0, which is no second half, so a lone first half at the end
        // becomes U+FFFD.
        char32_t unit = units[i], next = i + 1 < units.size() ? units[i + 1] : 0;
        bool isPair = isHalf(unit, 0xD800) && isHalf(next, 0xDC00);
        if (isPair) unit = 0x10000 + ((unit - 0xD800) << 10) + (next - 0xDC00), ++i;
        else if (isHalf(unit, 0xD800) || isHalf(unit, 0xDC00)) unit = 0xFFFD;
        appendCharacter(text, unit);
    }
    return text;
}

void logLine(std::string_view line) {
#ifdef __ANDROID__
    // The length is passed along because a string_view need not end in a null.
    __android_log_print(ANDROID_LOG_INFO, "wyrmhollow", "%.*s", static_cast<int>(line.size()), line.data());
#else
    std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
#endif
}
