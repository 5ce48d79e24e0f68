#include "assets/painter/colours.h"

#include <cstdio>
#include <cstdlib>
#include <map>

std::optional<Tones> tonesOf(std::string_view name) {
    static const std::map<std::string_view, Tones> named{
        {"earth", {"#a9c25a", "#dbe8a0", "#6d8433"}},  {"water", {"#4fb0ea", "#b5e0fa", "#2a76b0"}},
        {"fire", {"#f2734f", "#ffc2a1", "#b8432a"}},   {"wind", {"#7ad3bd", "#cdf3e8", "#3d9583"}},
        {"light", {"#ffd558", "#fff1b8", "#cf9a22"}},  {"dark", {"#8463cf", "#cdbcf0", "#523893"}},
        {"amber", {"#e8a646", "#f8cb7c", "#b5742a"}},  {"leaf", {"#5fb760", "#a3dd9a", "#3a8446"}},
        {"berry", {"#e5625e", "#f9a49b", "#ad3b43"}},  {"sky", {"#4f9de0", "#9fcdf6", "#2c69a8"}},
        {"violet", {"#8463cf", "#b7a0ea", "#523893"}}, {"rose", {"#f08fb4", "#fcc9da", "#b9587f"}},
        {"night", {"#3a3766", "#6a67a3", "#2b2a4c"}},  {"slate", {"#9a98b8", "#c9c8dc", "#6d6b8e"}},
        {"wood", {"#b9804e", "#dcae7d", "#85552f"}},   {"paper", {"#fff4dc", "#fffdf6", "#e9d3a4"}},
        {"silver", {"#d5d9e8", "#ffffff", "#9599b5"}}, {"bronze", {"#cf8a5b", "#efb88f", "#8f5434"}},
        {"ink", {"#2b2a4c", "#4b4a78", "#1c1b36"}},    {"white", {"#ffffff", "#ffffff", "#c9c8dc"}},
    };
    auto found = named.find(name);
    if (found == named.end()) return std::nullopt;
    return found->second;
}

std::string colour(std::string_view text) {
    if (text.size() == 7 && text[0] == '#' &&
        text.find_first_not_of("0123456789abcdefABCDEF", 1) == std::string_view::npos)
        return std::string(text);
    std::optional<Tones> tones = tonesOf(text);
    return tones ? tones->main : "";
}

Rgb rgb(std::string_view hex) {
    auto part = [&](size_t at) {
        return static_cast<double>(std::strtol(std::string(hex.substr(at, 2)).c_str(), nullptr, 16)) / 255;
    };
    return {part(1), part(3), part(5)};
}
