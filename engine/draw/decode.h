#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// Reads PNG, JPEG and packed files, told apart by their content.
namespace pictures {

// From the head of the file. False when it isn't a picture.
bool readSize(std::string_view file, int& width, int& height);

// RGBA with the alpha multiplied in, from the upper left corner. False when it is damaged: what could be read
// is there.
bool decode(std::string_view file, std::vector<uint8_t>& pixels);

void multiplyAlpha(uint8_t* rgba, size_t count);

}  // namespace pictures
