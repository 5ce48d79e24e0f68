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

// Where a line may end. Words end at spaces or, in scripts that have none, at nearly every character; phrases
// of such scripts where their readers take a breath, and of others not behind "a" or "5".
enum class Breaks { Phrases, Words, Anywhere };

// Breaks a text at each '\n' and into lines no wider than `width` (0: any width). Spaces at which a line is
// broken belong to no line; only `Anywhere` tears a word that is too long for a line.
void breakLines(std::span<const SetCharacter> text, float width, Breaks at, std::vector<TextLine>& lines);

// The same with lines of like length: each paragraph takes as many as it must, and no word or letter stands
// alone on its last one.
void breakEvenly(std::span<const SetCharacter> text, float width, Breaks at, std::vector<TextLine>& lines);
