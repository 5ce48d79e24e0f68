#pragma once

#include "server/garble.h"

#include <string>
#include <thread>

// Stands between the game and a server on this machine, and garbles part of what the server sends once it has
// greeted. One connection after the other.
class Relay {
public:
    Relay(int serverPort, server::Dice& dice);
    ~Relay();
    Relay(const Relay&) = delete;

    int port() const { return ownPort; }

private:
    void pass(int game, int server);

    server::Dice dice;
    int listener, ownPort = 0;
    std::thread thread;
};
