#include "server/people.h"
#include "tests/Server/sample_server.h"

namespace {

using namespace server;

// Requests that come again under the same key, since their answer was lost.
class Repeats : public SampleServer {
protected:
    Repeats() { play("{}"); }
    static void play(const char* state) {
        store::save("player", "1001", Json{{"nick", "Mina"}, {"saves", 1}, {"state", state}});
    }
    static std::string sell(const std::string& key, const char* user = "1001") {
        return ask("card_trade/trade_sale.php", {{"key", key}}, user)["code"].string();
    }
};

TEST_F(Repeats, AnswerStaysTheSameAsLongAsSomebodyMayAsk) {
    std::string open = sell("open"), done = sell("done");
    EXPECT_EQ(sell("done"), done);
    EXPECT_NE(sell("done", "1002"), done);
    EXPECT_NE(sell(""), sell(""));
    play(R"({"EXCHANGES":[["open","sale","{}","","sold"]]})");
    for (int i = 0; i < 100; ++i) sell(std::to_string(i));
    EXPECT_EQ(sell("open"), open);
    EXPECT_NE(sell("done"), done);
}

TEST_F(Repeats, NewStateIsTakenEachTime) {
    for (int number = 2; number <= 3; ++number) {
        std::string state = "{\"ITEM\":[" + std::to_string(number) + "]}";
        ask("trade/item_to_code.php",
            {{"key", "a"}, {"itemNo", "3"}, {"saveCnt", std::to_string(number)}, {"DATA", state}}, "1001");
        ask("war/update_user_war_progress.php", {{"key", "b"}, {"amount", "7"}, {"user_data", state}},
            "1001");
        EXPECT_EQ(stateOf("1001").text(), state);
        EXPECT_EQ(store::load("war", "1001")["record"].string(), state);
    }
    EXPECT_EQ(ask("trade/item_code_list.php", {}, "1001")["list"].elements().at(0)["count"].integer(), 1);
    EXPECT_EQ(store::load("war", "1001")["source"].integer(), 7);
    // What the state's own number refuses isn't the exchange's answer.
    server::Request::Pairs old{{"key", "c"}, {"itemNo", "3"}, {"saveCnt", "1"}, {"DATA", "{}"}};
    EXPECT_EQ(ask("trade/item_to_code.php", old, "1001")["r"].integer(), -1);
    old[2].second = "4";
    EXPECT_EQ(ask("trade/item_to_code.php", old, "1001")["r"].integer(), 1);
}

}  // namespace
