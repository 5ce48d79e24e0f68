#include "tests/Server/sample_server.h"

namespace {

using namespace server;
using Codes = SampleServer;

// What one player turns into a code, another gets by entering it, once.
TEST_F(Codes, GiveAFriendWhatWentIntoThem) {
    struct {
        const char* path;
        Request::Pairs fields;
        const char *type, *what;
        int number, count;
    } cases[] = {
        {"updateCardCode_V2.php", {{"dragonNo", "1035"}}, "Z", "a dragon", 1035, 1},
        {"updateCardCode_V2.php", {{"dragonNo", "3017"}}, "E", "a present's egg", 17, 1},
        {"temple/temple_updateEggPieceCode.php", {{"eggNo", "2"}, {"pieceNo", "3"}}, "P", "a piece", 2, 3},
        {"trade/item_to_code.php",
         {{"itemNo", "53"}, {"saveCnt", "1"}, {"DATA", "{}"}},
         "E",
         "an egg of one's own",
         53,
         1},
    };
    store::save("player", "1001", Json{{"nick", "Ann"}});
    for (auto& [path, fields, type, what, number, count] : cases) {
        std::string code = ask(path, fields, "1001")["cardCode"].string();
        if (code.empty())
            code = ask("trade/item_code_list.php", {}, "1001")["list"].elements().at(0)["itemCode"].string();
        const Json prize = ask("card_code_v2.php", {{"code", code}}, "1002");
        EXPECT_EQ(prize["reward_type"].string(), type) << what;
        EXPECT_EQ(prize["reward"].integer(), number) << what;
        EXPECT_EQ(prize["cnt"].integer(), count) << what;
        for (int isFree : {1, 0})
            EXPECT_EQ(ask("card_code_success_v2.php", {{"code", code}}, "1002")["result"].integer(), isFree);
    }
}

}  // namespace
