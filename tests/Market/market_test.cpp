#include "Classes/Common/Screens.h"
#include "Classes/Manager/Database.h"
#include "Classes/Market/CardTrades.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"
#include "server/server.h"
#include "tests/support/game.h"
#include "tests/support/sample_world.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre, testing::IsEmpty;

std::vector<int> ownCards() {
    std::vector<int> cards;
    for (const Card* card : Card::getUserCards())
        cards.insert(cards.end(), static_cast<size_t>(card->count), card->no);
    return cards;
}

class CardTrades : public SampleWorld {};

TEST_F(CardTrades, CardsAndCodesChangeTogether) {
    ASSERT_TRUE(Card::updateUserCardCode("A1", true) && Card::updateUserCardCode("B2", true));
    EXPECT_TRUE(
        trades::collect(Reply::parse(R"({"code":"A1","sale":"|12|40|55|","want":"7","r_card":"40"})")));
    EXPECT_THAT(ownCards(), ElementsAre(7, 12, 55));
    EXPECT_EQ(Card::getUserCardTrade(), "B2|");

    int diamonds = UserStatus::getCash();
    EXPECT_TRUE(trades::takeBack(Reply::parse(R"({"code":"B2","sale":"|3|4|","refund":1})")));
    EXPECT_THAT(ownCards(), ElementsAre(3, 4, 7, 12, 55));
    EXPECT_EQ(UserStatus::getCash(), diamonds + 1);
    EXPECT_EQ(Card::getUserCardTrade(), "");

    EXPECT_FALSE(trades::move({3, 9}, -1, "test")) << "one of them isn't there";
    EXPECT_THAT(ownCards(), ElementsAre(3, 4, 7, 12, 55));
}

// Owns the cards 12 and 40, and looks around on the market.
class Market : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }
    void enter(std::initializer_list<int> cards) {
        for (int card : cards) ASSERT_TRUE(Card::updateUserCard(card, 1));
        Screens::open("CardtradeScene");
        settle();
    }
    void offer(std::initializer_list<Point> cards) {
        tap("Sell");
        settle();
        for (Point card : cards) tap(card);
        tap("Next");
        settle();
        tap(third);
        tap("Next");
        see("Offer these cards?");
        tap("OK");
    }
    static constexpr Point first{59, 290}, second{167, 290}, third{275, 290};  // in the list
};

TEST_F(Market, ACardIsSwappedForAnother) {
    server::reply("card_trade/can_buy_card.php", R"({"cardsSale":[3]})");
    server::reply(
        "card_trade/trade_list.php",
        R"({"result":1,"list":[{"user_no":"7","user_nick":"Thimble","card_want":"9","card_code":"X"},
                      {"user_no":"8","user_nick":"Nobody","card_want":"-999","card_code":"Y"},
                      {"user_no":"9","user_nick":"Mira","card_want":"12","card_code":"Z"}]})");
    enter({12, 40});
    tap(third);
    tap("Next");
    see("Thimble");
    EXPECT_FALSE(isSeen("Nobody"));
    tap(first);
    tap("OK");
    see("You don't have that card");
    tap("OK");
    settle();
    for (bool isFaster : {false, true}) {
        server::reply("card_trade/trade_buy.php", isFaster ? R"({"result":1,"card":12})" : R"({"result":0})");
        tap(second);
        tap("OK");
        see("Trade with Mira?");
        tap("OK");
        see(isFaster ? "The card is yours" : "Somebody else was faster");
        EXPECT_EQ(ownCards(), isFaster ? std::vector({3, 40}) : std::vector({12, 40}));
        tap("OK");
        settle();
    }
    EXPECT_EQ(server::requests("card_trade/trade_buy.php").back()["card_no"], "3");
}

TEST_F(Market, CardsThatWaitForTheirSaleAreNotOfferedAgain) {
    server::reply("card_trade/trade_sale.php", {.cut = true});
    enter({12, 40});
    offer({first});
    see("Paid.");
    tap("OK");
    see("Offer up to five of your cards");
    EXPECT_THAT(ownCards(), ElementsAre(40));
    tap("My sales");
    see("Paid.");
    tap("OK");
    server::reply("card_trade/trade_sale.php", R"({"result":1,"code":"X"})");
    tap("Sell");
    tap("My sales");
    see("on the market now");
    EXPECT_EQ(Card::getUserCardTrade(), "X|");
}

TEST_F(Market, WhoIsTooLateToTakeCardsBackSeesThemSold) {
    auto list = [](const char* buyer) {
        server::reply(
            "card_trade/trade_sale_list.php",
            format(R"({"result":1,"list":[{"code":"X","card_sale":"|12|","card_want":3,"r_user_no":%s}]})",
                   buyer));
    };
    enter({40});
    ASSERT_TRUE(Card::updateUserCardCode("X", true));
    list("0");
    tap("My sales");
    settle();
    tap({276, 290});
    tap("Take back");
    see("Take these cards back");
    list("7");
    server::reply("card_trade/trade_sale_cancel.php", R"({"result":0})");
    tap("OK");
    see("try again");
    tap("OK");
    settle();
    tap({276, 290});
    see("Collect");
}

// The server won't repeat its answer, but its list tells.
class PlainMarket : public Market {
protected:
    void SetUp() override {
        server::setPlain(true);
        Market::SetUp();
    }
};

TEST_F(PlainMarket, CardsComeBackOnceThoughTheAnswerWasLost) {
    enter({12, 40});
    for (int sale = 0; sale < 2; ++sale) {
        offer({first});
        see("on the market now");
        tap("OK");
        tap("Buy");
    }
    constexpr auto path = "card_trade/trade_sale_cancel.php";
    for (bool isHeard : {false, true}) {
        server::reply(path, {.cut = !isHeard, .lost = isHeard, .once = true});
        server::reply(path, {.cut = true, .once = true});
        tap("My sales");
        settle();
        tap({276, 290});
        for (int i = 0; i < 2; ++i) {
            tap("Take back");
            tap("OK");
            see("The connection was lost");
            tap("OK");
        }
        if (isHeard) {  // the player has gone, and comes again
            server::reply("card_trade/trade_sale_list.php", R"({"result":1,"list":null})");  // none is left
            Screens::open("CardtradeScene");
            settle();
            tap("My sales");
            see("This has just arrived");
        } else {
            tap("Take back");
        }
        tap("OK");
        settle();
        tap("Sell");
        EXPECT_EQ(ownCards(), isHeard ? std::vector({12, 40}) : std::vector({12}));
    }
    EXPECT_EQ(Card::getUserCardTrade(), "");
}

// Also who has offered every card gets at the sale again.
TEST_F(Market, OfferedCardsComeBack) {
    enter({12, 40});
    offer({first, second});
    see("on the market now");
    tap("OK");
    EXPECT_EQ(server::requests("card_trade/trade_sale.php").back()["card_sale"], "|12|40|");
    EXPECT_THAT(ownCards(), IsEmpty());
    Screens::open("CardtradeScene");
    settle();
    tap("My sales");
    settle();
    tap({276, 290});
    tap("Take back");
    see("Take these cards back");
    tap("OK");
    settle();
    EXPECT_THAT(ownCards(), ElementsAre(12, 40));
    EXPECT_EQ(Card::getUserCardTrade(), "");
}

}  // namespace
