#pragma once

#include <functional>
#include <string>

// Codes for friends. An egg becomes a code that another player can enter, and the player is told how it went;
// `then` runs when there is one. The state goes along, so it is an upload like any other (see
// LoginManager::save).
inline constexpr int codePrice = 10;  // diamonds
void requestItemToCode(const std::string& scrambledItemNo, std::function<void()> then = {});
// When no answer came to that, the server is asked before the next state goes up.
void settleItemCode();
