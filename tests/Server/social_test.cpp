#include "server/people.h"
#include "tests/Server/sample_server.h"

#include <gmock/gmock.h>

namespace {

using namespace server;

class Circle : public SampleServer {
protected:
    static Json ask(const char* user, const std::string& path, Request::Pairs fields = {}) {
        return SampleServer::ask("social/" + path + ".php", std::move(fields), user);
    }
    static std::vector<Json> friends(const char* user) {
        return ask(user, "friend_list", {{"status", "2"}})["friends"].elements();
    }
};

TEST_F(Circle, TwoPlayersMeet) {
    constexpr auto ann = "1001", ben = "1002";
    store::save("player", ann, Json{{"nick", "Ann"}});
    store::save("player", ben, Json{{"nick", "Ben"}, {"state", R"({"DRAGONS":[[17,100,1]]})"}});
    store::save("nickname", "Ben", Json{{"player", 1002}});
    const Json found =
        ask(ann, "user_list", {{"mod", "search"}, {"code", "Ben"}})["friends"].elements().at(0);
    EXPECT_EQ(found["d_no"].integer(), 17);
    std::string code = found["user_code"].string();
    EXPECT_EQ(byCode(code)->no, 1002);

    EXPECT_EQ(ask(ann, "add_friend", {{"code", code}})["r"].integer(), 1);
    EXPECT_EQ(friends(ann).size(), 10u) << "not before Ben agrees";
    std::string anns;
    for (const Json& row : ask(ben, "friend_list", {{"status", "0"}})["friends"].elements())
        if (row["name"].string() == "Ann") anns = row["user_code"].string();
    EXPECT_EQ(ask(ben, "accept_friend", {{"code", anns}})["r"].integer(), 1);
    EXPECT_EQ(friends(ann).at(0)["name"].string(), "Ben");

    EXPECT_EQ(ask(ann, "send_gift", {{"code", code}, {"element", "5"}})["result"].integer(), 1);
    EXPECT_EQ(ask(ann, "send_gift", {{"code", code}, {"element", "5"}})["result"].integer(), 0)
        << "one a day";
    EXPECT_EQ(ask(ben, "accept_gift", {{"code", anns}})["item"]["no"].integer(), 84);
    EXPECT_TRUE(ask(ben, "accept_gift", {{"code", anns}})["item"].isNull());

    ask(ben, "delete_friend", {{"code", anns}});
    EXPECT_EQ(friends(ann).size(), 10u);
}

TEST_F(Circle, PeopleAgreeAfterAWhile) {
    setTime(1'600'000'000);
    std::string code = people()[1].code;
    ask("1", "add_friend", {{"code", code}});
    EXPECT_EQ(friends("1").size(), 10u);
    setTime(1'600'000'030);
    const Json first = friends("1").at(0);
    EXPECT_EQ(first["user_code"].string(), code);
    EXPECT_EQ(first["gift_yn"].integer(), 1);

    // A stone welcomes each new friend, but not the same one again.
    ask("1", "accept_gift", {{"code", code}});
    ask("1", "delete_friend", {{"code", code}});
    ask("1", "add_friend", {{"code", code}});
    setTime(1'600'000'060);
    const Json again = friends("1").at(0);
    EXPECT_EQ(again["user_code"].string(), code);
    EXPECT_EQ(again["gift_yn"].integer(), 0);
}

}  // namespace
