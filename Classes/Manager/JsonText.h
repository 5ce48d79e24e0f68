#pragma once

#include "engine/base/text.h"

#include <charconv>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

// Writes JSON without blanks, value after value; the commas come by themselves. Much faster than building a
// document first, which counts for the player's whole state.
class JsonText {
public:
    explicit JsonText(size_t expected = 0) { text.reserve(expected); }

    JsonText& open(char bracket) { return before(), text += bracket, *this; }  // '[' or '{'
    JsonText& close(char bracket) { return text += bracket, *this; }
    JsonText& key(std::string_view name) { return string(name), text += ':', *this; }

    JsonText& integer(int64_t value) {
        before();
        char digits[24];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
        return *this;
    }
    JsonText& raw(std::string_view value) { return before(), text += value, *this; }

    // Quotation marks, backslashes and control characters are escaped. Letters that are broken come out as
    // U+FFFD, or the whole text couldn't be read.
    JsonText& string(std::string_view value) {
        before();
        text += '"';
        for (;;) {
            size_t plain = plainLength(value);
            text.append(value, 0, plain);
            value.remove_prefix(plain);
            if (value.empty()) break;
            if (auto first = static_cast<unsigned char>(value.front()); first < 0x80) {
                escape(first);
                value.remove_prefix(1);
            } else appendCharacter(text, nextCharacter(value));
        }
        text += '"';
        return *this;
    }

    std::string take() { return std::move(text); }

private:
    void before() {
        if (!text.empty() && text.back() != '[' && text.back() != '{' && text.back() != ':') text += ',';
    }
    // How far the text is ASCII without escapes. Looks at eight bytes at a time: nearly all texts are plain.
    static size_t plainLength(std::string_view value) {
        constexpr uint64_t ones = 0x0101010101010101, highs = ones * 0x80;
        size_t at = 0;
        for (uint64_t eight; at + 8 <= value.size(); at += 8) {
            std::memcpy(&eight, value.data() + at, 8);
            uint64_t quote = eight ^ ones * '"', backslash = eight ^ ones * '\\';
            if (((eight - ones * 0x20) | (quote - ones) | (backslash - ones) | eight) & highs) break;
        }
        for (; at < value.size(); ++at) {
            auto c = static_cast<unsigned char>(value[at]);
            if (c < 0x20 || c > 0x7F || c == '"' || c == '\\') break;
        }
        return at;
    }
    void escape(unsigned char c) {
        constexpr std::string_view controls = "\b\t\n\f\r", letters = "btnfr", digits = "0123456789ABCDEF";
        text += '\\';
        if (c >= 0x20) text += static_cast<char>(c);
        else if (size_t at = controls.find(static_cast<char>(c)); at != std::string_view::npos)
            text += letters[at];
        else (text += "u00") += {digits[c >> 4], digits[c & 15]};
    }

    std::string text;
};
