#pragma once

// From where the player looks after a dragon, changes the settings or shops: these lead back there.
enum class PlaceAtSeeStatus {
    Worldmap = 1,
    Dungeonmap,
    UnderCastle,
    Sea,
    SkyCastle,
    Cave,
    Tower,
    Mine,
    Warmap
};
