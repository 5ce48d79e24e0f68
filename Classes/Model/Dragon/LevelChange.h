#pragma once

#include "Classes/Model/Dragon/Dragon.h"

#include <optional>

// Why the main dragon reaches another level. After a fight it may be several at once.
enum class LevelType { SureGrowth, Fight, Down, MixedGrowth };

// Another level for the main dragon, with all that belongs to it: its new values, what the player gets for
// it, and the item that it costs.
struct LevelChange {
    int from = 0, to = 0;  // levels
    Dragon::Stats before, after;
    Dragon::Stats best;  // what these levels could have added

    // Stores it. Without levels it is the next one, or the one before. `exp` is what the dragon has gathered
    // in the new level of a fight; one that brought no level gives the last one, as it was. Nothing, and
    // nothing has changed, when there is no such level or no dragon.
    static std::optional<LevelChange> apply(LevelType type, int from = 0, int to = 0, int exp = 0);
};
