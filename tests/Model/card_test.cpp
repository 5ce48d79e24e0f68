#include "Classes/Model/Item/Card.h"

#include "tests/Model/collector.h"

#include <set>

namespace {

class Cards : public Collector {
protected:
    // Card 10 shows dragon 1, card 20 dragon 2 and so on; each stands for its dragon and another one.
    void knowCards(int last, int also) {
        std::string rows;
        for (int no = 1; no <= last; ++no)
            rows += format(R"(,{"CARD_NO":"%d","D_NO":"%d","D_NOS":"%d|%d"})", no * 10, no, no, also);
        ASSERT_TRUE(Card::updateCardDataSet(Reply::parse("[" + rows.substr(1) + "]")));
    }
};

std::vector<int> numbers(const Card::List& cards) {
    std::vector<int> all;
    for (auto& card : cards) all.push_back(card->no);
    return all;
}

using Numbers = std::vector<int>;

TEST_F(Cards, ChangesAreMarkedAndLogged) {
    struct {
        int change, left;
        const char* logged;
        bool isNew;
    } cases[] = {
        {2, 2, "CARD 7 2 GET 2 test", true},    {1, 3, "CARD 7 1 GET 2 test", false},
        {-2, 1, "CARD 7 -2 USE 3 test", false}, {-1, 0, "CARD 7 -1 USE 1 test", false},
        {1, 1, "CARD 7 1 GET 1 test", true},
    };
    for (auto& [change, left, logged, isNew] : cases) {
        settings::removeAll();
        EXPECT_TRUE(Card::updateUserCard(7, change));
        EXPECT_EQ(lastLogged(), logged);
        EXPECT_EQ(count("SELECT sum(CARD_CNT) FROM TB_MYCARD"), left);
        EXPECT_EQ(count("SELECT count(*) FROM TB_MYCARD"), left > 0);
        EXPECT_EQ(settings::get("c7", 0) + settings::get("showNewCard", 0), isNew ? 2 : 0) << logged;
    }
    without("TB_USE_LOG2", [] { EXPECT_FALSE(Card::updateUserCard(7, 5)); });
    EXPECT_EQ(count("SELECT sum(CARD_CNT) FROM TB_MYCARD"), 1);
}

TEST_F(Cards, ElementsAreToldApart) {
    knowDragons(6);
    knowCards(6, 6);
    EXPECT_EQ(numbers(Card::getAllCards()), (Numbers{10, 20, 30, 40, 50, 60}));
    EXPECT_EQ(numbers(Card::getAllCards(CardType::Water)), Numbers{20});
    EXPECT_EQ(numbers(Card::getAllCards(CardType::Wind)), Numbers{40});
    EXPECT_EQ(numbers(Card::getAllCards(CardType::Earth)), Numbers{}) << "the first card is left out";
    EXPECT_EQ(numbers(Card::getAllCards(CardType::Dark)), (Numbers{20, 30, 40, 50, 60}));
    for (auto [element, no] : {std::pair("W", 20), {"w", 40}, {"x", 0}})
        for (int i = 0; i < 5; ++i) EXPECT_EQ(Card::getRandomCard(element), no);
}

TEST_F(Cards, DrawPrefersWhatIsLacking) {
    knowDragons(6, {"F"});
    knowCards(6, 1);
    for (int card : {10, 20, 30, 40, 50}) ASSERT_TRUE(Card::updateUserCard(card, 1));
    for (int i = 0; i < 9; ++i) {
        EXPECT_EQ(Card::getRandomCard("F"), 60);
        EXPECT_EQ(Card::getRandomCard({20, 60, 990}), 60);
    }
    ASSERT_TRUE(Card::updateUserCard(60, 1));
    std::set<int> drawn;
    for (int i = 0; i < 99; ++i) drawn.insert(Card::getRandomCard("F"));
    EXPECT_EQ(drawn, (std::set{10, 20, 30, 40, 50, 60}));
    for (int many : {4, 9}) {
        auto pack = numbers(Card::getRandomCard(many));
        EXPECT_EQ(std::set(pack.begin(), pack.end()).size(), static_cast<size_t>(std::min(many, 6)));
    }
}

TEST_F(Cards, ListsAndWhatTheMarketIsTold) {
    ASSERT_TRUE(Card::updateCardDataSet(Reply::parse(
        R"([{"CARD_NO":1,"D_NO":12,"D_NOS":"12|40"},{"CARD_NO":2,"D_NO":40,"D_NOS":"40|12"},
            {"CARD_NO":3,"D_NO":12,"D_NOS":"12"},{"CARD_NO":4,"D_NO":112,"D_NOS":"112|40"},
            {"CARD_NO":5,"D_NO":0,"D_NOS":"0"},{"CARD_NO":6,"D_NO":40,"D_NOS":"40|120"}])")));
    EXPECT_EQ(numbers(Card::getCardsWithDno(12)), (Numbers{1, 3, 2}));
    EXPECT_EQ(numbers(Card::getCardsWithDno(0)), Numbers{5});
    EXPECT_EQ(Card::getCard(6)->dragons, (Numbers{40, 120}));
    EXPECT_EQ(Card::getCard(7), nullptr);

    EXPECT_EQ(Card::getMyCards(), "");
    for (int card : {3, 1}) ASSERT_TRUE(Card::updateUserCard(card, card));
    EXPECT_EQ(Card::getMyCards(), R"({"CARD":[[1],[3]]})");
    EXPECT_EQ(numbers(Card::getUserCards()), (Numbers{1, 3}));
    int all = 0;
    for (auto& card : Card::getAllCardsFriends(Reply::parse(R"({"1":9,"4":"2"})"))) all += card->count;
    EXPECT_EQ(all, 11);

    for (const char* code : {"A1", "x' OR 1", "B2"}) ASSERT_TRUE(Card::updateUserCardCode(code, true));
    ASSERT_TRUE(Card::updateUserCardCode("x' OR 1", false));
    EXPECT_EQ(Card::getUserCardTrade(), "A1|B2|");
    for (const char* code : {"C3-E5", "D4"}) ASSERT_TRUE(Card::insertCardCode(code));
    ASSERT_TRUE(Card::deleteCardCode("C3E5"));
    EXPECT_EQ(Card::getCardCodes().at(0)->code, "D4");
}

}  // namespace
