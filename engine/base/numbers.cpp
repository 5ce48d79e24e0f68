/*
 * Reads decimal numbers by hand: digits gather in one whole value, and a power of ten then puts
 * the point in place.
 */
#include "engine/base/numbers.h"

#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstdlib>

std::optional<double> nextNumber(std::string_view& text) {
    const char* at = text.data() + std::min(text.find_first_not_of(" \t\r\n"), text.size());
    const char* end = text.data() + text.size();
    bool isNegative = at != end && *at == '-';
    if (isNegative) ++at;
    double value = 0;
    int64_t exponent = 0;  // of ten
    bool isNumber = false, isFraction = false;
    for (; at != end; ++at) {
        if (*at >= '0' && *at <= '9') {
            value = value * 10 + (*at - '0');
            // "12.5" becomes 125 with exponent -1, then 125 / 10.
            exponent -= isFraction;
            isNumber = true;
        } else if (*at == '.' && !isFraction) {
            isFraction = true;
        } else {
            break;
        }
    }
    if (!isNumber) return {};
    if (at != end && (*at == 'e' || *at == 'E')) {
        int more = 0;
        // from_chars accepts no plus sign, so it is stepped over here.
        const char* digits = at + 1 != end && at[1] == '+' ? at + 2 : at + 1;
        // Without digits after the "e" it isn't an exponent: "3em" gives 3 and leaves "em".
        if (auto [after, problem] = std::from_chars(digits, end, more); problem == std::errc())
            at = after, exponent += more;
    }
    double power = 1;  // exact up to 10^22
    // 400 is beyond the range of double, so the cap changes no result but keeps the loop short.
    for (auto left = std::min<int64_t>(std::abs(exponent), 400); left > 0; --left) power *= 10;
    value = exponent < 0 ? value / power : value * power;
    if (!std::isfinite(value)) return {};
    text.remove_prefix(static_cast<size_t>(at - text.data()));
    return isNegative ? -value : value;
}
