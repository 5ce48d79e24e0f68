#pragma once

class Worldmap;

// What the player meets first on a new world map: one thing at a time.
void runEntrySequence(Worldmap& map);
