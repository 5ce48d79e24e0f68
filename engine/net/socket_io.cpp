/*
 * Speaks the Socket.IO protocol over a WebSocket, plain or with TLS. The client objects live on
 * the engine thread; one network thread serves all connections, and each step there starts the
 * next: resolve, connect, TLS, WebSocket handshake, then reading packet after packet. Orders cross
 * over as work posted to the network, news comes back as posts that carry the client's number. A
 * client stays registered until its end has been told, and whatever arrives for its number later
 * is dropped.
 */
#include <utility>
// Has to be defined before the first Asio header is read.
#define BOOST_ASIO_HAS_STD_INVOKE_RESULT 1  // older ones take what C++20 has no more

#include "engine/net/socket_io.h"

#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/net/certificates.h"

#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <deque>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using std::chrono::milliseconds;
using std::chrono::seconds;

namespace {

// The thread that all connections share.
struct Network {
    Network() {
        // Set before any stream is made, since a stream takes the mode over from the context.
        // OpenSSL's clients don't verify by default.
        tls.set_verify_mode(asio::ssl::verify_peer);
        // Reading the authorities takes longer than a frame may.
        thread = std::thread([this, &trusted = trustedCertificates()] {
            // The file itself was read in the capture, on the thread that builds this object.
            // Connections posted meanwhile wait for run(), so no handshake begins before the
            // authorities are in.
            beast::error_code ignored;
            if (!trusted.empty()) tls.add_certificate_authority(asio::buffer(trusted), ignored);
            else tls.set_default_verify_paths(ignored);
            io.run();
        });
    }
    ~Network() {
        // Makes run() return without waiting for open connections, or the join would never end.
        io.stop();
        thread.join();
    }

    asio::io_context& io = *new asio::io_context;  // never destroyed: that would wait for name servers
    // Keeps run() from returning while there is no connection.
    asio::executor_work_guard<asio::io_context::executor_type> always{io.get_executor()};
    asio::ssl::context tls{asio::ssl::context::tls_client};
    std::thread thread;
};
Network& network() {
    static Network network;
    return network;
}

// The clients that haven't told their end yet. The network knows them by their numbers only.
auto& clients() {
    // The Ref keeps a client alive until ended() removes it, even when its owner has let go.
    static auto& open = *new std::map<int, Ref<SocketIO>>;
    return open;
}

}  // namespace

class SocketIO::Connection {
public:
    virtual ~Connection() = default;
    virtual void start() = 0;  // these are called on the engine thread
    virtual void send(std::string message) = 0;
    virtual void close() = 0;

    // Tells a client on the engine thread, if it still wants to know.
    static void tell(int client, std::function<void(SocketIO*)> what) {
        post([client, what = std::move(what)] {
            auto found = clients().find(client);
            // A Ref of its own, as `what` may be ended(), which erases the one in the map.
            if (found != clients().end()) what(Ref<SocketIO>(found->second));
        });
    }
    static void tellEnd(int client, const std::string& why) {
        // May be sent twice for one client, by disconnect() and then by the failing read; the
        // second finds no number and does nothing.
        tell(client, [why](SocketIO* to) { to->ended(why); });
    }
    static void tellBeat(int client) {
        // Asking for the listener is enough: with the delegate gone it disconnects, even if no
        // event ever comes.
        tell(client, [](SocketIO* to) { to->listener(); });
    }
    static void tellOpen(int client) {
        tell(client, [](SocketIO* to) { to->opened(); });
    }
    static void tellEvent(int client, std::string name, std::string text) {
        tell(client,
             [name = std::move(name), text = std::move(text)](SocketIO* to) { to->received(name, text); });
    }
};

namespace {

template<class Stream>
class WebSocket final : public SocketIO::Connection, public std::enable_shared_from_this<WebSocket<Stream>> {
public:
    // `tls` is empty for a plain stream and the shared context for a secure one.
    template<class... Tls>
    WebSocket(int client, std::string host, std::string port, Tls&... tls) :
        client(client),
        host(std::move(host)),
        port(std::move(port)),
        stream(network().io, tls...) {}

    void start() override {
        // Not done in the constructor, because shared_from_this() works only once a shared_ptr
        // holds the object.
        later([this] { resolver.async_resolve(host, port, then([this](auto found) { connect(found); })); });
    }
    void send(std::string message) override {
        later([this, message = std::move(message)] { write(message); });
    }
    void close() override {
        later([this] {
            // Before the WebSocket is open, closing the socket makes the running step fail. While
            // messages are still waiting, wrote() says goodbye after the last of them.
            closing = true;
            if (!stream.is_open()) socket().close();
            else if (waiting.empty()) sayGoodbye();
        });
    }

private:
    auto& socket() { return beast::get_lowest_layer(stream); }

    template<class Work> void later(Work work) {
        // All state of a connection is touched on the network thread only, which is why it needs
        // no lock. `self` keeps the object alive until the work has run.
        asio::post(network().io, [self = this->shared_from_this(), work] { work(); });
    }

