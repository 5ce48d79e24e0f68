#pragma once

#include <string>
#include <string_view>

// The player's settings: small values under a key, kept in a file that the app's Java side shares.
// Which type a key has is the caller's knowledge; a value that can't be read as asked gives the default.
namespace settings {

bool get(std::string_view key, bool none);
int get(std::string_view key, int none);
double get(std::string_view key, double none);
std::string get(std::string_view key, std::string_view none);
inline std::string get(std::string_view key, const char* none) { return get(key, std::string_view(none)); }

void set(std::string_view key, bool value);
void set(std::string_view key, int value);
void set(std::string_view key, double value);
void set(std::string_view key, std::string_view value);
inline void set(std::string_view key, const char* value) { set(key, std::string_view(value)); }

bool has(std::string_view key);
void remove(std::string_view key);
void removeAll();
bool flush();  // to the disk: true once it is there. The engine also does it when the app leaves the screen

}  // namespace settings
