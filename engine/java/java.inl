#pragma once

#include <array>
#include <initializer_list>
#include <string_view>
#include <variant>

namespace java::inner {

// What goes over to Java and comes back; void and Java's null are the first.
using Value = std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string>;

// Every kind of text goes as a string.
template<class T>
using Sent = std::conditional_t<std::is_convertible_v<const T&, std::string_view>, std::string, T>;

template<class T> constexpr std::string_view code() {
    if constexpr (std::is_void_v<T>) return "V";
    else if constexpr (std::is_same_v<T, bool>) return "Z";
    else if constexpr (std::is_same_v<T, int32_t>) return "I";
    else if constexpr (std::is_same_v<T, int64_t>) return "J";
    else if constexpr (std::is_same_v<T, float>) return "F";
    else if constexpr (std::is_same_v<T, double>) return "D";
    else {
        static_assert(std::is_same_v<T, std::string>, "Java has no such type");
        return "Ljava/lang/String;";
    }
}

// "(Ljava/lang/String;)I", made by the compiler.
template<class R, class... A> constexpr auto makeSignature() {
    std::array<char, (code<A>().size() + ... + code<R>().size()) + 3> text{};
    size_t end = 0;
    for (std::string_view part : {std::string_view("("), code<A>()..., std::string_view(")"), code<R>()})
        for (char letter : part) text[end++] = letter;
    return text;
}
template<class R, class... A> inline constexpr auto signature = makeSignature<R, A...>();

std::optional<Value> call(const char* type, const char* method, const char* signature,
                          std::initializer_list<Value> args);

}  // namespace java::inner

template<class R, class... A>
java::Result<R> java::call(const char* type, const char* method, const A&... args) {
    using namespace inner;
    auto value = inner::call(type, method, signature<R, Sent<A>...>.data(), {Value(Sent<A>(args))...});
    if constexpr (std::is_void_v<R>) return value.has_value();
    else {
        R* result = value ? std::get_if<R>(&*value) : nullptr;
        return result ? Result<R>(std::move(*result)) : std::nullopt;
    }
}
