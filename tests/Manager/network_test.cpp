#include "Classes/Manager/NetworkManager.h"

#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/WebClient.h"
#include "desktop/phone.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "engine/scene/scene.h"
#include "server/server.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <netinet/in.h>
#include <thread>
#include <unistd.h>

namespace {

class Network : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(server::start(folder.path + "server/"));
        ASSERT_TRUE(phone::start({.folder = folder.path,
                                  .market = "TAIWAN_GOOGLE",
                                  .versionCode = 500,
                                  .server = server::address(),
                                  .drawing = false}));
        screenHooks.notice = [this](const char* key) { log.push_back(key); };
    }
    ~Network() override { server::stop(); }

    void ask(const std::string& path, Params params = {}, bool showLoading = false, bool showError = true) {
        NetworkManager::getInstance()->loadJson(
            path, std::move(params),
            [this, path](const Reply& reply) {
                log.push_back(path + (reply.isReadable() ? " says " + reply.text("msg") : " mumbles"));
                frames.push_back(Director::get().frameNumber());
            },
            {.failed = [this, path] { log.push_back(path + " failed"); },
             .loading = showLoading,
             .says = showError});
    }
    void report(const std::string& path, Params params = {}) {
        NetworkManager::getInstance()->loadJson(path, std::move(params),
                                                [this](const Reply&) { log.push_back("heard"); },
                                                {.failed = [this] { log.push_back("failed"); },
                                                 .loading = false,
                                                 .says = false,
                                                 .wanted = Wanted::Nothing});
    }
    void waitFor(size_t lines) {
        for (int i = 0; i < 2000 && log.size() < lines; ++i) {
            Director::get().frame(1.0 / 60);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        ASSERT_EQ(log.size(), lines);
    }
    using Log = std::vector<std::string>;

    TestFolder folder;
    Log log;
    std::vector<unsigned> frames;
};

TEST_F(Network, FormCarriesTheCommonFieldsLast) {
    GameManager::getInstance()->setUserNo(42);
    server::reply("a.php", R"({"msg":"hi"})");
    ask("a.php", {{"lang", "xx"}, {"note", "50% & more + 용"}, {"page", Raw{"a%2Fb"}}});
    waitFor(1);
    EXPECT_EQ(log[0], "a.php says hi");
    auto request = server::requests("a.php").at(0);
    EXPECT_TRUE(request.body.starts_with("note=50%25 %26 more %2B 용&page=a%2Fb&")) << request.body;
    EXPECT_TRUE(request.body.ends_with("&user_no=42&version=500&lang=tw&device=android&TYPE=TAIWAN_GOOGLE"));
}

TEST_F(Network, AnswersComeInTheOrderOfAskingOneAFrame) {
    server::reply("slow.php", {.body = R"({"msg":"1"})", .delay = 0.2});
    server::reply("fast.php", R"({"msg":"2"})");
    ask("slow.php");
    ask("fast.php");
    ask("fast.php");
    waitFor(3);
    EXPECT_EQ(log, (Log{"slow.php says 1", "fast.php says 2", "fast.php says 2"}));
    EXPECT_LT(frames[0], frames[1]);
    EXPECT_LT(frames[1], frames[2]);
}

TEST_F(Network, EndlessReplyHasFailed) {
    server::reply("long.php", std::string(WebClient::longestReply + 1, ' ') + "{}");
    server::reply("short.php", std::string(1 << 20, ' ') + "{}");
    ask("long.php", {}, false, false);
    ask("short.php");
    waitFor(2);
    EXPECT_EQ(log, (Log{"long.php failed", "short.php says "}));
}

TEST_F(Network, EveryFailureIsToldOnce) {
    server::reply("500.php", {.body = "{}", .status = 500});
    server::reply("204.php", {.body = "", .status = 204});
    server::reply("cut.php", {.cut = true});
    server::reply("empty.php", "");
    server::reply("text.php", "<html>");
    for (const char* path : {"500.php", "204.php", "cut.php"}) ask(path);
    waitFor(6);
    EXPECT_EQ(log, (Log{"500.php failed", "networkError", "204.php failed", "networkError", "cut.php failed",
                        "networkError"}));
    log.clear();
    ask("http://127.0.0.1:1/nobody", {}, false, false);
    ask("empty.php");
    ask("text.php");
    waitFor(3);
    EXPECT_EQ(log, (Log{"http://127.0.0.1:1/nobody failed", "empty.php mumbles", "text.php mumbles"}));
}

