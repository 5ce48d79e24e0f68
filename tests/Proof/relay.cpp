#include "tests/Proof/relay.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

static sockaddr_in local(int port) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(static_cast<uint16_t>(port));
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return place;
}

Relay::Relay(int serverPort, server::Dice& from) : dice(from()), listener(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in place = local(0);
    socklen_t size = sizeof place;
    auto address = reinterpret_cast<sockaddr*>(&place);
    if (bind(listener, address, size) != 0 || listen(listener, 10) != 0) return;
    getsockname(listener, address, &size);
    ownPort = ntohs(place.sin_port);
    thread = std::thread([=, this] {
        for (int game; (game = accept(listener, nullptr, nullptr)) >= 0;) {
            sockaddr_in to = local(serverPort);
            int server = socket(AF_INET, SOCK_STREAM, 0);
            if (connect(server, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0) pass(game, server);
            close(server);
            close(game);
        }
    });
}

Relay::~Relay() {
    shutdown(listener, SHUT_RDWR);
    if (thread.joinable()) thread.join();
    close(listener);
}

void Relay::pass(int game, int server) {
    char piece[4096];
    bool hasGreeted = false;
    for (pollfd ends[] = {{game, POLLIN, 0}, {server, POLLIN, 0}}; poll(ends, 2, -1) > 0;)
        for (int from : {0, 1}) {
            if (!ends[from].revents) continue;
            ssize_t got = read(ends[from].fd, piece, sizeof piece);
            if (got <= 0) return;
            std::string content(piece, static_cast<size_t>(got));
            if (from == 1 && std::exchange(hasGreeted, true) && dice() % 4 == 0)
                content = server::garble(content, dice);
            if (send(ends[1 - from].fd, content.data(), content.size(), MSG_NOSIGNAL) < 0) return;
        }
}
