#include "engine/base/post.h"
#include "engine/net/socket_io.h"
#include "server/route.h"
#include "server/store.h"
#include "tests/support/folder.h"

#include <curl/curl.h>
#include <gmock/gmock.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <future>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using server::Json;
using testing::ElementsAre;
using testing::Pair;

struct Answer {
    CURLcode result = CURLE_OK;
    long status = 0;
    std::string headers, body;
};

size_t append(char* data, size_t size, size_t count, void* to) {
    static_cast<std::string*>(to)->append(data, size * count);
    return size * count;
}

Answer ask(const std::string& path, const std::string* form = nullptr) {
    Answer answer;
    CURL* curl = curl_easy_init();
    curl_easy_setopt(curl, CURLOPT_URL, (server::address() + path).c_str());
    curl_easy_setopt(curl, CURLOPT_TIMEOUT, 20L);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, append);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &answer.body);
    curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, append);
    curl_easy_setopt(curl, CURLOPT_HEADERDATA, &answer.headers);
    if (form) {
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, form->data());
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(form->size()));
    }
    answer.result = curl_easy_perform(curl);
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &answer.status);
    curl_easy_cleanup(curl);
    return answer;
}
Answer post(const std::string& path, const std::string& form) { return ask(path, &form); }

class ServerTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(server::start(folder.path)); }
    void TearDown() override { server::stop(); }

    TestFolder folder;
};

TEST_F(ServerTest, ReadsFormsAsTheyAreSent) {
    server::reply("guild/join.php", R"({"rs":1})");
    // Most callers escape nothing; some escape what would end their value.
    Answer answer =
        post("guild/join.php?mod=ask", "name=Tom %26 Jo%2B&rate=100%&text=a=b&empty=&bare&no=1&no=2");
    EXPECT_EQ(answer.status, 200);
    EXPECT_EQ(answer.body, R"({"rs":1})");
    auto asked = server::requests("guild/join.php");
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_THAT(asked[0].fields, ElementsAre(Pair("mod", "ask"), Pair("name", "Tom & Jo+"),
                                             Pair("rate", "100%"), Pair("text", "a=b"), Pair("empty", ""),
                                             Pair("bare", ""), Pair("no", "1"), Pair("no", "2")));
    EXPECT_EQ(asked[0]["no"], "2");
    EXPECT_FALSE(asked[0].has("nick"));
}

TEST_F(ServerTest, TakesAndGivesManyMegabytes) {
    std::string state = "DATA=" + std::string(9 << 20, 'x'), pack(9 << 20, '\0');
    for (size_t i = 0; i < pack.size(); i += 999) pack[i] = static_cast<char>(i);
    server::reply("packs/3.zip", pack);
    Answer upload = post("nobody.php", state);
    EXPECT_EQ(upload.status, 404);                                    // nobody answers this path
    EXPECT_THAT(upload.headers, testing::HasSubstr("100 Continue"));  // or the client waits a second
    EXPECT_TRUE(server::requests("nobody.php").at(0)["DATA"] == state.substr(5));
    EXPECT_TRUE(ask("packs/3.zip").body == pack);
}

TEST_F(ServerTest, PlaysFaults) {
    struct {
        server::Reply reply;
        CURLcode result;
        long status;
    } cases[] = {
        {{.body = "busy", .status = 503}, CURLE_OK, 503},
        {{.cut = true}, CURLE_GOT_NOTHING, 0},
        {{.body = "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\n{\"r\"", .raw = true},
         CURLE_PARTIAL_FILE,
         200},
    };
    server::reply("trade_list.php", "always");
    for (auto& fault : cases) {
        fault.reply.once = true;
        server::reply("trade_list.php", fault.reply);
    }
    for (auto& fault : cases) {
        Answer answer = ask("trade_list.php");
        EXPECT_EQ(answer.result, fault.result);
        EXPECT_EQ(answer.status, fault.status);
    }
    EXPECT_EQ(ask("trade_list.php").body, "always");
}

TEST_F(ServerTest, HoldsADelayedReplyUntilItsTime) {
    server::setTime(1000);
    server::reply("raid/list.php", {.body = "late", .delay = 3600});
    auto answer = std::async(std::launch::async, [] { return ask("raid/list.php").body; });
    while (server::held() == 0) std::this_thread::yield();
    server::setTime(4599);
    EXPECT_EQ(answer.wait_for(std::chrono::milliseconds(50)), std::future_status::timeout);
    EXPECT_EQ(server::held(), 1);
    server::setTime(4600);
    EXPECT_EQ(server::held(), 0);
    EXPECT_EQ(answer.get(), "late");
}

