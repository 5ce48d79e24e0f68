#pragma once

#include <string_view>

// Makes the player what a test or a script needs, at once and without a screen. The sample world must be
// known (Driver::giveDragon, SampleWorld). False: there is no such thing, or it wasn't stored.
namespace player {

// One more dragon. The first is the main one; a level above 1 has brought all that levels can bring, and from
// level 30 on the bosses of the fields are beaten.
[[nodiscard]] bool own(int species, int level = 1, int capsule = 0);

[[nodiscard]] bool have(int item, int count = 1);  // so many more; 0 or less takes some
[[nodiscard]] bool setGold(int amount);
[[nodiscard]] bool setDiamonds(int amount);

// How many chapters are told: of "zureziz", "zezad", "sky" or the "tutorial".
[[nodiscard]] bool tell(std::string_view story, int chapter);

// Has played for a year: a main dragon of level 40 and twelve others from level 30, all with gems; things for
// every place, and all stories told.
[[nodiscard]] bool becomeExperienced();

}  // namespace player
