#pragma once

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Session/Exchange.h"

#include <optional>
#include <string>

// A dragon's twin goes to the maker's other game, for a ticket. The dragon itself stays.
namespace journey {

bool canGo(const Dragon& dragon);
// What the other game is told, which only it can read. Nothing when the device can't write so.
std::optional<std::string> letterFor(Dragon& dragon, int account);

constexpr int ticket = 361;
// For a ticket. It is never repeated by itself: the player chooses between that and the ticket.
extern const Exchange going;

}  // namespace journey
