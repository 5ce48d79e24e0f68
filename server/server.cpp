#include <utility>  // Beast needs it first

#include "server/form.h"
#include "server/route.h"
#include "server/store.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <deque>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

namespace asio = boost::asio;
namespace http = boost::beast::http;
using boost::system::error_code;
using tcp = asio::ip::tcp;

namespace server {

namespace {

constexpr uint64_t largestBody = 256 << 20;
constexpr size_t rememberedBytes = 256 << 20;  // of requests; the oldest are forgotten first

class Session;

struct SetReplies {
    std::deque<Reply> once;       // these first
    std::optional<Reply> always;  // then this
};

// What the server's thread and those who set replies and read requests have in common.
struct Shared {
    std::mutex lock;
    std::map<std::string, SetReplies> replies;
    std::deque<Request> requests;
    size_t bytes = 0;
    std::vector<Session*> held;  // by their delay
    std::optional<double> time;  // when a test has set it
};
Shared& shared() {
    static Shared& state = *new Shared;
    return state;
}

struct Running {
    asio::io_context work{1};
    tcp::acceptor acceptor{work};
    std::string address;
    std::thread thread;
};
std::unique_ptr<Running> running;

double machineTime() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void remember(const Request& request) {
    Shared& state = shared();
    std::lock_guard guard(state.lock);
    state.requests.push_back(request);
    state.bytes += request.body.size();
    while (state.bytes > rememberedBytes && state.requests.size() > 1) {
        state.bytes -= state.requests.front().body.size();
        state.requests.pop_front();
    }
}

std::optional<Reply> setReply(const std::string& path) {
    Shared& state = shared();
    std::lock_guard guard(state.lock);
    auto& replies = state.replies[path];
    if (replies.once.empty()) return replies.always;
    Reply next = std::move(replies.once.front());
    replies.once.pop_front();
    return next;
}

Reply replyTo(const Request& request) {
    if (auto set = setReply(request.path)) return std::move(*set);
    if (auto handler = findRoute(request.path)) return (*handler)(request);
    std::fprintf(stderr, "server: nothing answers \"%s\"\n", request.path.c_str());
    return {.status = 404};
}

// One connection: reads a request, answers it, and reads the next. Lives as long as something it waits for.
class Session : public std::enable_shared_from_this<Session> {
public:
    explicit Session(tcp::socket from) : socket(std::move(from)), timer(socket.get_executor()) {}

    void readHeader() {
        parser.emplace();
        parser->body_limit(largestBody);
        http::async_read_header(socket, buffer, *parser,
                                [self = shared_from_this()](error_code failure, size_t) {
                                    if (!failure) self->welcome();
                                });
    }

    double due = 0;  // of a delayed reply
    void endDelay() { timer.cancel(); }

private:
    // Clients ask before they send a large body, and wait a second when nobody answers.
    void welcome() {
        if (parser->get()[http::field::expect] != "100-continue") return readBody();
        static constexpr std::string_view goOn = "HTTP/1.1 100 Continue\r\n\r\n";
        asio::async_write(socket, asio::buffer(goOn),
                          [self = shared_from_this()](error_code failure, size_t) {
                              if (!failure) self->readBody();
                          });
    }

    void readBody() {
        http::async_read(socket, buffer, *parser, [self = shared_from_this()](error_code failure, size_t) {
            if (!failure) self->answer();
        });
    }

    Request takeRequest() {
        auto message = parser->release();
        Request request;
        request.method = std::string(message.method_string());
        for (auto& header : message) request.headers.emplace_back(header.name_string(), header.value());
        std::string_view target(message.target().data(), message.target().size());
        target.remove_prefix(std::min(target.find_first_not_of('/'), target.size()));
        size_t question = std::min(target.find('?'), target.size());
        request.path = std::string(target.substr(0, question));
        if (question < target.size()) readForm(target.substr(question + 1), request.fields);
        if (message[http::field::content_type].starts_with("application/x-www-form-urlencoded"))
            readForm(message.body(), request.fields);
        request.body = std::move(message.body());
        return request;
    }

    void answer() {
        keepAlive = parser->get().keep_alive();
        Request request = takeRequest();
        remember(request);
        reply = replyTo(request);
        if (reply.delay <= 0) return send();

        Shared& state = shared();
        {
            std::lock_guard guard(state.lock);
            due = state.time.value_or(machineTime()) + reply.delay;
            state.held.push_back(this);
            if (state.time) timer.expires_at(std::chrono::steady_clock::time_point::max());
            else timer.expires_after(std::chrono::milliseconds(std::lround(reply.delay * 1000)));
        }
        timer.async_wait([self = shared_from_this()](error_code) {
            {
                std::lock_guard guard(shared().lock);
                std::erase(shared().held, self.get());
            }
            self->send();
        });
    }

    void send() {
        if (reply.cut) return close();
        if (reply.raw) {
            asio::async_write(socket, asio::buffer(reply.body),
                              [self = shared_from_this()](error_code, size_t) { self->close(); });
            return;
        }
        response = {};
        response.result(static_cast<unsigned>(reply.status));
        response.keep_alive(keepAlive);
        response.body() = std::move(reply.body);
        response.prepare_payload();
        http::async_write(socket, response, [self = shared_from_this()](error_code failure, size_t) {
            if (failure || !self->keepAlive) self->close();
            else self->readHeader();
        });
    }

    void close() {
        error_code ignored;
        socket.shutdown(tcp::socket::shutdown_both, ignored);
        socket.close(ignored);
    }

    tcp::socket socket;
    asio::steady_timer timer;
    boost::beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    http::response<http::string_body> response;
    Reply reply;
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
    running->address = "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()) + "/";
    accept();
    running->thread = std::thread([] { running->work.run(); });
    [[maybe_unused]] static const int atEnd = std::atexit(stop);
    return true;
}

void stop() {
    if (!running) return;
    running->work.stop();
    running->thread.join();
    running = nullptr;
    Shared& state = shared();
    std::lock_guard guard(state.lock);
    state.replies.clear();
    state.requests.clear();
    state.bytes = 0;
    state.held.clear();
    state.time.reset();
}

std::string address() { return running ? running->address : ""; }

void reply(std::string_view path, std::string body) { reply(path, Reply{.body = std::move(body)}); }

void reply(std::string_view path, Reply reply) {
    Shared& state = shared();
    std::lock_guard guard(state.lock);
    auto& replies = state.replies[std::string(path)];
    if (reply.once) replies.once.push_back(std::move(reply));
    else replies.always = std::move(reply);
}

std::vector<Request> requests(std::string_view path) {
    Shared& state = shared();
    std::lock_guard guard(state.lock);
    std::vector<Request> found;
    std::copy_if(state.requests.begin(), state.requests.end(), std::back_inserter(found),
                 [&](const Request& request) { return path.empty() || request.path == path; });
    return found;
}

void setTime(double now) {
    Shared& state = shared();
    std::lock_guard guard(state.lock);
    state.time = now;
    for (Session* session : state.held)
        if (session->due <= now)
            asio::post(running->work, [session = session->shared_from_this()] { session->endDelay(); });
}

double now() {
    Shared& state = shared();
    std::lock_guard guard(state.lock);
    return state.time.value_or(machineTime());
}

bool isHolding() {
    Shared& state = shared();
    std::lock_guard guard(state.lock);
    double time = state.time.value_or(machineTime());
    return std::any_of(state.held.begin(), state.held.end(),
                       [time](Session* session) { return session->due > time; });
}

}  // namespace server
