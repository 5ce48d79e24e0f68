#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// Packaged pictures are encrypted. Such a file is
//   8 bytes   "WYRMPIC1"
//   16 bytes  the first counter block
//   the rest  a PNG file, encrypted with AES-128 in counter mode
// The key has four parts, each taken with its highest byte first. Needs nothing of the engine, so that what
// makes the pictures uses the same code.
namespace encrypted {

using Key = std::array<uint32_t, 4>;
Key keyFromText(const char* text);  // "5ad1e9c3,0b7f4e26,c38d9a51,7e2466bf"

bool isEncrypted(std::string_view file);
std::string encrypt(std::string_view picture,
                    const Key& key);                         // the whole file; the same for the same picture
std::string decrypt(std::string_view file, const Key& key);  // the picture; empty when the file isn't one

}  // namespace encrypted
