#pragma once

#include "server/people.h"

// The war of the realms. The people of the sample world fight on both sides; those who play on this machine
// join one.
namespace server {

enum Side { Light = 1, Dark };

struct Warrior {
    int no;
    std::string name;
    int rank, point;  // in the arena
    int source, kills, warPoint;
};
std::vector<Warrior> warriors(Side side);  // of the last war, the best first

// What the game learns of it as it starts, or as somebody signs in.
void tellOfWar(Json& reply, const std::string& user);

}  // namespace server
