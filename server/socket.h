#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

namespace server {

// Speaks Socket.IO with a client that has asked for it: the chat.
void talk(boost::asio::ip::tcp::socket socket,
          const boost::beast::http::request<boost::beast::http::string_body>& greeting);

}  // namespace server
