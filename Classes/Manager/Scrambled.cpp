#include "Classes/Manager/Scrambled.h"

#include "engine/base/text.h"

#include <cstdlib>

static std::string mix(std::string text, std::string_view key) {
    for (size_t i = 0; i < text.size(); ++i) text[i] = static_cast<char>(text[i] ^ key[i % key.size()]);
    return text;
}

std::string encodeXOR(int value, std::string_view key) { return mix(std::to_string(value), key); }
int decodeXOR(std::string_view scrambled, std::string_view key) {
    return std::atoi(mix(std::string(scrambled), key).c_str());
}
std::string encodeXORfloat(float value, std::string_view key) {
    return mix(format("%f", static_cast<double>(value)), key);
}
float decodeXORfloat(std::string_view scrambled, std::string_view key) {
    return static_cast<float>(std::strtod(mix(std::string(scrambled), key).c_str(), nullptr));
}