TEST_F(Network, WhatWasSentWholeIsHeardWithoutAnAnswer) {
    server::reply("500.php", {.body = "{}", .status = 500});
    server::reply("cut.php", {.cut = true});
    for (const char* path : {"500.php", "cut.php", "http://127.0.0.1:1/nobody"}) report(path);
    waitFor(3);
    EXPECT_EQ(log, (Log{"failed", "heard", "failed"}));
}

// What has left this device hasn't always reached the other when the connection dies.
TEST_F(Network, WhatIsLostOnTheWayIsNotHeard) {
    int door = socket(AF_INET, SOCK_STREAM, 0), little = 1;
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    setsockopt(door, SOL_SOCKET, SO_RCVBUF, &little, sizeof little);
    ASSERT_EQ(bind(door, reinterpret_cast<sockaddr*>(&place), size), 0);
    ASSERT_EQ(listen(door, 1), 0);
    getsockname(door, reinterpret_cast<sockaddr*>(&place), &size);
    std::thread stranger([door] {
        int guest = accept(door, nullptr, nullptr);
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        close(guest);
    });
    report(format("http://127.0.0.1:%d/", ntohs(place.sin_port)), {{"words", std::string(300000, 'a')}});
    waitFor(1);
    stranger.join();
    close(door);
    EXPECT_EQ(log, Log{"failed"});
}

TEST_F(Network, EachRequestTakesItsOwnBusyLayerAway) {
    std::vector<Ref<Node>> layers;
    screenHooks.showLoading = [&] {
        layers.emplace_back(Director::get().running()->add(Node::create()));
        return layers.back().get();
    };
    server::reply("a.php", "{}");
    ask("a.php", {}, true);
    ask("a.php", {}, true);
    waitFor(1);
    EXPECT_FALSE(layers.at(0)->getParent());
    EXPECT_TRUE(layers.at(1)->getParent());
    Director::get().replace(Scene::create());  // takes the second one with it
    layers.clear();
    waitFor(2);
}

TEST_F(Network, DownloadIsWholeOrNotThere) {
    std::string pack(3000000, 'p');
    server::reply("pack/7.zip", pack);
    server::reply("gone.zip", {.body = "an error page", .status = 404});
    server::reply("half.zip", {.body = "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf", .raw = true});
    float percent = -1;
    auto get = [&](const std::string& path) {
        NetworkManager::getInstance()->downloadResource(
            server::address() + path, [&](const std::string& root) { log.push_back(root); },
            [&] { log.push_back("failed"); }, [&](float now) { percent = now; });
    };
    for (const char* path : {"pack/7.zip", "gone.zip", "half.zip", "pack/", "pack/.."}) get(path);
    waitFor(5);
    std::string root = log[0];
    EXPECT_EQ(files::read(root + "7.zip"), pack);
    EXPECT_EQ(log, (Log{root, "failed", "failed", "failed", "failed"}));
    EXPECT_FALSE(files::exists(root + "gone.zip"));
    EXPECT_FALSE(files::exists(root + "half.zip"));
    EXPECT_FALSE(files::exists(root + "half.zip.part"));
    EXPECT_GE(percent, 0);
}

TEST(Replies, NeverFail) {
    Reply reply = Reply::parse(
        R"({"n":5,"s":"12","big":5000000000,"no":null,"list":[1,"2",{"a":3}],"on":true,"half":0.5})");
    EXPECT_EQ(reply.integer("n"), 5);
    EXPECT_EQ(reply.integer("s"), 12);
    EXPECT_EQ(reply.integer("big"), 2147483647);
    EXPECT_EQ(reply.integer("no", -1), -1);
    EXPECT_EQ(reply.integer("list", -1), -1);
    EXPECT_EQ(reply.text("n"), "5");
    EXPECT_EQ(reply.real("half"), 0.5);
    EXPECT_TRUE(reply.flag("on"));
    int sum = 0;
    for (Reply part : reply["list"]) sum += part.asInteger() + part.integer("a");
    EXPECT_EQ(sum, 6);
    EXPECT_EQ(reply["list"][9]["x"].text("y", "none"), "none");
    EXPECT_FALSE(Reply::parse("").isReadable());
    EXPECT_FALSE(Reply::parse(std::string(1000000, '[')).isReadable());
}

}  // namespace