TEST_F(ServerTest, OnlyWhoKnowsTheAddressIsAnswered) {
    std::string root = server::address(), secret = root.substr(root.find('/', strlen("http://")) + 1);
    server::reply("list.php", "the player's");
    EXPECT_EQ(ask("list.php").body, "the player's");
    for (const std::string& path : {std::string("../list.php"), "../0" + secret + "list.php"})
        EXPECT_EQ(ask(path).status, 404);
    Answer upload = post("../list.php", std::string(2 << 20, 'x'));
    EXPECT_EQ(upload.status, 404);
    EXPECT_THAT(upload.headers, testing::Not(testing::HasSubstr("100 Continue"))) << "nor listened to";
}

// Writes down what the chat tells it.
class Chatter : public SocketIO::Delegate {
public:
    bool init() { return true; }
    void onConnect(SocketIO* client) override {
        for (std::string event : {"channel", "msg"})
            client->on(event, [this, event](const std::string& text) { log.push_back(event + " " + text); });
        client->emit("join", R"({"name":"join","args":{"nickname":"Tom"}})");
    }
    void onClose(SocketIO*) override { log.push_back("closed"); }
    void onError(SocketIO*, const std::string& why) override { log.push_back("failed: " + why); }

    std::vector<std::string> log;
};

TEST_F(ServerTest, TalksWithTheChat) {
    constexpr auto welcome = R"({"name":"channel","args":"en_1"})", hello = R"({"name":"msg","args":{}})";
    server::reply("chat/join", welcome);
    server::reply("chat/leave", {.cut = true});
    server::reply("chat/disconnect", "");
    Ref<Chatter> tom = make<Chatter>(), ann = make<Chatter>();
    auto waitFor = [](Chatter* chatter, size_t lines) {
        for (int i = 0; i < 5000 && chatter->log.size() < lines; ++i) {
            runPosted();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };
    Ref<SocketIO> client = SocketIO::connect(server::address(), tom);
    waitFor(tom, 1);
    SocketIO::connect(server::address(), ann);
    waitFor(ann, 1);
    server::tell(hello);
    for (auto& chatter : {tom, ann}) {
        waitFor(chatter, 2);
        EXPECT_THAT(chatter->log,
                    ElementsAre(std::string("channel ") + welcome, std::string("msg ") + hello));
    }
    auto joined = server::requests("chat/join");
    ASSERT_EQ(joined.size(), 2u);
    EXPECT_EQ(Json::parse(joined[0].body)["args"]["nickname"].string(), "Tom");

    client->emit("leave", "");
    waitFor(tom, 3);
    EXPECT_EQ(tom->log.back(), "closed");
    server::tell("{}", std::atoi(joined[0]["client"].c_str()));  // nobody there any more
    server::tell(hello, std::atoi(joined[1]["client"].c_str()));
    waitFor(ann, 3);
    EXPECT_EQ(ann->log.back(), std::string("msg ") + hello);
    EXPECT_EQ(server::requests("chat/disconnect").size(), 1u);
}

TEST_F(ServerTest, SampleWorldAnswersTheStart) {
    server::setTime(1400000000);
    Json reply = Json::parse(post("data_set_v2.php", "update=&res_ver=0").body);
    EXPECT_EQ(reply["result"].integer(), 1);
    EXPECT_EQ(reply["currentTime"].string(), "1400000000");
}

TEST_F(ServerTest, PlayerIsMadeOnceAlsoWhenTheAnswerGotLost) {
    for (std::string path : {"signup.php", "account/signup_chn.php"}) {
        std::string mina = "ID=mina&id=mina&PW=a&pw=a&NICK=" + path + "&nick=" + path;
        server::reply(path, {.lost = true, .once = true});
        EXPECT_EQ(post(path, mina).result, CURLE_GOT_NOTHING);
        Json made = Json::parse(post(path, mina).body);
        EXPECT_EQ(made["result"].integer(), 1);
        EXPECT_EQ(made["Nick"].string(), path);
        EXPECT_NE(Json::parse(post(path, mina + "&PW=b&pw=b").body)["result"].integer(), 1)
            << "somebody else";
    }
    EXPECT_EQ(server::store::names("player").size(), 2u);
}

TEST_F(ServerTest, NobodyTakesTheNameOfSomebodyInTheSampleWorld) {
    EXPECT_NE(Json::parse(post("signup.php", "ID=a&PW=a&NICK=Juniper").body)["result"].integer(), 1);
    EXPECT_EQ(Json::parse(post("signup.php", "ID=a&PW=a&NICK=Juniper2").body)["result"].integer(), 1);
}

// Two devices share a player: "A b,c" uploads the next state from A, with what has moved since. "!" means
// that the answer is lost; "count" leaves a number out.
TEST_F(ServerTest, OnlyTheDeviceThatSignedInLastGoesOn) {
    const struct {
        std::vector<std::string> steps;
        int last;
    } cases[] = {
        {{"A b", "A c"}, 1},
        {{"A b", "A! c", "A! c,d", "A c,e", "A f"}, 1},
        {{"A b", "A!", "A c"}, 1},
        {{"A b", "B in", "A c"}, -1},
        {{"A b", "B in", "A"}, -1},
        {{"A b", "B in", "B!", "A c"}, -1},
        {{"A b", "B in", "A c", "B! d", "B d", "B e"}, 1},
        {{"A b", "B in", "B!", "B c", "A in", "A d"}, 1},
        {{"A b", "A count", "A c"}, 1},
        {{"A b", "A! count", "A! count", "A c", "A d"}, 1},
        {{"A b", "A! count", "A count", "A c", "A d"}, 1},
        {{"A b", "A count", "B in", "A c"}, -1},
    };
    int no = 0;
    for (auto& [steps, last] : cases) {
        std::string name = "n" + std::to_string(++no), account = "PW=a&ID=" + name + "&NICK=" + name;
        std::string user = "user_no=" + Json::parse(post("signup.php", account).body)["NO"].string();
        std::map<char, int64_t> counts;  // what each device knows
        int64_t answer = 0;
        for (const std::string& step : steps) {
            int64_t& count = counts[step[0]];
            if (step.ends_with(" in")) {
                count = Json::parse(post("login_v3.php", account).body)["save_cnt"].integer();
                continue;
            }
            std::string path = "save_count.php", form = user, log;
            if (!step.ends_with(" count")) {
                for (char move : step.substr(1))
                    if (move >= 'a') log += (log.empty() ? "[\"" : ",[\"") + std::string(1, move) + "\"]";
                path = "upload_data_v4.php";
                form += "&saveCnt=" + std::to_string(count + 1) + "&DATA={}&LOGS2={\"LOGS2\":[" + log + "]}";
            }
            answer = Json::parse(post(path, form).body)["r"].integer();
            if (answer == 1 && step.find('!') == step.npos) ++count;
        }
        EXPECT_EQ(answer, last) << testing::PrintToString(steps);
    }
}

TEST_F(ServerTest, KeepsPlayersWhateverTheirName) {
    std::vector<std::string> names{"..", "../../escape", "a/b", "A%2fB", "Zoë+1@mail", "a.b"};
    std::sort(names.begin(), names.end());
    for (auto& name : names)
        server::store::save("player", name, Json{{"nick", name}, {"friends", Json::list({1, 2.5})}});
    EXPECT_EQ(server::store::names("player"), names);
    for (auto& name : names) EXPECT_EQ(server::store::load("player", name)["nick"].string(), name);
    for (auto& file : std::filesystem::recursive_directory_iterator(folder.path))
        if (file.is_regular_file()) EXPECT_EQ(file.path().parent_path(), folder.path + "player");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path + "player"), {}),
              static_cast<long>(names.size()));

    server::store::remove("player", "a/b");
    EXPECT_TRUE(server::store::load("player", "a/b").isNull());
}

