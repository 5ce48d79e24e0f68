#pragma once

#include <string>
#include <string_view>

// printf into a string, checked by the compiler: for names of pictures and files. Only literals are
// formats; text from a table or a server never is one.
std::string format(const char* literal, ...) __attribute__((format(printf, 1, 2)));

// The next character of a UTF-8 text, moving the text on. Broken bytes come out as U+FFFD, one each.
char32_t nextCharacter(std::string_view& text);

// Adds a character to a UTF-8 text.
void appendCharacter(std::string& text, char32_t character);

// UTF-8 as Java's UTF-16, and back.
std::u16string toUtf16(std::string_view text);
std::string fromUtf16(std::u16string_view units);

// Writes a line to the platform's log.
void logLine(std::string_view line);
