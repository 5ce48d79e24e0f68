#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Market/CardTrades.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/Reward.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/ItemCode.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/StateSender.h"
#include "engine/files/settings.h"
#include "server/server.h"
#include "tests/support/game.h"
#include "tests/support/sample_world.h"

#include <gmock/gmock.h>

namespace {

class Prices : public SampleWorld {};

// What was paid comes back as it was: no event doubles it, and nothing is new about it.
TEST_F(Prices, AreCheckedAndComeBackAsTheyWere) {
    constexpr int drink = 17, potion = 15, card = 12, ring = 57;
    const std::vector<Reward> prices{
        {Reward::Gold, 0, 700},  {Reward::Diamonds, 0, 5},  {Reward::Item, drink, 2}, {Reward::Egg, 3, 1},
        {Reward::Card, card, 1}, {Reward::Item, potion, 1}, {Reward::Item, ring, 2}};
    for (Reward price : prices) {
        SCOPED_TRACE(price.typeName());
        EXPECT_EQ(Reward::of(price.typeName(), price.no, price.amount).kind, price.kind);
        ASSERT_TRUE(price.give());
        auto before = DBManager::getUserDataJson();
        GameManager::getInstance()->goldAndExpMultiplier = 2;
        EXPECT_TRUE(price.pay());
        EXPECT_NE(DBManager::getUserDataJson(), before);
        EXPECT_TRUE(price.payBack());
        GameManager::getInstance()->goldAndExpMultiplier = 1;
        EXPECT_EQ(DBManager::getUserDataJson(), before);
        price.amount = INT32_MAX;
        EXPECT_FALSE(price.pay());
        EXPECT_EQ(DBManager::getUserDataJson(), before);
    }
}

// Sells the cards 12 and 40 for another.
class Exchanges : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
        for (int card : {12, 40}) ASSERT_TRUE(Card::updateUserCard(card, 1));
    }
    void sell() {
        trades::selling.begin(windowHost(),
                              {.price = {{Reward::Card, 12}, {Reward::Card, 40}},
                               .form = {{"card_sale", "|12|40|"}, {"card_want", "3"}}},
                              [this](const Exchange::End& end) { ends.push_back(end.answer); });
        settle();
    }
    void visitVillage() {
        Screens::open("Worldmap");
        settle();
    }
    static size_t cards() { return Card::getUserCards().size(); }

    std::vector<Exchange::Answer> ends;
};

TEST_F(Exchanges, ArriveOnceAfterALostAnswer) {
    server::reply("card_trade/trade_sale.php", {.lost = true, .once = true});
    sell();
    EXPECT_EQ(ends, std::vector{Exchange::Waits});
    EXPECT_EQ(cards(), 0u);
    EXPECT_TRUE(trades::selling.isOpen());
    see("We'll go on as soon as there is a connection");
    tap("OK");

    visitVillage();
    see("on the market now");
    EXPECT_FALSE(trades::selling.isOpen());
    auto asked = server::requests("card_trade/trade_sale.php");
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(asked[0]["key"], asked[1]["key"]);
    EXPECT_EQ(asked[1]["card_sale"], "|12|40|");
    std::string code = Card::getUserCardTrade();
    EXPECT_EQ(std::count(code.begin(), code.end(), '|'), 1);
}

// "Please try again" must not mean a second one.
TEST_F(Exchanges, AreTheSameWhenAskedForAgainWithoutAPrice) {
    server::reply("card_trade/trade_sale_cancel.php", {.lost = true, .once = true});
    for (const char* code : {"a", "a", "a"}) {
        trades::cancelling.begin(windowHost(), {.form = {{"card_code", code}}}, [](const Exchange::End&) {});
        settle();
    }
    auto asked = server::requests("card_trade/trade_sale_cancel.php");
    ASSERT_EQ(asked.size(), 3u);
    EXPECT_EQ(asked[0]["key"], asked[1]["key"]);
    EXPECT_NE(asked[1]["key"], asked[2]["key"]);
}

