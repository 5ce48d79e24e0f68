/*
 * Holds the table of how fields look and sound and who lives in them, and finds the row for a
 * type. A row covers its own type and those after it up to the next row, so types that look alike
 * need only one. Raid and war fields are first folded onto the map field that they resemble.
 */
#include "Classes/Model/Fight/FightField.h"

#include "Classes/Manager/CSVManager.h"

#include <algorithm>

using enum FieldType;

// Each row holds from its type on.
static constexpr FightField fields[] = {
    {Forest, "forest", "1.jpg", "F", "FB", "BGM/forest.mp3", "E", "DB1"},
    {Beach, "beach", "1.jpg", "S", "SB", "BGM/beach.mp3", "W", "DB2"},
    {FireMountain, "firem", "1.jpg", "M", "MB", "BGM/firem.mp3", "w", "DB3"},
    {SnowMountain, "snowm", "1.jpg", "T", "TB", "Ice.mp3", "F", "DB4"},
    {CloudCastle, "skycastle", "1.jpg", "T2", "T2B", "Ice.mp3", "S", "DB5"},
    {Rainbow, "rainbow-field", "1.jpg", "R", "RB", "rainbow.mp3"},

    {Altar, "altar", "1.jpg", "DD", "DDB", "altar_bgm.mp3", "D", "DB"},
    {Tomb, "tomb", "1.jpg", "UD", "D1B", "tomb_bgm.mp3", "D", "DB"},
    {Tree, "tree", "1.jpg", "TD", "D2B", "treedungeon.mp3", "D", "DB"},
    {UnderCastle, "dungeon/dungeon_bgs", "1.jpg", "ND", "NDB", "dungeon.mp3", "D", "DB"},
    {StoryAltar, "dungeon/dungeon_bg1.jpg", "", "SC", "SC"},
    {StoryUnderDungeon, "underDungeon1.jpg", "", "SC", "SC"},
    {UnderDungeon, "underDungeon", "1.jpg", "DSB", "DSB", "underdungeon.mp3", "D"},

    {StarReef, "seaStar", "1.jpg", "R1", "R1B", "starlight.mp3"},
    {SeaVolcano, "seaVolcano", "1.jpg", "R2", "R2B", "blaze_earth.mp3"},
    {StoneReef, "seaStone", "1.jpg", "R3", "R3B", "rock.mp3"},
    {Tutorial, "forest", "1.jpg", "F", "F"},
    {SeaTemple, "sea_temple_bg2", ".jpg", "DSB", "DSB"},

    {RuinedCastle, "bg_ruinedcastle", ".jpg", "S1", "S1B", "Sky_Ruined_Castle.mp3"},
    {DryPlain, "bg_dryplain", ".jpg", "S2", "S2B", "Sky_Dry_Plain.mp3"},
    {SkyMine, "bg_sky_mine", ".jpg", "S3", "S3B", "BGM/Sky_mine.mp3"},
    {UnderPalace, "bg_sky_specter3", ".jpg", "S4", "S4", "BGM/Sky_Specter_Hideout.mp3"},
    {Tower1, "bg_sky_tower", ".jpg", "R2", "R2", "BGM/Sky_Ancient_Tower.mp3"},
    {Slayer, "bg_sky_specter1", ".jpg", "R2", "R2"},
    {SkyMaze, "bg_dryplain", ".jpg", "S2", "S2"},
    {GuildWar, "bg_sky_specter1", ".jpg", "R2", "R2"},
};

// A binary search for the last row that isn't above the type, so the rows must stay in the order
// of the enum. Type 19 is folded to 13 first, as (19 - 11) % 6 + 11. A type below the first row
// gets the first.
const FightField& FightField::of(FieldType type) {
    const FightField* next = std::ranges::upper_bound(fields, onMap(type), {}, &FightField::type);
    return next == fields ? *next : next[-1];
}

// The prefix is Korean for exploration.
std::string FightField::reason() const { return "탐험: " + text(name); }
