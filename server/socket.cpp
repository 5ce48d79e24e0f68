#include <utility>  // Beast needs it first

#include "server/socket.h"

#include "server/answer.h"
#include "server/json.h"

#include <boost/asio/post.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>

#include <algorithm>
#include <deque>

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using boost::system::error_code;

namespace server {

namespace {

class Client;
std::vector<Client*> clients;  // that were greeted; of the server's thread

// One client of the chat. Each event it sends is a request, whose reply goes back as an event of its own.
class Client : public std::enable_shared_from_this<Client> {
public:
    Client(asio::ip::tcp::socket socket, int number) : number(number), stream(std::move(socket)) {}
    ~Client() { std::erase(clients, this); }

    void greet(const boost::beast::http::request<boost::beast::http::string_body>& greeting) {
        stream.async_accept(greeting, [self = shared_from_this()](error_code failure) {
            if (failure) return;
            clients.push_back(self.get());
            // On one machine nobody has to ask whether the other still lives: the first sign is due in weeks.
            self->write("0" + Json{{"sid", std::to_string(self->number)},
                                   {"upgrades", Json::list()},
                                   {"pingInterval", INT32_MAX},
                                   {"pingTimeout", INT32_MAX}}
                                  .text());
            self->read();
        });
    }

    // A message goes out as the event that it names.
    void tell(const std::string& message) {
        write("42" + Json::list({Json::parse(message)["name"].string("message"), message}).text());
    }

    const int number;

private:
    void read() {
        stream.async_read(buffer, [self = shared_from_this()](error_code failure, size_t) {
            if (failure) return self->ask("disconnect", "");
            std::string packet = boost::beast::buffers_to_string(self->buffer.data());
            self->buffer.clear();
            self->take(packet);
            self->read();
        });
    }

    void take(std::string_view packet) {
        if (packet.starts_with("40")) write("40" + Json{{"sid", std::to_string(number)}}.text());
        if (!packet.starts_with("42")) return;
        auto event = Json::parse(packet.substr(2)).elements();
        if (event.size() == 2) ask(event[0].string(), event[1].string());
    }

    void ask(const std::string& event, std::string text) {
        Request request{.method = "EVENT", .path = "chat/" + event, .body = std::move(text)};
        request.fields.emplace_back("client", std::to_string(number));
        answer(request, [self = shared_from_this()](Reply reply) {
            if (reply.cut || reply.status != 200) self->stream.next_layer().close();
            else if (reply.raw) self->write(reply.body);
            else if (!reply.body.empty()) self->tell(reply.body);
        });
    }

    void write(std::string packet) {
        waiting.push_back(std::move(packet));
        if (waiting.size() == 1) writeFirst();
    }
    void writeFirst() {
        stream.async_write(asio::buffer(waiting.front()),
                           [self = shared_from_this()](error_code failure, size_t) {
                               if (failure) return;
                               self->waiting.pop_front();
                               if (!self->waiting.empty()) self->writeFirst();
                           });
    }

    websocket::stream<asio::ip::tcp::socket> stream;
    boost::beast::flat_buffer buffer;
    std::deque<std::string> waiting;  // the first is being written
};

}  // namespace

void talk(asio::ip::tcp::socket socket,
          const boost::beast::http::request<boost::beast::http::string_body>& greeting) {
    static int last = 0;
    std::make_shared<Client>(std::move(socket), ++last)->greet(greeting);
}

void tell(std::string message, int client) {
    asio::post(work(), [=] {
        for (Client* one : clients)
            if (client == everybody || client == one->number) one->tell(message);
    });
}

}  // namespace server
