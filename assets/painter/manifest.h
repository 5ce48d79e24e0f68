#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

// One line of a manifest, ready to use:
//   - "#" at a word's start begins a comment; an indented line continues the one above;
//   - a word in double quotes may hold spaces, "\n" in it is a new line;
//   - braces in the first word make a family: "elemen_{1..6}" or "icon_{atk,def}" is one line for each
//     value. A list in a later word runs along with it and begins again when it is shorter; "{}" is the
//     value itself. When the first word has two families, "{2:a,b}" runs along with the second.
struct Line {
    std::string where;  // "assets/sheets/cave.txt:12"
    std::vector<std::string> words;
    std::string text;  // the words again, to tell whether anything changed
};

std::vector<Line> readManifest(const std::filesystem::path& file, const std::string& shownAs);

std::vector<std::string> split(std::string_view text, char at);

// "amount=12": the value, when the word begins with the name.
bool option(std::string_view word, std::string_view name, std::string_view& value);

// "12" or "1.5", or with a cross "64x32"; false when it isn't one.
bool number(std::string_view text, double& value);
bool pair(std::string_view text, char between, double& first, double& second);
