#pragma once

#include <ctime>
#include <string>
#include <string_view>
#include <vector>

// Small functions on texts and numbers that screens share.
namespace Util {

std::string util_add_comma_to_num(std::string_view digits);  // "1234567" as "1,234,567"
inline std::string withCommas(int64_t number) { return util_add_comma_to_num(std::to_string(number)); }

std::string base64_encode(std::string_view bytes);
std::string base64_decode(std::string_view text);  // characters that don't belong there are passed over

// Where the text has any of the characters next. For a single one it is much quicker than find_first_of.
size_t findAny(std::string_view text, std::string_view characters, size_t from = 0);
// The pieces between any of the separators. An end that is a separator adds no empty piece.
std::vector<std::string> StringSplit(std::string_view text, std::string_view separators);
std::vector<std::string> strSplit(std::string_view text, std::string_view separators);  // without empty ones
inline std::vector<std::string> split(std::string_view text, char separator) {
    return StringSplit(text, {&separator, 1});
}

int getStringUTF8Len(std::string_view text);  // its width: 2 for each character beyond ASCII

std::tm calendar(int64_t seconds);  // the device's date and time then
int today();                        // the device's date as a number, above those of all days before
int day(int64_t seconds);           // the same of another time
std::string localTime();            // now, as the logs have it: "2015-03-05-17:04:09"
// How much time is left.
std::string minutesLeft(int64_t seconds);  // "59'59''"
std::string hoursLeft(int64_t seconds);    // "25'01'09''": the hours go on beyond 24
std::string clockLeft(int64_t seconds);    // "25:01:09"
std::string md5(std::string_view bytes);   // 32 small hexadecimal digits
std::string sha1(std::string_view bytes);  // 40

// Tells the web pages of notices and terms who asks, signed. Empty for nobody.
std::string getUserNoMD5();

}  // namespace Util
