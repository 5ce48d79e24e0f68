#include <utility>  // Beast needs it first

#include "server/answer.h"
#include "server/form.h"
#include "server/socket.h"
#include "server/store.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket/rfc6455.hpp>

#include <optional>
#include <random>
#include <thread>

namespace asio = boost::asio;
namespace http = boost::beast::http;
using boost::system::error_code;
using tcp = asio::ip::tcp;

namespace server {

namespace {

constexpr uint64_t largestBody = 256 << 20;

// Only who can read the player's own files knows it: others who use this machine find nothing here.
std::string secretFolder() {
    std::random_device random;
    std::string name;
    for (int i = 0; i < 4; ++i) name += std::to_string(random());
    return name + "/";
}

struct Running {
    asio::io_context work{1};
    tcp::acceptor acceptor{work};
    std::string folder = secretFolder();  // in front of every path
    std::string address;
    std::thread thread;
};
std::unique_ptr<Running> running;

// Without the slashes before it, but with what is asked there.
std::string_view pathOf(const http::request<http::string_body>& message) {
    std::string_view target(message.target().data(), message.target().size());
    return target.substr(std::min(target.find_first_not_of('/'), target.size()));
}

// One connection: reads a request, answers it, and reads the next. Lives as long as something it waits for.
class Session : public std::enable_shared_from_this<Session> {
    // The next step, if the one before it succeeds; otherwise the connection ends.
    template<class Next> auto then(Next next) {
        return [self = shared_from_this(), next](error_code failure, size_t) {
            if (!failure) next();
        };
    }

public:
    explicit Session(tcp::socket from) : socket(std::move(from)) {}

    void readHeader() {
        parser.emplace();
        parser->body_limit(largestBody);
        http::async_read_header(socket, buffer, *parser, then([this] { welcome(); }));
    }

private:
    // Clients ask before they send a large body, and wait a second when nobody answers.
    void welcome() {
        if (boost::beast::websocket::is_upgrade(parser->get()))
            return talk(std::move(socket), parser->release());
        if (!pathOf(parser->get()).starts_with(running->folder)) {  // a stranger's body stays where it is
            keepAlive = false;
            return send({.status = 404});
        }
        if (parser->get()[http::field::expect] != "100-continue") return readBody();
        static constexpr std::string_view goOn = "HTTP/1.1 100 Continue\r\n\r\n";
        asio::async_write(socket, asio::buffer(goOn), then([this] { readBody(); }));
    }

    void readBody() {
        http::async_read(
            socket, buffer, *parser, then([this] {
                keepAlive = parser->get().keep_alive();
                Request request = takeRequest();
                request.path.erase(0, running->folder.size());
                answer(request, [self = shared_from_this()](Reply reply) { self->send(std::move(reply)); });
            }));
    }

    Request takeRequest() {
        auto message = parser->release();
        Request request;
        request.method = std::string(message.method_string());
        for (auto& header : message) request.headers.emplace_back(header.name_string(), header.value());
        std::string_view target = pathOf(message);
        size_t question = std::min(target.find('?'), target.size());
        request.path = std::string(target.substr(0, question));
        if (question < target.size()) readForm(target.substr(question + 1), request.fields);
        if (message[http::field::content_type].starts_with("application/x-www-form-urlencoded"))
            readForm(message.body(), request.fields);
        request.body = std::move(message.body());
        return request;
    }

    void send(Reply reply) {
        if (reply.cut) return close();
        if (reply.pause > 0) return sendHalf(reply);
        response = {};
        response.body() = std::move(reply.body);
        if (reply.raw) {
            asio::async_write(socket, asio::buffer(response.body()), then([this] { close(); }));
            return;
        }
        response.result(static_cast<unsigned>(reply.status));
        response.keep_alive(keepAlive);
        response.prepare_payload();
        http::async_write(socket, response, then([this] {
                              if (keepAlive) readHeader();
                              else close();
                          }));
    }

    // The rest follows after the pause.
    void sendHalf(const Reply& reply) {
        size_t size = reply.body.size(), half = size / 2;
        response = {};
        response.body() = "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(size) + "\r\n\r\n" +
                          reply.body.substr(0, half);
        Reply rest{.body = reply.body.substr(half), .raw = true};
        asio::async_write(socket, asio::buffer(response.body()), then([=, this, pause = reply.pause] {
                              after(
                                  pause, [=, self = shared_from_this()] { self->send(rest); }, true);
                          }));
    }

    void close() {
        error_code ignored;
        socket.shutdown(tcp::socket::shutdown_both, ignored);
        socket.close(ignored);
    }

    tcp::socket socket;
    boost::beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    http::response<http::string_body> response;
    bool keepAlive = false;
};

void accept() {
    running->acceptor.async_accept([](error_code failure, tcp::socket socket) {
        if (failure == asio::error::operation_aborted) return;
        if (!failure) std::make_shared<Session>(std::move(socket))->readHeader();
        accept();
    });
}

}  // namespace

asio::io_context& work() { return running->work; }

bool start(const std::string& folder, int port) {
    stop();
    store::open(folder);
    running = std::make_unique<Running>();
    tcp::acceptor& acceptor = running->acceptor;
    tcp::endpoint place(asio::ip::address_v4::loopback(), static_cast<uint16_t>(port));
    error_code failure;
    acceptor.open(place.protocol(), failure);
    acceptor.set_option(tcp::acceptor::reuse_address(true), failure);
    acceptor.bind(place, failure);
    if (!failure) acceptor.listen(asio::socket_base::max_listen_connections, failure);
    if (failure) {
        std::fprintf(stderr, "server: port %d: %s\n", port, failure.message().c_str());
        running = nullptr;
        return false;
    }
    running->address =
        "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()) + "/" + running->folder;
    accept();
    running->thread = std::thread([] { running->work.run(); });
    [[maybe_unused]] static const int atEnd = std::atexit(stop);
    return true;
}

void stop() {
    if (!running) return;
    running->work.stop();
    running->thread.join();
    forgetAll();
    running = nullptr;
}

std::string address() { return running ? running->address : ""; }

}  // namespace server
