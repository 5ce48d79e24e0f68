#pragma once

// The places where dragons fight, by the numbers that the master data and the servers have for them.
enum class FieldType {
    // The six fields of the world map; once more for their raids, and for the war of the realms.
    Forest = 11,
    Beach,
    FireMountain,
    SnowMountain,
    CloudCastle,
    Rainbow,
    RaidForest,
    RaidBeach,
    RaidFireMountain,
    RaidSnowMountain,
    RaidCloudCastle,
    RaidRainbow,
    WarForest,
    WarBeach,
    WarFireMountain,
    WarSnowMountain,
    WarCloudCastle,
    WarRainbow,

    // The dungeons, and what stories make of them.
    Altar,
    Tomb,
    Tree,
    UnderCastle,
    StoryAltar,
    StoryUnderDungeon,
    UnderDungeon,

    // Below the sea.
    StarReef,
    SeaVolcano,
    StoneReef,
    Tutorial,
    SeaTemple,

    // The castle in the sky.
    RuinedCastle,
    DryPlain,
    SkyMine,
    UnderPalace,
    Tower1,
    Tower2,
    Tower3,
    Tower4,
    Tower5,
    Slayer,
    SkyMaze,
    GuildWar,
};
