#pragma once

#include <string>

// The sample world's dice. After server::seed() they fall the same way each time.
namespace server {

int roll(int sides);  // 0 to sides - 1

template<class List> auto& anyOf(const List& list) {  // which has some
    return list[static_cast<size_t>(roll(static_cast<int>(list.size())))];
}

std::string newCode();  // 16 letters that nobody guesses

}  // namespace server
