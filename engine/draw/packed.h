#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// The pictures of sheets are packed, "worldmap.pvr.ccz": pixels as a graphics chip takes them, with the alpha
// multiplied in, in a PVR file that is compressed. Some are encrypted besides. Needs nothing of the engine,
// so that what makes the pictures uses the same code.
namespace packed {

std::string pack(int width, int height, std::string_view rgba);
bool isPacked(std::string_view file);
// False when it is damaged, or made for the chips of one maker.
bool readSize(std::string_view file, int& width, int& height);
bool readPixels(std::string_view file, uint8_t* rgba);  // what could be read is there

using Key = std::array<uint32_t, 4>;
Key keyFromText(const char* text);  // "5ad1e9c3,0b7f4e26,c38d9a51,7e2466bf"
void encrypt(std::string& file, const Key& key);
void decrypt(std::string& file, const Key& key);  // leaves alone what isn't encrypted

}  // namespace packed
