#pragma once

#include "Classes/Model/Item/TreasureBox.h"

class Reply;

// The entry and the prizes of a tournament. The player's file remembers the room that is paid for, and
// whether its prizes are there, so that neither happens twice however the game ends.
namespace tournament {

bool hasEntered(int room);

enum class Fee { Ticket, Diamond, None };
Fee feeAtHand();
// Pays, and counts as two fights for what the dragon has drunk. To return to an older one costs as much,
// once.
[[nodiscard]] bool enter(int room, bool isReturn = false);
bool hasReturned(int room);

std::vector<Reward> prizesIn(const Reply& result);
struct End {
    TreasureBox box;  // of who has won; empty as well when it wasn't stored
    bool isStored = false;
    bool raisedHonor = false;  // of tournament wins
    bool isNew = false;        // false: the player had all of it before
};
End settle(int room, bool won, std::vector<Reward> prizes);
[[nodiscard]] bool forget(int room);  // as the server has

}  // namespace tournament
