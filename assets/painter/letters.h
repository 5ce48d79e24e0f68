#pragma once

#include <cairo.h>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// The lettering of the look as outlines: URW Gothic, and for the signs it lacks a font that has nearly all.
namespace letters {

enum Weight { Regular, Bold };

// The fonts by the names under which the game has them ("fonts/bold.otf"). Those that aren't installed are
// missing, with a complaint.
const std::map<std::string, std::string>& files();

double width(std::string_view text, double size, Weight weight);

// The text in lines of that width; what has no spaces is broken anywhere.
std::vector<std::string> broken(std::string_view text, double width, Weight weight);

// Adds one line of text to the path, from x to the right, standing on `base`.
void path(cairo_t* to, std::string_view text, double x, double base, double size, Weight weight);

constexpr double capitalHeight = 0.74;  // of the size

char32_t next(std::string_view& text);  // the next character of a UTF-8 text, which moves on

}  // namespace letters
