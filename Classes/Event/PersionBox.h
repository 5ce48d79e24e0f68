#pragma once

#include "Classes/Model/Item/Reward.h"

#include <optional>

// A box for a diamond: mostly gold, and now and then something rarer.
namespace persionBox {

constexpr int price = 1;
// What was in it, which the player has. Nothing when there is no diamond for it.
[[nodiscard]] std::optional<Reward> open();

}  // namespace persionBox
