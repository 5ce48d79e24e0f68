#pragma once

#include "Classes/Manager/GameManager.h"

// A number that isn't found by searching the memory or a file for it. Reads and writes like a plain one.
inline constexpr std::string_view scrambleKey = SCRAMBLE_KEY;

class Scrambled {
public:
    Scrambled(int value = 0) : text(GameManager::encodeXOR(value, scrambleKey)) {}
    operator int() const { return GameManager::decodeXOR(text, scrambleKey); }
    Scrambled& operator+=(int by) { return *this = *this + by; }
    const std::string& stored() const { return text; }

private:
    std::string text;
};

class ScrambledFloat {
public:
    ScrambledFloat(float value = 0) : text(GameManager::encodeXORfloat(value, scrambleKey)) {}
    operator float() const { return GameManager::decodeXORfloat(text, scrambleKey); }

private:
    std::string text;
};
