#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Temple/QuizGame.h"
#include "desktop/player.h"
#include "tests/support/sample_world.h"

namespace {

class QuizGames : public SampleWorld {};

TEST_F(QuizGames, RightAnswersInARowCountForMore) {
    QuizGame game;
    game.begin({});
    EXPECT_FALSE(game.passSecond()) << "no fever yet";
    for (int i = 0; i < 5; ++i) game.answer(true);
    EXPECT_EQ(game.getScore(), 1500);
    EXPECT_EQ(game.getLevel(), 1);
    game.answer(true);
    EXPECT_EQ(game.getScore(), 1500 + 2 * 6 * 100);
    for (int second = 1; second < 5; ++second) EXPECT_TRUE(game.passSecond()) << second;
    EXPECT_FALSE(game.passSecond());
    EXPECT_EQ(game.getLevel(), 0);
}

TEST_F(QuizGames, AShieldForgivesOneWrongAnswer) {
    QuizGame game;
    QuizGame::Held items{};
    items[QuizGame::Shield] = items[QuizGame::Star] = true;
    game.begin(items);
    game.answer(true);
    game.answer(false);
    EXPECT_EQ(game.getLevel(), 1);
    game.answer(false);
    EXPECT_EQ(game.getLevel(), 0);
    int score = game.getScore();
    game.answer(true);
    EXPECT_EQ(game.getScore(), score + 100);
}

TEST_F(QuizGames, TheHighestFeverLastsUntilAWrongAnswer) {
    QuizGame game;
    game.begin({});
    while (game.getLevel() < QuizGame::highest) game.answer(true);
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(game.passSecond());
    game.answer(false);
    EXPECT_FALSE(game.passSecond());
}

TEST_F(QuizGames, WhoHasTooLittleGoldBuysNothing) {
    ASSERT_TRUE(player::setGold(QuizGame::itemPrice - 1));
    EXPECT_FALSE(QuizGame::buy(QuizGame::Star));
    EXPECT_EQ(Item::loadMinigameItem(QuizGame::Star), 0);
    ASSERT_TRUE(player::setGold(QuizGame::itemPrice));
    EXPECT_TRUE(QuizGame::buy(QuizGame::Star));
    EXPECT_EQ(UserStatus::getMoney(), 0);
    QuizGame::use(QuizGame::heldItems());
    EXPECT_EQ(Item::loadMinigameItem(QuizGame::Star), 0);
}

}  // namespace
