#include "engine/base/text.h"

#include <cstdarg>
#include <cstdio>

#ifdef __ANDROID__
#include <android/log.h>
#endif

std::string format(const char* literal, ...) {
    va_list args, again;
    va_start(args, literal);
    va_copy(again, args);
    std::string text(static_cast<size_t>(std::vsnprintf(nullptr, 0, literal, args)), '\0');
    std::vsnprintf(text.data(), text.size() + 1, literal, again);
    va_end(again);
    va_end(args);
    return text;
}

char32_t nextCharacter(std::string_view& text) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned char first = byte(0);
    size_t length = first < 0x80                  ? 1
                  : first >= 0xF0 && first < 0xF5 ? 4
                  : first >= 0xE0                 ? 3
                  : first >= 0xC2                 ? 2
                                                  : 0;
    if (first >= 0xF5) length = 0;
    char32_t character = length == 1 ? first : length ? first & (0x7Fu >> length) : 0xFFFD;
    for (size_t i = 1; i < length; ++i) {
        if (i >= text.size() || (byte(i) & 0xC0) != 0x80) {
            length = 0;
            break;
        }
        character = character << 6 | (byte(i) & 0x3Fu);
    }
    bool broken = length == 0 ||
                  (length == 3 && (character < 0x800 || (character >= 0xD800 && character < 0xE000))) ||
                  (length == 4 && (character < 0x10000 || character > 0x10FFFF));
    text.remove_prefix(broken ? 1 : length);
    return broken ? 0xFFFD : character;
}

void appendCharacter(std::string& text, char32_t character) {
    int shift = character < 0x80 ? 0 : character < 0x800 ? 6 : character < 0x10000 ? 12 : 18;
    char32_t lead = shift == 0 ? 0 : shift == 6 ? 0xC0 : shift == 12 ? 0xE0 : 0xF0;
    text += static_cast<char>(lead | character >> shift);
    while ((shift -= 6) >= 0) text += static_cast<char>(0x80 | (character >> shift & 0x3F));
}

void logLine(std::string_view line) {
#ifdef __ANDROID__
    __android_log_print(ANDROID_LOG_INFO, "wyrmhollow", "%.*s", static_cast<int>(line.size()), line.data());
#else
    std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
#endif
}
