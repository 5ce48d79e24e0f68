#pragma once

// A duel in the war of the realms, from the field that leads to it until its end.
struct WarDuel {
    int field = 1;         // 1 to 6
    bool isAtHome = true;  // the player has hidden in the own realm; else an opponent was met in the enemy's
    int room = 0;          // the server's; 0: still to be found
    int bombDamage = 0;    // that the dragon carries into it

    // What the server lets it bring.
    int source = 0, hunter = 0;  // crystals; those for having beaten one of the best
    int gold = 0;
};
