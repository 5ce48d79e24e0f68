#include "server/form.h"

#include <algorithm>
#include <charconv>

namespace server {

std::string decode(std::string_view text) {
    std::string plain;
    plain.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char code = 0;
        const char* digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
            plain += static_cast<char>(code);
            i += 2;
        } else {
            plain += text[i] == '+' ? ' ' : text[i];
        }
    }
    return plain;
}

void readForm(std::string_view form, Request::Pairs& fields) {
    while (!form.empty()) {
        std::string_view pair = form.substr(0, form.find('&'));
        form.remove_prefix(std::min(form.size(), pair.size() + 1));
        if (pair.empty()) continue;
        std::string_view name = pair.substr(0, pair.find('='));
        std::string_view value = pair.substr(std::min(pair.size(), name.size() + 1));
        fields.emplace_back(decode(name), decode(value));
    }
}

bool Request::has(std::string_view field) const {
    return std::any_of(fields.begin(), fields.end(), [&](auto& pair) { return pair.first == field; });
}

const std::string& Request::operator[](std::string_view field) const {
    static const std::string none;
    auto found =
        std::find_if(fields.rbegin(), fields.rend(), [&](auto& pair) { return pair.first == field; });
    return found == fields.rend() ? none : found->second;
}

}  // namespace server