    // The next step, if the one before it succeeds.
    template<class Next> auto then(Next next) {
        return [self = this->shared_from_this(), next](beast::error_code problem, auto... result) {
            if (problem) self->end(problem.message());
            else next(result...);
        };
    }

    void end(const std::string& why) {
        tellEnd(client, why);
        // Makes the other pending operations fail too; their handlers then let go of the object.
        socket().close();
    }

    void connect(const asio::ip::tcp::resolver::results_type& found) {
        // close() may have come during the resolving, when there was no open socket to close.
        if (closing) return;
        // One limit for connecting and TLS together: after 10 seconds of connecting, 20 are left
        // for the TLS handshake.
        socket().expires_after(seconds(30));
        socket().async_connect(found, then([this](auto) { secure(); }));
    }

    void secure() {
        // Decided when compiling, as a plain stream has no TLS layer that the other branch could
        // use.
        if constexpr (std::is_same_v<Stream, beast::tcp_stream>) {
            shakeHands();
        } else {
            auto& tls = stream.next_layer();
            // Tells the server which name is wanted, so that it can choose the certificate. It has
            // to be set before the handshake.
            SSL_set_tlsext_host_name(tls.native_handle(), host.c_str());
            // The verify mode alone checks who signed the certificate; this also checks that it
            // was issued for this host.
            tls.set_verify_callback(asio::ssl::host_name_verification(host));
            tls.async_handshake(asio::ssl::stream_base::client, then([this] { shakeHands(); }));
        }
    }

    void shakeHands() {
        // The WebSocket stream has timeouts of its own, and the two kinds shouldn't run at once.
        socket().expires_never();
        setLongestSilence(seconds(60));
        stream.async_handshake(host + ":" + port, "/socket.io/?EIO=4&transport=websocket",
                               then([this] { read(); }));
    }

    // After it the connection counts as lost: the server sends a sign of life at fixed intervals.
    void setLongestSilence(websocket::stream_base::duration time) {
        // The 30 seconds are for the opening and closing handshakes. False: Beast sends no pings
        // of its own, so only the server's packets count. When the time is up, the pending read
        // fails and ends the connection.
        stream.set_option(websocket::stream_base::timeout{seconds(30), time, false});
    }

    void read() {
        stream.async_read(buffer, then([this](size_t) { arrived(); }));
    }
    void arrived() {
        std::string packet = beast::buffers_to_string(buffer.data());
        // The next read would append to what is left in it.
        buffer.clear();
        if (take(packet)) read();
        else end("the server said " + packet);
    }

    // Its first digit says what the packet is for, the second what kind of message it brings. False: the
    // last.
    bool take(const std::string& packet) {
        auto is = [&](const char* kind) { return packet.rfind(kind, 0) == 0; };
        // Hello, ping (answered with "3"), joined and event, in this order. "1", "41" and "44" are
        // close, disconnect and refusal, after which no new read starts. Other packets are passed
        // over.
        if (is("0")) takeHello(packet.substr(1));
        else if (is("2")) write("3"), tellBeat(client);
        else if (is("40")) tellOpen(client);
        else if (is("42")) takeEvent(packet);
        return !is("1") && !is("41") && !is("44");
    }

    void takeHello(const std::string& json) {
        rapidjson::Document hello;
        hello.Parse<rapidjson::kParseIterativeFlag>(json.c_str());
        // Interval and timeout are added: 25000 and 20000 give 45 seconds. If the hello names
        // neither, the 60 seconds from before stay.
        milliseconds silence(0);
        for (auto name : {"pingInterval", "pingTimeout"})
            if (hello.IsObject() && hello.HasMember(name) && hello[name].IsUint())
                silence += milliseconds(hello[name].GetUint());
        if (silence.count() > 0) setLongestSilence(silence);
        // Asks to join the default namespace. Only the server's own "40" makes the client open,
        // not the handshake.
        write("40");
    }

    // ["name",argument], of which the argument's JSON is passed on as it stands.
    void takeEvent(const std::string& packet) {
        // Stopping after one value lets two parsers take turns on one stream; the iterative one
        // doesn't use up the stack on deep nesting.
        constexpr unsigned one = rapidjson::kParseStopWhenDoneFlag | rapidjson::kParseIterativeFlag;
        // Without a '[' this points at the closing zero, and the name fails to parse.
        rapidjson::StringStream json(packet.c_str() + std::min(packet.find('['), packet.size() - 1) + 1);
        rapidjson::Document name, argument;
        if (!name.ParseStream<one>(json).IsString()) return;
        if (json.Peek() == ',') json.Take();
        const char* start = json.src_;
        std::string text;
        // 42["say","hi"] passes on hi without quotes, 42["say",{"a":1}] passes on {"a":1}. For
        // 42["say"] the parser meets the ']' and fails, so the text stays empty.
        if (argument.ParseStream<one>(json).IsString())
            text.assign(argument.GetString(), argument.GetStringLength());
        else if (!argument.HasParseError()) text.assign(start, json.src_);
        tellEvent(client, {name.GetString(), name.GetStringLength()}, text);
    }

