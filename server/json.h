#pragma once

#include "server/server.h"

#include <cstdint>
#include <type_traits>
#include <variant>

namespace server {

// A JSON value: what the sample world's replies and stored documents are made of.
//     Json{{"result", 1}, {"item", Json{{"itemNo", 5}}}, {"friends", Json::list({3, 17})}}
// Reading never fails: what is missing or of another type gives the default.
class Json {
public:
    using Member = std::pair<std::string, Json>;

    Json() = default;  // null
    template<class Number, class = std::enable_if_t<std::is_arithmetic_v<Number>>> Json(Number number) {
        if constexpr (std::is_same_v<Number, bool>) value = number;
        else if constexpr (std::is_integral_v<Number>) value = static_cast<int64_t>(number);
        else value = static_cast<double>(number);
    }
    Json(const char* text) : value(std::string(text)) {}
    Json(std::string_view text) : value(std::string(text)) {}
    Json(std::string text) : value(std::move(text)) {}
    Json(std::initializer_list<Member> members) : value(std::vector<Member>(members)) {}
    static Json list(std::vector<Json> elements = {});

    static Json parse(std::string_view text);  // null for what isn't JSON
    std::string text() const;
    operator Reply() const { return {.body = text()}; }

    bool isNull() const { return std::holds_alternative<std::monostate>(value); }
    bool isObject() const { return std::holds_alternative<std::vector<Member>>(value); }
    int64_t integer(int64_t none = 0) const;
    double number(double none = 0) const;
    std::string string(std::string_view none = {}) const;

    // What a temporary value has in it is handed out as a value, so that a loop may run over it.
    const Json& operator[](std::string_view name) const&;  // null when there is no such member
    Json& operator[](std::string_view name) &;             // made when missing, in place of whatever was here
    Json operator[](std::string_view name) && { return std::move((*this)[name]); }
    void remove(std::string_view name);
    const std::vector<Member>& members() const&;  // none but for an object
    std::vector<Member> members() && { return members(); }
    const std::vector<Json>& elements() const&;  // none but for a list
    std::vector<Json>& elements() &;             // made a list, in place of whatever was here
    std::vector<Json> elements() && { return std::move(elements()); }

    // Hands the value to the function for its type.
    template<class F> void visit(F&& function) const { std::visit(function, value); }

private:
    std::variant<std::monostate, bool, int64_t, double, std::string, std::vector<Json>, std::vector<Member>>
        value;
};

// The whole number with which a request's field or a table's cell begins, else 0.
int number(const std::string& text);
inline int number(const Json& cell) { return number(cell.string()); }

}  // namespace server
