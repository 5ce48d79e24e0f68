#pragma once

#include <array>

class Dragon;

// What new players get, each time all together or not at all. What the catalogue lacks is left out.
namespace gifts {

constexpr std::array firstDragons{3, 5, 11, 15};
[[nodiscard]] bool welcome(const Dragon& dragon);  // an egg of it, and what helps a beginner
void replaceLostEgg();

constexpr int stepDiamonds = 3, beginnersDiamonds = 10;
constexpr std::array beginnersThings{15, 16, 17, 18, 40, 189};  // ten of each
// For a step of the tutorial, which `finish` ends.
[[nodiscard]] bool rewardStep(bool (*finish)());
[[nodiscard]] bool rewardBeginner(bool (*finish)());

}  // namespace gifts
