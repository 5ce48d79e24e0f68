#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

// The player's settings: small values under a key, kept in a file that the app's Java side shares.
// Which type a key has is the caller's knowledge; a value that can't be read as asked gives the default.
//
// The file is "settings.properties" in the writable folder, as java.util.Properties loads and stores it;
// switches are "true" and "false". Who writes it holds a FileChannel.lock() on "settings.lock" beside it,
// loads it afresh, changes only keys of its own and renames the new file over the old one. What the other
// side wrote is seen at the next frame. All calls are the engine thread's.
namespace settings {

bool get(std::string_view key, bool none);
int get(std::string_view key, int none);
int64_t get(std::string_view key, int64_t none);  // times: they outgrow an int in 2038
double get(std::string_view key, double none);
std::string get(std::string_view key, std::string_view none);
inline std::string get(std::string_view key, const char* none) { return get(key, std::string_view(none)); }

void set(std::string_view key, bool value);
void set(std::string_view key, int value);
void set(std::string_view key, int64_t value);
void set(std::string_view key, double value);
void set(std::string_view key, std::string_view value);
inline void set(std::string_view key, const char* value) { set(key, std::string_view(value)); }

bool has(std::string_view key);
void remove(std::string_view key);
void removeAll(std::initializer_list<std::string_view> but = {});
bool flush();  // to the disk: true once it is there. The next frame does it too

}  // namespace settings
