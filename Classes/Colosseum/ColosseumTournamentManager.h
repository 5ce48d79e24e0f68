#pragma once

#include "engine/base/object.h"

class Reply;

// What the arena's screens leave each other. It goes with the player's state.
class ColosseumTournamentManager : public Object {
public:
    static ColosseumTournamentManager* getInstance();
    bool init();

    void read(const Reply& reply);  // how the server says that the player stands

    static constexpr int over = 9;
    int status = 0;           // of the tournament: 0 none, how many have joined, or over
    bool hasOldData = false;  // an earlier one is still open
    int roomNo = 0, position = 0;
    int greetingNo = 0;  // 0: none
};
