#pragma once

#include <string>

// The sample world's dice. After server::seed() they fall the same way each time.
namespace server {

int roll(int sides);  // 0 to sides - 1

std::string newCode();  // 16 letters that nobody guesses

}  // namespace server
