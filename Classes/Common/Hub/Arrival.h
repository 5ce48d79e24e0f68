#pragma once

// What a map looks after first when the player comes to it: the second number of its screen.
//     Screens::open({"Worldmap", 0, FromFight | BossBeaten});
enum Arrival {
    FromFight = 1,   // the dragon may need care
    BossBeaten = 2,  // the next one of the fields
    DungeonsOpened = 4,
};