TEST(Store, StepHappensAsAWholeOrNotAtAll) {
    TestFolder folder;
    server::store::open(folder.path);
    const std::vector<std::string> names{"a", "b", "c", "d", "e"};
    auto saveAll = [&](int number) {
        server::store::Step step;
        for (auto& name : names) server::store::save("test", name, Json(number));
        server::store::save("test", std::string(number ? 3 : 300, 'x'), Json(number));  // too long for a file
        return step.commit();
    };
    auto values = [&] {
        std::set<int64_t> values;
        for (auto& name : names) values.insert(server::store::load("test", name).integer());
        return values;
    };
    ASSERT_TRUE(saveAll(1));
    EXPECT_FALSE(saveAll(0));
    EXPECT_THAT(values(), ElementsAre(1));
    for (int round = 0; round < 30; ++round) {
        pid_t writer = fork();
        if (writer == 0)
            for (int number = 1;; ++number) (void)saveAll(number);
        usleep(static_cast<useconds_t>(5000 + round * 77));
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        server::store::open(folder.path);
        EXPECT_EQ(values().size(), 1u) << round;
    }
}

TEST(JsonTest, TemporaryValuesCanBeLoopedOver) {
    std::vector<int64_t> found;
    auto make = [] { return Json::parse(R"({"list":[1,2,3],"object":{"a":4}})"); };
    for (const Json& number : make()["list"].elements()) found.push_back(number.integer());
    for (auto& [name, number] : make()["object"].members()) found.push_back(number.integer());
    EXPECT_THAT(found, ElementsAre(1, 2, 3, 4));
}

TEST(JsonTest, ReadsWhatItWrites) {
    constexpr auto text = R"({"a":[1,-2.5,true,null,"\u0000\"é"],"b":{"c":9007199254740993},"d":[],"e":{}})";
    EXPECT_EQ(Json::parse(text).text(), text);
    for (std::string broken : {"", "{", "[1,]", "{\"a\":1} x", "nothing"})
        EXPECT_TRUE(Json::parse(broken).isNull()) << broken;
    EXPECT_TRUE(Json::parse(std::string(1 << 20, '[')).isNull());
}

}  // namespace
