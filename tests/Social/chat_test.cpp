#include "Classes/Chat/ChatManager.h"
#include "Classes/Chat/ChatNoticeLayer.h"
#include "Classes/Chat/ChatPopups.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

std::vector<std::string> textsOf(const std::vector<ChatRun>& runs) {
    std::vector<std::string> texts;
    for (const ChatRun& run : runs) texts.push_back(run.text + (run.user ? "*" : ""));
    return texts;
}

using ChatText = RulesTest;

TEST_F(ChatText, TemplatesTakeOnlyWhatFits) {
    const std::vector<ChatValue> values{ChatUser{"Ann"}, int64_t{7}, 2.5, std::string("%n%s")};
    struct {
        const char* pattern;
        std::vector<std::string> runs;
    } const cases[] = {
        {"|%1$s| has %2$d eggs.", {"Ann*", " has 7 eggs."}},
        {"Sad fields: %4$s, %2$d", {"Sad fields: %n%s, 7"}},
        {"{#ff0000}%1$s", {"Ann*"}},
        {"100% sure", {}},
        {"%0$s", {}},
        {"%5$s", {}},
        {"%1$d", {}},
        {"%2$s", {}},
    };
    for (auto& [pattern, runs] : cases) EXPECT_EQ(textsOf(stringMaker(pattern, values)), runs) << pattern;
    EXPECT_EQ(stringMaker("{#ff0001}%1$s", values)[0].color, (Color{255, 0, 1}));
}

class Chat : public GameTest {
protected:
    void SetUp() override {
        server::reply("chat/join", R"({"name":"channel","args":"en_12"})");
        server::reply("chat/msg", R"({"name":"msg","args":)" + said("whisper", 500, "heard") + "}");
        start({.drawing = false});
        giveDragon(3);
        Screens::openWindow("ChatLayer");
        see("12ch");
    }
    void hear(const std::string& event, const std::string& args, const char* text) {
        server::tell("{\"name\":\"" + event + "\",\"args\":" + args + "}");
        see(text);
    }
    static std::string said(const char* type, int userNo, const std::string& text) {
        return "{\"type\":\"" + std::string(type) +
               "\",\"nickname\":\"Ann\",\"userno\":" + std::to_string(userNo) + ",\"msg\":\"" + text + "\"}";
    }
};

TEST_F(Chat, LinesAreKeptByTheirKinds) {
    hear("msg", said("whisper", 500, "psst"), " -> psst");
    hear("msg", said("whisper", GameManager::getInstance()->getUserNo(), "yes?"), " <- yes?");
    hear("msg", said("global", 9, "news"), " : news");
    hear("msg", said("global", 500, R"(hi\n[Bob] : it's me)"),
         " : hi [Bob] : it's me");  // one line, one speaker
    hear("msg", said("global", 500, "&lt;lightgreen&gt;Notice: bring eggs"), "<lightgreen&gt;Notice");
    for (int i = 0; i <= ChatManager::lineLimit; ++i)
        server::tell(R"({"name":"msg","args":)" + said("global", 10, "line " + std::to_string(i)) + "}");
    see(" : line 30");
    std::map<MessageType, int> count;
    for (auto& line : ChatManager::getInstance()->getLines()) ++count[line->type];
    EXPECT_EQ(count[MessageType::Normal], ChatManager::lineLimit);
    EXPECT_EQ(count[MessageType::Whisper], 2);
    tap("Everybody");
    gone("line 30");
    see("psst");
    hear("notice", R"({"type":"notice","id":4,"data":[],"msg":"We close at noon"})", "We close at noon");
}

TEST_F(Chat, NoticesFillTheTemplatesOfThePlayersFile) {
    ASSERT_TRUE(db::exec("test", "CREATE TABLE info_chat_message_v2 (message_no INTEGER, content TEXT)"));
    ASSERT_TRUE(
        db::exec("test", "INSERT INTO info_chat_message_v2 VALUES (4, '%1$s| has hatched %2$d eggs')"));
    hear("notice", R"({"type":"system","id":4,"data":[{"type":"STRING","value":"Ann","userno":500},3]})",
         " has hatched 3 eggs");
    tap("Ann");
    see("Report");
}

TEST_F(Chat, WhispersGoToWhoWasTapped) {
    hear("msg", said("global", 500, "hello"), "[Ann]");
    tap("[Ann]");
    settle();
    tap({400, 247});  // the first of two: whisper
    gone("Report");
    hear("err", R"({"type":"CHANNEL_MAX"})", "channel is full");
    tap(Point{450, 400});
    type("psst\n");
    see("heard");
    EXPECT_EQ(server::requests("chat/msg").back().body,
              R"({"name":"msg","args":{"type":"whisper","to":"Ann","msg":"psst"}})");
}

TEST_F(Chat, WhoSpeaksCanBeAskedForFriendship) {
    requestFriend(windowHost(), {"Ann", 500});
    see("There is no such player.");
    tap("OK");
    server::reply("game_social/request_friend.hb", R"({"rs":7})");
    requestFriend(windowHost(), {"Ann", 500});
    see("That didn't work.");
}

TEST_F(Chat, ALostConnectionIsMadeAnew) {
    hear("err", R"({"type":"DISCONNECT"})", "Reconnect");
    tap("Reconnect");
    see("12ch");
    EXPECT_EQ(server::requests("chat/join").size(), 2u);
    EXPECT_THAT(server::requests("chat/join").back().body, testing::HasSubstr("en_12"));
}

TEST_F(Chat, NoticesRunAlongTheTop) {
    ChatNoticeLayer::show("The first");
    ChatNoticeLayer::show("The second");
    see("The first");
    advance(11);
    EXPECT_FALSE(isSeen("The first"));
    see("The second");
    advance(11);
    EXPECT_FALSE(isSeen("The second"));
}

}  // namespace
