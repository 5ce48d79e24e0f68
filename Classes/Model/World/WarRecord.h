#pragma once

#include "Classes/Manager/Reply.h"

#include <string>

// What a player has at a moment of the war, as JSON: its server keeps the last one that it was sent.
namespace WarRecord {

std::string write();  // empty when it can't be read
// Only what the player's state lacks: war money and points, war goods, missions, and hurt dragons.
[[nodiscard]] bool restore(const Reply& record);

}  // namespace WarRecord