TEST_F(Exchanges, WithoutAPriceWaitUntilTheyCanBeSaved) {
    constexpr auto path = "card_trade/trade_sale_cancel.php";
    server::reply("upload_data_v4.php", {.status = 500});
    for (int tries = 1; tries <= 2; ++tries) {
        trades::cancelling.begin(windowHost(), {.form = {{"card_code", "a"}}},
                                 [this](const Exchange::End& end) { ends.push_back(end.answer); });
        settle();
        EXPECT_EQ(ends, std::vector(tries, Exchange::Waits));
        EXPECT_TRUE(server::requests(path).empty());
        tap("OK");
    }
    server::replyAsUsual("upload_data_v4.php");
    visitVillage();
    EXPECT_EQ(server::requests(path).size(), 1u);
}

TEST_F(Exchanges, ReachTheirWindowAlsoWhenTheyAreAskedForMeanwhile) {
    server::reply("card_trade/trade_sale.php", {.body = R"({"result":1,"code":"A1"})", .delay = 5});
    trades::selling.begin(windowHost(), {.price = {{Reward::Card, 12}}, .form = {{"card_sale", "|12|"}}},
                          [this](const Exchange::End& end) { ends.push_back(end.answer); });
    advance(1);
    Exchange::settle();
    advance(6);
    EXPECT_EQ(ends, std::vector{Exchange::Done});
    EXPECT_EQ(server::requests("card_trade/trade_sale.php").size(), 1u);
}

TEST_F(Exchanges, ReturnThePriceOnlyWhenTheServerSaysNo) {
    server::reply("card_trade/trade_sale.php", "<html>Bad gateway</html>");
    sell();
    tap("OK");
    EXPECT_EQ(cards(), 0u);
    server::reply("card_trade/trade_sale.php", R"({"result":0})");
    visitVillage();
    EXPECT_EQ(cards(), 2u);
    EXPECT_FALSE(trades::selling.isOpen());

    server::reply("upload_data_v4.php", {.status = 500});
    sell();
    EXPECT_EQ(ends, (std::vector{Exchange::Waits, Exchange::Off}));
    EXPECT_EQ(cards(), 2u);
    EXPECT_EQ(server::requests("card_trade/trade_sale.php").size(), 2u);
}

// Such an answer ends the game's time with this server. It isn't asked for again after that.
TEST_F(Exchanges, TakeNothingForANoThatNobodyKnows) {
    constexpr auto path = "trade/item_to_code.php";
    constexpr int egg = 3;
    ASSERT_TRUE(Item::updateUserItem(ItemType::Egg, egg, 1, "test") && UserStatus::updateCash(codePrice));
    int diamonds = UserStatus::getCash();
    server::reply(path, R"({"r":-7})");
    for (int keys : {1, 0}) {
        settings::set("keys", keys);
        requestItemToCode(Scrambled(egg).stored());
        see(text("dataSaveFailed"));
        tap(text("ok"));
        see("intro/intro_text");
        StateSender::forget();
        visitVillage();
        gone(text("dataSaveFailed"));
        EXPECT_EQ(Item::getMyItemEggCnt(egg), 1);
        EXPECT_EQ(UserStatus::getCash(), diamonds);
    }
    EXPECT_EQ(server::requests(path).size(), 2u);
}

// --- a server that doesn't know a repeat -----------------------------------------------------------------

class PlainExchanges : public Exchanges {
protected:
    void SetUp() override {
        server::setPlain(true);
        Exchanges::SetUp();
    }
};

TEST_F(PlainExchanges, TakeNothingBeforeTheYes) {
    constexpr auto path = "card_trade/trade_sale.php";
    server::reply(path, {.lost = true, .once = true});
    for (const char* answer : {"<html>Bad gateway</html>", R"({"msg":"Closed."})", R"({"result":0})"})
        server::reply(path, {.body = answer, .once = true});
    for (int i = 0; i < 4; ++i) {
        sell();
        EXPECT_EQ(cards(), 2u);
        visitVillage();
    }
    sell();
    EXPECT_EQ(cards(), 0u);
    EXPECT_EQ(ends, (std::vector{Exchange::Off, Exchange::Off, Exchange::Refused, Exchange::Refused,
                                 Exchange::Done}));
    auto asked = server::requests(path);
    EXPECT_EQ(asked.size(), 5u);
    EXPECT_FALSE(asked[0].has("key"));
    EXPECT_FALSE(LoginManager::isUploadRefused());
}

