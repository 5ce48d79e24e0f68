#include "server/garble.h"

#include <iterator>
#include <string_view>

namespace server {

static constexpr std::string_view oddValues[] = {"-1",        "0",     "2147483648", "-99999999999999999999",
                                                 "1e999",     "0.5",   "null",       "true",
                                                 "\"\"",      "\"x\"", "[]",         "{}",
                                                 "\"%s%n'\"", "[[]]",  "99999999"};

std::string garble(std::string text, Dice& dice) {
    auto below = [&](size_t limit) { return limit ? dice() % limit : 0; };
    size_t at = below(text.size() + 1), length = std::min(text.size() - at, 1 + below(30));
    switch (below(8)) {
    case 0: return {};
    case 1: return text.substr(0, at);
    case 2: return text.erase(at, length);
    case 3: return text.insert(at, text.substr(at, length));
    case 4:
        for (size_t i = 0; i < length; ++i) text[below(text.size())] = static_cast<char>(below(256));
        return text;
    default: break;
    }
    constexpr std::string_view digits = "0123456789";
    if (at = text.find_first_of(digits, at); at == text.npos) at = text.find_first_of(digits);
    if (at == text.npos) return text.substr(0, text.size() / 2);
    length = std::min(text.find_first_not_of(digits, at), text.size()) - at;
    return text.replace(at, length, oddValues[below(std::size(oddValues))]);
}

}  // namespace server
