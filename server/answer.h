#pragma once

#include "server/server.h"

#include <boost/asio/io_context.hpp>

#include <functional>

// What the server's connections have in common, whatever they speak.
namespace server {

boost::asio::io_context& work();  // of the server's one thread

// Writes a request down, and hands over its reply once the time for it has come.
void answer(const Request& request, std::function<void(Reply reply)> send);

// Of the server's time. Whether a reply waits for it is what held() counts.
void after(double seconds, std::function<void()> next, bool isReply = false);

Reply spoil(const Request& request, Reply reply);  // if there is trouble (setTrouble)

void forgetAll();  // what was asked, and what was to be replied

}  // namespace server
