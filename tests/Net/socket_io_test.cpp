#include "Classes/Manager/WebClient.h"
#include "engine/files/files.h"
#include "engine/net/socket_io.h"

#include "engine/base/post.h"
#include "engine/scene/scene.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <optional>
#include <thread>

#include <sys/wait.h>
#include <unistd.h>

namespace {

using Log = std::vector<std::string>;

// Writes down what it is told.
class Listener : public SocketIO::Delegate {
public:
    bool init() { return true; }
    void onConnect(SocketIO* client) override {
        log.push_back("open");
        if (onOpen) onOpen(client);
    }
    void onMessage(SocketIO*, const std::string& text) override { log.push_back("message " + text); }
    void onClose(SocketIO*) override { log.push_back("closed"); }
    void onError(SocketIO*, const std::string& why) override { log.push_back("failed"), reason = why; }

    Log log;
    std::string reason;
    std::function<void(SocketIO*)> onOpen;
};

class SocketIOTest : public testing::Test {
protected:
    // Starts the real server in the test's folder. Its answer is its port.
    void start(std::vector<const char*> arguments = {}) {
        int output[2];
        ASSERT_EQ(pipe(output), 0);
        server = fork();
        if (server == 0) {
            dup2(output[1], 1);
            arguments.insert(arguments.begin(), {"node", TESTS "/server.js"});
            arguments.push_back(nullptr);
            if (chdir(folder.path.c_str()) == 0) execvp("node", const_cast<char**>(arguments.data()));
            _exit(1);
        }
        close(output[1]);
        char answer[16] = "";
        if (read(output[0], answer, sizeof answer - 1) <= 0)  // ends the test
            throw std::runtime_error("install node, and run npm ci in " TESTS);
        close(output[0]);
        port = std::to_string(std::atoi(answer));
    }
    void TearDown() override {
        if (server > 0) kill(server, SIGKILL), waitpid(server, nullptr, 0);
    }

    // Frames until it is so, or for too long.
    template<class Condition> bool until(Condition condition) {
        for (int frame = 0; frame < 1000; ++frame) {
            runPosted();
            endFrameObjects();
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return false;
    }
    void frames(double seconds) {
        auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        until([&] { return std::chrono::steady_clock::now() > end; });
    }
    SocketIO* open() {
        Ref<SocketIO> client = SocketIO::connect("ws://127.0.0.1:" + port, listener);
        EXPECT_TRUE(until([&] { return client->isOpen(); })) << listener->reason;
        return client;
    }
    // What the server answers to an event.
    std::string ask(SocketIO* client, const std::string& event, const std::string& text = "") {
        std::optional<std::string> answer;
        client->on(event, [&](const std::string& got) { answer = got; });
        EXPECT_TRUE(client->emit(event, text));
        EXPECT_TRUE(until([&] { return answer.has_value(); })) << event;
        client->on(event, nullptr);
        return answer.value_or("none");
    }

    TestFolder folder;
    Ref<Listener> listener = make<Listener>();
    std::string port;
    pid_t server = -1;
};

TEST_F(SocketIOTest, TextsGoBothWays) {
    start();
    SocketIO* client = open();
    std::string json = R"({"name":"msg","args":{"msg":"안녕 \"\\\n🐉","n":1}})";
    EXPECT_EQ(ask(client, "type", json), "string");
    EXPECT_EQ(ask(client, "echo", json), json);
    std::string big(200000, 'x');
    EXPECT_EQ(ask(client, "echo", big), big);
    EXPECT_EQ(ask(client, "echo", "cut \xEC\x9A"), "cut \uFFFD\uFFFD");
    EXPECT_EQ(ask(client, "object"), R"({"name":"msg","args":["용",1.5,null]})");
    EXPECT_EQ(ask(client, "nothing"), "");

    std::vector<int> numbers;
    client->on("number", [&](const std::string& text) { numbers.push_back(std::stoi(text)); });
    EXPECT_TRUE(client->emit("many", "500"));
    EXPECT_TRUE(until([&] { return numbers.size() == 500; }));
    EXPECT_TRUE(std::is_sorted(numbers.begin(), numbers.end()));
}

TEST_F(SocketIOTest, StaysOpenAndTellsEachEndOnce) {
    start();
    for (std::string end : {"leave", "cut", "disconnect", "freeze"}) {
        SCOPED_TRACE(end);
        listener->log.clear();
        SocketIO* client = open();
        if (end == "leave") frames(2.6);  // longer than the server's patience with who doesn't answer it
        if (end == "disconnect") {
            client->disconnect();
            EXPECT_FALSE(client->emit("echo", "late"));
            EXPECT_EQ(listener->log, (Log{"open"}));
        } else {
            client->emit(end, "");
        }
        EXPECT_TRUE(until([&] { return listener->log.size() > 1; }));
        frames(0.3);
        EXPECT_EQ(listener->log, (Log{"open", "closed"}));
    }
}

