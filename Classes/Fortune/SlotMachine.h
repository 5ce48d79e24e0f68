#pragma once

#include <array>
#include <optional>
#include <span>

// The rules of the machine with three reels. Three times the same item wins as many of it as the bet.
namespace slots {

constexpr int highestBet = 5, pricePerBet = 2000;  // gold

std::span<const int> strip(int reel);  // the items on it

using Result = std::array<int, 3>;  // where the reels rest
bool isWon(const Result& result);

// Takes the bet, draws, and gives what is won, all in one step; the reels only show it. Nothing when that
// fails.
[[nodiscard]] std::optional<Result> play(int bet);

}  // namespace slots
