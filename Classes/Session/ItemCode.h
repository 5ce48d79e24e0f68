#pragma once

#include <functional>
#include <string>

// Codes for friends. For some diamonds an egg becomes a code that another player can enter, and the player is
// told how it went; `then` runs when there is one.
inline constexpr int codePrice = 10;  // diamonds
void requestItemToCode(const std::string& scrambledItemNo, std::function<void()> then = {});
