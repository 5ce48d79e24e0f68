#pragma once

#include "Classes/Model/Dragon/Dragon.h"

#include <optional>
#include <string>

// A dragon's twin goes to the maker's other game, for a ticket. The dragon itself stays.
namespace journey {

bool canGo(const Dragon& dragon);
// What the other game is told, which only it can read. Nothing when the device can't write so.
std::optional<std::string> letterFor(Dragon& dragon, int account);
std::string addressOf(int world);  // 1 or 2
[[nodiscard]] bool pay();          // the ticket
[[nodiscard]] bool refund();

}  // namespace journey
