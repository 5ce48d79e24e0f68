#pragma once

#include <cstddef>
#include <span>
#include <vector>

// A character where it would stand if the text were one long line.
struct SetCharacter {
    char32_t character;
    float x;
    float advance;
};

struct TextLine {
    size_t begin, end;  // of its characters
    float width;
};

// Breaks a text at each '\n' and into lines no wider than `width` (0: any width): after spaces, between
// characters of scripts that have none, and, where asked for, within a word that is too long for a line.
// Spaces at which a line is broken belong to no line.
void breakLines(std::span<const SetCharacter> text, float width, bool withinWords,
                std::vector<TextLine>& lines);