TEST_F(Exchanges, ComeBackWhereTheServerHasForgottenThem) {
    server::reply("card_trade/trade_sale.php", {.lost = true, .once = true});
    sell();
    EXPECT_EQ(cards(), 0u);
    settings::set("keys", 0);
    visitVillage();
    EXPECT_EQ(cards(), 2u);
    EXPECT_EQ(server::requests("card_trade/trade_sale.php").size(), 1u);
}

// As an app that ended has left them in the player's file, with five diamonds as the price.
struct LeftOpen {
    const char* name;
    Exchange::Rules rules;
    struct {
        bool isAsked, comesBack;
    } withKeys, plain;
};

TEST_F(Exchanges, GoOnOrComeBackWhenTheServerIsOfTheOtherKind) {
    auto yes = [](const Reply& reply) { return Exchange::yesOrNo(reply, "result"); };
    const LeftOpen all[]{
        {"question", {.path = "question.php", .judge = yes}, {true, false}, {false, true}},
        {"entrance", {.path = "in.php", .judge = yes, .isEntrance = true}, {false, true}, {false, true}},
        {"screen",
         {.path = "screen.php", .judge = yes, .waitsForScreen = true},
         {false, false},
         {false, true}},
        {"report", {.path = "report.php"}, {true, false}, {true, false}}};
    for (int keys : {1, 0})
        for (const LeftOpen& one : all) {
            SCOPED_TRACE(std::string(one.name) + (keys ? "" : ", plain"));
            const Exchange exchange(one.name, one.rules);
            settings::set("keys", keys);
            server::reply(one.rules.path, R"({"result":1})");
            int before = UserStatus::getCash();
            size_t asked = server::requests(one.rules.path).size();
            ASSERT_TRUE(db::exec("test",
                                 "INSERT INTO TB_EXCHANGES (KEY, NAME, FORM, PRICE, REASON)"
                                 " VALUES ('its key', ?, '{\"a\":\"1\"}', '|dia 0 5|', '')",
                                 one.name));
            Exchange::settle();
            advance(3);
            const auto& expected = keys ? one.withKeys : one.plain;
            auto requests = server::requests(one.rules.path);
            ASSERT_EQ(requests.size(), asked + expected.isAsked);
            if (expected.isAsked) EXPECT_EQ(requests.back()["key"], keys ? "its key" : "");
            EXPECT_EQ(UserStatus::getCash(), before + (expected.comesBack ? 5 : 0));
            EXPECT_EQ(exchange.isOpen(), !expected.isAsked && !expected.comesBack);
            exchange.giveUp();
        }
}

TEST_F(Exchanges, ThatNobodyAnswersHoldUpNothingElse) {
    const Exchange unheard("unheard", {.path = "gone.php"}), heard("heard", {.path = "there.php"});
    server::reply("there.php", R"({"result":1})");
    for (const char* number : {"1", "2", "3"})
        ASSERT_TRUE(unheard.promise({{"no", number}}) && heard.promise({{"no", number}}));
    visitVillage();
    EXPECT_EQ(server::requests("gone.php").size(), 1u);
    EXPECT_EQ(server::requests("there.php").size(), 3u);
    server::reply("gone.php", R"({"result":1})");
    visitVillage();
    EXPECT_FALSE(unheard.isOpen() || heard.isOpen());
}

// A map that opens meanwhile gives an entrance's price back.
TEST_F(Exchanges, ArentAskedForOnceThePriceIsBack) {
    const Exchange entrance("entrance", {.path = "in.php", .isEntrance = true});
    ASSERT_TRUE(UserStatus::updateCash(5));
    server::reply("upload_data_v4.php", {.body = R"({"r":1})", .delay = 3});
    entrance.begin(windowHost(), {.price = {{Reward::Diamonds, 0, 5}}},
                   [this](const Exchange::End& end) { ends.push_back(end.answer); });
    advance(1);
    EXPECT_EQ(UserStatus::getCash(), 0);
    Exchange::settle();
    advance(6);
    EXPECT_EQ(ends, std::vector{Exchange::Off});
    EXPECT_EQ(UserStatus::getCash(), 5);
    EXPECT_TRUE(server::requests("in.php").empty());
}

}  // namespace
