#pragma once

#include <array>
#include <optional>
#include <span>

// The rules of the machine with three reels. Who stops them on the same item wins as many as the bet.
namespace slots {

constexpr int highestBet = 5, pricePerBet = 2000;  // gold

std::span<const int> strip(int reel);  // the items on it
[[nodiscard]] bool pay(int bet);
// The item that is won, if any.
std::optional<int> prizeOf(const std::array<int, 3>& items);
[[nodiscard]] bool win(int item, int bet);

}  // namespace slots
