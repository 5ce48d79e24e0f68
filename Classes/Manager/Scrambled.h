#pragma once

#include <string>
#include <string_view>

// Numbers that a player could be tempted to edit are kept as their decimal text, mixed with a key.
std::string encodeXOR(int value, std::string_view key = SCRAMBLE_KEY);
int decodeXOR(std::string_view scrambled, std::string_view key = SCRAMBLE_KEY);
std::string encodeXORfloat(float value, std::string_view key = SCRAMBLE_KEY);
float decodeXORfloat(std::string_view scrambled, std::string_view key = SCRAMBLE_KEY);

// A number that isn't found by searching the memory or a file for it. Reads and writes like a plain one.
class Scrambled {
public:
    Scrambled(int value = 0) : text(encodeXOR(value)) {}
    operator int() const { return decodeXOR(text); }
    Scrambled& operator+=(int by) { return *this = *this + by; }
    const std::string& stored() const { return text; }

private:
    std::string text;
};

class ScrambledFloat {
public:
    ScrambledFloat(float value = 0) : text(encodeXORfloat(value)) {}
    operator float() const { return decodeXORfloat(text); }

private:
    std::string text;
};