    void write(std::string message) {
        waiting.push_back(std::move(message));
        // More than one means that a write is running, and wrote() will get to this message. Beast
        // allows one write at a time.
        if (waiting.size() == 1) writeFirst();
    }
    void writeFirst() {
        stream.async_write(asio::buffer(waiting.front()), then([this](size_t) { wrote(); }));
    }
    void wrote() {
        // Not before the write has ended, as it reads from this very string. Adding at the back of
        // a deque doesn't move it.
        waiting.pop_front();
        if (!waiting.empty()) writeFirst();
        else if (closing) sayGoodbye();
    }
    void sayGoodbye() {
        // The handler only keeps the object alive until the closing handshake is over;
        // disconnect() has already seen to telling the client.
        stream.async_close(websocket::close_code::normal,
                           [self = this->shared_from_this()](beast::error_code) {});
    }

    const int client;
    const std::string host, port;
    asio::ip::tcp::resolver resolver{network().io};
    websocket::stream<Stream> stream;
    beast::flat_buffer buffer;
    std::deque<std::string> waiting;  // the first is being written
    bool closing = false;
};

}  // namespace

// --- the engine thread's side -----------------------------------------------------------------------------

bool SocketIO::init(const std::string& address, Delegate* to) {
    // Numbers aren't used again, so late news for an old client can't reach a new one.
    static int last = 0;
    number = ++last;
    delegate = to;
    clients()[number] = this;

    size_t start = address.find("://");
    std::string scheme = address.substr(0, start), host;
    // Without a '/' the count becomes huge, and substr() takes the rest. Without "://" the host
    // stays empty and is refused below.
    if (start != address.npos) host = address.substr(start + 3, address.find('/', start + 3) - start - 3);
    bool isSecure = scheme == "https" || scheme == "wss";
    std::string port = isSecure ? "443" : "80";
    // "name:8443" gives the port 8443 and the host "name".
    if (size_t colon = host.rfind(':'); colon != host.npos) {
        port = host.substr(colon + 1);
        host.resize(colon);
    }
    if (host.empty() || (!isSecure && scheme != "http" && scheme != "ws")) {
        // A bad address is reported like any other failure, through the delegate, so the result is
        // true here too. `connection` stays null, which disconnect() checks for.
        Connection::tellEnd(number, "no address: " + address);
        return true;
    }
    if (isSecure) {
        using Secure = WebSocket<beast::ssl_stream<beast::tcp_stream>>;
        connection = std::make_shared<Secure>(number, host, port, network().tls);
    } else {
        connection = std::make_shared<WebSocket<beast::tcp_stream>>(number, host, port);
    }
    connection->start();
    return true;
}

void SocketIO::on(const std::string& event, std::function<void(const std::string&)> callback) {
    callbacks[event] = std::move(callback);
}

bool SocketIO::emit(const std::string& event, const std::string& text) {
    if (state != Open) return false;
    rapidjson::StringBuffer json;
    rapidjson::Writer<rapidjson::StringBuffer> writer(json);
    writer.StartArray();
    for (std::string_view rest : {std::string_view(event), std::string_view(text)}) {
        std::string clean;  // one broken character would make the server hang up
        while (!rest.empty()) appendCharacter(clean, nextCharacter(rest));
        // Both parts go out as JSON strings, giving 42["say","hi"]; a text that is JSON itself is
        // quoted and escaped, too.
        writer.String(clean.data(), static_cast<rapidjson::SizeType>(clean.size()));
    }
    writer.EndArray();
    connection->send(std::string("42") + json.GetString());
    return true;
}

void SocketIO::disconnect() {
    if (state == Closed) return;
    // Set first, so that news already posted is ignored by opened() and received(). ended() will
    // then find Closed and call onClose, even if the connection never opened.
    state = Closed;
    if (connection) connection->close();
    Connection::tellEnd(number, "");
}

Ref<SocketIO::Delegate> SocketIO::listener() {
    // The caller gets a Ref, which holds the delegate during the callback.
    Ref<Delegate> to = delegate.get();
    if (!to) disconnect();
    return to;
}

void SocketIO::opened() {
    if (state != Connecting) return;
    Ref<Delegate> to = listener();
    if (!to) return;
    // Set before the callback, so that emit() already works inside onConnect.
    state = Open;
    to->onConnect(this);
}

void SocketIO::received(const std::string& event, const std::string& text) {
    if (state != Open) return;
    Ref<Delegate> to = listener();
    if (!to) return;
    auto found = callbacks.find(event);
    // A callback for "message" takes the place of onMessage. Other events without a callback are
    // dropped.
    if (found != callbacks.end()) {
        auto callback = found->second;  // it may set another one
        callback(text);
    } else if (event == "message") {
        to->onMessage(this, text);
    }
}

void SocketIO::ended(const std::string& why) {
    // Erasing below may drop the last other reference to this object.
    Ref<SocketIO> alive = this;
    clients().erase(number);
    // An end while still connecting is an error and passes the reason on; any other is a plain
    // close.
    bool failed = std::exchange(state, Closed) == Connecting;
    Ref<Delegate> to = delegate.get();
    if (to && failed) to->onError(this, why);
    else if (to) to->onClose(this);
}
