#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>

// Three eggs that always make the same other one, in whichever order they lie.
struct EggRecipe {
    std::array<int, 3> eggs;
    int result;
};

namespace eggs {

// The crystal ball tells of the first ones, and what it has told is stored by its place in the list: new
// recipes come at the end.
std::span<const EggRecipe> recipes();
std::span<const EggRecipe> hints();
const EggRecipe* recipeFor(std::array<int, 3> eggs);  // null when they are none
int mostNeeded(int egg);                              // of it in one recipe

std::string nameOf(int egg);  // 0 is the egg that could be anybody's

struct Outcome {
    const EggRecipe* recipe = nullptr;  // that the player has found
    int egg = 0;                        // 0: only shells
};
// Uses up the eggs. Nothing when that fails, and they are still there.
[[nodiscard]] std::optional<Outcome> combine(std::array<int, 3> eggs);

}  // namespace eggs
