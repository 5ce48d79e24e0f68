#pragma once

#include <array>

class Dragon;

// What new players get, each time all together or not at all. What the catalogue lacks is left out.
namespace gifts {

Dragon* drawFirstDragon();                         // one of four; null when the catalogue has none of them
[[nodiscard]] bool welcome(const Dragon& dragon);  // an egg of it, and what helps a beginner
void replaceLostEgg();

constexpr int stepDiamonds = 3, beginnersDiamonds = 10;
constexpr std::array beginnersThings{15, 16, 17, 18, 40, 189};
constexpr int ofEach = 10;
// For a step of the tutorial, which `finish` ends.
[[nodiscard]] bool
giveStones(bool (*finish)());  // which buy an egg, but for the one that a fight has brought
[[nodiscard]] bool rewardStep(bool (*finish)());
[[nodiscard]] bool rewardBeginner(bool (*finish)());

}  // namespace gifts
