#pragma once

#include "Classes/Manager/Reply.h"

#include <functional>
#include <string>
#include <vector>

// What comes unasked (a purchase, a gift of the server, a prize) leaves a receipt in the step that gives it.
// Receipts are a part of the player's state: so each copy of it, the device's and the server's, says itself
// whether the gain is in it, and nothing is given twice or never.
namespace receipts {

bool has(const std::string& key);
std::string find(const std::string& beginning);  // the whole key, or an empty one
[[nodiscard]] bool write(const std::string& key);
[[nodiscard]] bool tearUp(const std::string& key);
// Gives it, with a receipt, unless the state has it already: both, or neither.
[[nodiscard]] bool giveOnce(const std::string& key, const std::function<bool()>& give);

// "tournament-17".
inline std::string keyOf(const char* list, int no) { return list + ("-" + std::to_string(no)); }
// Of the gifts in one of the server's lists, whose rows have no numbers. Equal ones have one each.
std::vector<std::string> keysOf(const char* list, const Reply& rows);

// The server offers only these of a list now: receipts for all others of it go.
void keepOnly(const std::string& list, const std::vector<std::string>& offered);

}  // namespace receipts
