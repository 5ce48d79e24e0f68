#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>

// The number with which a text begins after blanks ("-12.5e3"), moving the text on past it; none where there
// is none. Exact up to 15 digits.
std::optional<double> nextNumber(std::string_view& text);

// The first numbers of a list ("{{1,2},{3,4}}", "12, 34"); 0 for those that aren't there.
template<size_t Count> std::array<float, Count> numbersIn(std::string_view list) {
    std::array<float, Count> numbers{};
    for (float& number : numbers) {
        list.remove_prefix(std::min(list.find_first_not_of(" {,}"), list.size()));
        number = static_cast<float>(nextNumber(list).value_or(0));
    }
    return numbers;
}