TEST_F(SocketIOTest, LastWordsArriveBeforeTheDisconnect) {
    start();
    SocketIO* watcher = open();
    Ref<Listener> other = make<Listener>();
    other->onOpen = [](SocketIO* client) {
        client->emit("say", "bye");
        client->disconnect();
    };
    SocketIO::connect("http://127.0.0.1:" + port, other);
    EXPECT_TRUE(until([&] { return other->log.size() == 2; }));
    EXPECT_TRUE(until([&] { return ask(watcher, "told") == "came came said:bye left"; }));
}

TEST_F(SocketIOTest, FailureIsToldOnce) {
    std::ofstream(folder.path + "closed");
    start();
    for (std::string address :
         {"ws://127.0.0.1:" + port, std::string("ws://127.0.0.1:1"), "wss://127.0.0.1:" + port,
          std::string("http://no.such.host.invalid:80"), std::string("chat"), std::string()}) {
        SCOPED_TRACE(address);
        listener->log.clear();
        SocketIO::connect(address, listener);
        EXPECT_TRUE(listener->log.empty());
        EXPECT_TRUE(until([&] { return !listener->log.empty(); }));
        frames(0.1);
        EXPECT_EQ(listener->log, (Log{"failed"}));
        EXPECT_NE(listener->reason, "");
    }
}

TEST_F(SocketIOTest, MayBeGivenUpWhileConnecting) {
    start();
    // At each moment of the way.
    for (int wait = 0; wait < 30; ++wait) {
        listener->log.clear();
        SocketIO* client = SocketIO::connect("ws://127.0.0.1:" + port, listener);
        std::this_thread::sleep_for(std::chrono::microseconds(wait * 200));
        client->disconnect();
        client->disconnect();
        frames(0.02);
        EXPECT_EQ(listener->log, (Log{"closed"}));
    }
    // Nobody is left to be told, before it is open and after.
    WeakRef<SocketIO> dropped = SocketIO::connect("ws://127.0.0.1:" + port, make<Listener>());
    endFrameObjects();
    EXPECT_TRUE(until([&] { return !dropped; }));
    dropped = open();
    listener = make<Listener>();
    EXPECT_TRUE(until([&] { return !dropped; }));
    SocketIO* watcher = open();
    EXPECT_TRUE(until([&] {
        std::string told = ask(watcher, "told");
        size_t came = 0, left = 0;
        for (size_t at = 0; (at = told.find("came", at)) != told.npos; ++at) ++came;
        for (size_t at = 0; (at = told.find("left", at)) != told.npos; ++at) ++left;
        return came == left + 1;
    }));
}

// A server whose certificate only this test knows.
class SecureSocketIOTest : public SocketIOTest {
protected:
    std::string startSecurely() {
        std::string key = folder.path + "key.pem", certificate = folder.path + "certificates.pem";
        std::string make = "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=localhost "
                           "-addext subjectAltName=DNS:localhost -keyout " +
                           key + " -out " + certificate + " 2>/dev/null";
        EXPECT_EQ(std::system(make.c_str()), 0);
        start({key.c_str(), certificate.c_str()});
        return certificate;
    }
    void expectAnswers() {
        Ref<SocketIO> client = SocketIO::connect("https://localhost:" + port, listener);
        EXPECT_TRUE(until([&] { return client->isOpen(); })) << listener->reason;
        EXPECT_EQ(ask(client, "echo", "secret"), "secret");
    }
};

TEST_F(SecureSocketIOTest, AsksForTheCertificate) {
    setenv("SSL_CERT_FILE", startSecurely().c_str(), 1);
    expectAnswers();

    // The name isn't the one that was certified.
    listener->log.clear();
    SocketIO::connect("https://127.0.0.1:" + port, listener);
    EXPECT_TRUE(until([&] { return !listener->log.empty(); }));
    EXPECT_EQ(listener->log, (Log{"failed"}));
}

TEST_F(SecureSocketIOTest, TrustsWhatTheAppBrought) {
    startSecurely();
    files::setPackage(folder.path);
    expectAnswers();
}

// The end of such a connection has words of its own, which nobody confirms.
TEST_F(SecureSocketIOTest, WhatIsAskedInSecretIsHeardWithoutAnAnswerToo) {
    startSecurely();
    files::setPackage(folder.path);
    std::optional<WebResponse> response;
    for (const char* host : {"127.0.0.1", "localhost"}) {  // the first isn't the one that was certified
        response.reset();
        WebClient::getInstance()->send({.type = WebRequest::Post,
                                        .url = std::string("https://") + host + ":" + port,
                                        .body = std::string(100000, 'a'),
                                        .onResponse = [&](const WebResponse& what) { response = what; }});
        ASSERT_TRUE(until([&] { return Director::get().frame(0), response.has_value(); }));
        EXPECT_EQ(response->isUnanswered, host == std::string("localhost")) << response->error;
    }
}

}  // namespace
