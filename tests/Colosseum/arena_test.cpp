#include "Classes/Colosseum/MatchEnd.h"
#include "Classes/Colosseum/Tournament.h"
#include "Classes/Common/Fight/DuelLayer.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/files/settings.h"
#include "tests/support/sample_world.h"

#include <gmock/gmock.h>

namespace {

using testing::Contains, testing::IsEmpty;

using Arena = SampleWorld;

TEST_F(Arena, PointsGrowWithTheWinsInARow) {
    struct {
        bool isTag, won;
        int winsBefore, points;
    } const cases[] = {{false, true, 0, 100},   {false, true, 1, 0},   {false, true, 2, 0},
                       {false, true, 3, 51},    {false, true, 5, 238}, {false, true, 14, 2688},
                       {false, true, 99, 2688}, {false, false, 9, 20}, {true, true, 0, 500},
                       {true, true, 5, 0},      {true, true, 6, 25},   {true, true, 19, 6198},
                       {true, true, 20, 6198},  {true, false, 0, 100}};
    for (auto& [isTag, won, before, points] : cases) {
        MatchEnd end{.isTag = isTag, .winsBefore = before, .won = won};
        EXPECT_EQ(end.points(), points) << (isTag ? "team, " : "alone, ") << before << " wins before";
        end.isFriendly = true;
        EXPECT_EQ(end.points(), 0);
    }
}

TEST_F(Arena, AMatchIsBookedAtOnce) {
    ASSERT_TRUE(Honor::updateHonorDataSet());
    Ref<Dragon> windy = Dragon::getRandomDragon("w"), best = Dragon::getDragon(2);
    ASSERT_TRUE(windy && best);
    int points = UserStatus::getPoint(), gifts = GiftPoint::getGiftPoint();
    MatchEnd end{.winsBefore = 4, .mine = windy, .theirs = best, .won = true};
    EXPECT_THAT(end.settle(), Contains(5)) << "five wins in a row are an honor";
    EXPECT_EQ(UserStatus::getPoint(), points + end.points());
    EXPECT_EQ(GiftPoint::getGiftPoint(), gifts + 1);

    end.won = false, end.isFriendly = true;
    EXPECT_THAT(end.settle(), IsEmpty());
    EXPECT_EQ(GiftPoint::getGiftPoint(), gifts + 1) << "friends don't fight for gifts";
}

TEST_F(Arena, EachKindOfBlowHasItsWords) {
    struct {
        const char *striker, *kind;
        int special;
        const char* key;
    } const cases[] = {{"S", "N", 0, "colosseumFight1"},   {"S", "N", 1, "colosseumFight1"},
                       {"S", "C", 1, "colosseumFight13"},  {"S", "C", 2, "colosseumFight2"},
                       {"S", "CD", 1, "colosseumFight15"}, {"C", "N", 0, "colosseumFight7"},
                       {"C", "M", 1, "colosseumFight10"},  {"C", "CM", 1, "colosseumFight17"},
                       {"C", "CM", 0, "colosseumFight11"}, {"C", "CD", 0, "colosseumFight12"}};
    for (auto& [striker, kind, special, key] : cases)
        EXPECT_EQ(
            DuelLayer::wordsFor({.att = striker, .type = kind, .damage = {7}, .special = special}, "Rian"),
            text(key, "Rian", 7))
            << striker << kind << special;
    EXPECT_EQ(DuelLayer::wordsFor({.att = "S", .type = "c"}, "Rian"), "");
    EXPECT_EQ(DuelLayer::wordsFor({.att = "", .type = "N"}, "Rian"), "");
}

TEST_F(Arena, ATournamentIsPaidOnceAndItsPrizesComeOnce) {
    constexpr int ticket = 211;
    ASSERT_TRUE(player::own(3, 20));
    ASSERT_TRUE(player::have(ticket));
    ASSERT_TRUE(player::setDiamonds(1));
    ASSERT_TRUE(tournament::enter(7));
    EXPECT_EQ(Item::getItemInfo(ticket), 0);
    EXPECT_EQ(UserStatus::getCash(), 1) << "a ticket is enough";
    ASSERT_TRUE(tournament::enter(8));
    EXPECT_EQ(UserStatus::getCash(), 0);
    EXPECT_FALSE(tournament::enter(9)) << "with nothing to pay with";
    EXPECT_TRUE(tournament::hasEntered(8));
    EXPECT_FALSE(tournament::hasEntered(9));

    int gold = UserStatus::getMoney();
    auto prizes = tournament::prizesIn(Reply::parse(R"({"reward":192,"rank_point":50,"gold":500})"));
    for (bool isFirst : {true, false}) {
        tournament::End end = tournament::settle(8, true, prizes);
        EXPECT_TRUE(end.isStored);
        EXPECT_EQ(end.isNew, isFirst);
        EXPECT_EQ(end.box.prizes.size(), 3u) << "is shown again";
        EXPECT_EQ(end.box.prizes[0].kind, Reward::Egg) << "of the cup, and not the drink of that number";
        EXPECT_EQ(UserStatus::getMoney(), gold + 500);
    }
    EXPECT_TRUE(tournament::hasEntered(8));
}

// Each way to an opponent, and each answer that brings none.
TEST_F(GameTest, WhoLooksForAnOpponentAlwaysFindsAWayBack) {
    start({.drawing = false});
    giveDragon(3, 20);
    constexpr auto quick = "colosseum/quick.php", wait = "colosseum/wait.php";
    struct {
        const char *answer, *next, *words;
    } const cases[] = {
        {R"({"status":"ERROR","delay":3})", "", "come back in 3 min"},
        {R"({"status":"WAIT","r_no":7})", R"({"status":"NO_MATCH"})", "Nobody came"},
        {R"({"status":"WHAT"})", "", "got lost on the way"},
        {"no json", "", "connection was lost"},
        {R"({"status":"DONE","win_cnt":2,"enemy":{"dragon_no":2},"process":[{"att":"S","type":"N","damage":9,"hp":0}]})",
         "", "Not this time"},
        {R"({"status":"WAIT","r_no":7,"win_cnt":2})",
         R"({"status":"DONE","enemy":{"dragon_no":2},"process":[{"att":"S","type":"?","damage":9,"hp":0}]})",
         "Wins in a row: 3"},
    };
    for (auto& [answer, next, words] : cases) {
        SCOPED_TRACE(words);
        server::reply(quick, answer);
        server::reply(wait, next);
        Screens::open("ColosseumScene");
        tap("language/bt_solo");
        advance(6);
        see(words);
        back();
        see("language/bt_solo");
    }
}

// A room, a fight, another one, and the way back after the other has gone.
TEST_F(GameTest, FriendsMeetInARoomAndFightAgain) {
    start({.drawing = false});
    giveDragon(3, 20);
    constexpr auto done =
        R"({"status":"DONE","r_no":8,"enemy":{"dragon_no":2,"name":"Rian"},"process":[{"att":"S","type":"N","damage":9,"hp":0}]})";
    server::reply("colosseum/create.php", R"({"status":"WAIT","r_no":7,"win_cnt":1,"code":"acorn"})");
    server::reply("colosseum/wait.php", done);
    server::reply("colosseum/joinAgain.php", R"({"status":"WAIT"})");
    server::reply("colosseum/joinAgainWait.php", done);
    int points = UserStatus::getPoint();
    Screens::open("ColosseumScene");
    constexpr Point withFriend{182, 112};
    tap(withFriend);
    tap("language/bt_private");
    see("A rematch with your friend");
    EXPECT_EQ(settings::get("code", ""), "acorn");
    EXPECT_EQ(settings::get("rNo", 0), 7);
    tap("OK");
    see("Wins in a row: 3");
    see("A rematch with your friend");
    EXPECT_EQ(server::requests("colosseum/joinAgain.php").back()["code"], "acorn");
    server::reply("colosseum/joinAgain.php", R"({"status":"CANCEL"})");
    tap("OK");
    see("No rematch this time");
    tap("OK");
    see("language/bt_solo");
    EXPECT_EQ(server::requests("colosseum/joinAgainCancel.php").size(), 1u);
    EXPECT_EQ(UserStatus::getPoint(), points);
}

// Opponents read what the hall shows, however the window was closed.
TEST_F(GameTest, AGreetingIsToldWhicheverWayItsWindowCloses) {
    start({.drawing = false});
    giveDragon(3, 20);
    server::reply("colosseum/update_greetings.php", "heard");
    Screens::open("ColosseumScene");
    tap("colosseum/bt_greetings");
    tap("Hello there!");
    back();
    gone("Your greeting");
    see("Hello there!");
    settle();
    EXPECT_FALSE(isSeen("OK")) << "nothing went wrong";
    EXPECT_EQ(server::requests("colosseum/update_greetings.php").back()["gNo"], "1");
}

// The guide sends new players into their first match, and pays for it once they are back.
TEST_F(GameTest, TheTutorialLeadsThroughTheFirstMatch) {
    start({.drawing = false});
    giveDragon(3, 20);
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(10));
    server::reply(
        "colosseum/quick.php",
        R"({"status":"DONE","enemy":{"dragon_no":2},"process":[{"att":"C","type":"N","damage":9,"hp":0}]})");
    int diamonds = UserStatus::getCash();
    Screens::open({"ColosseumScene", 1});
    advance(1);
    constexpr Point alone{182, 240};
    tap(alone);
    see("Victory!");
    back();
    constexpr Point speech{400, 60};
    for (const char* words : {"Matches bring points", "front row"}) {
        see(words);
        advance(8);
        tap(speech);
    }
    see("3 diamonds");
    tap("OK");
    see("language/bt_solo");
    EXPECT_EQ(UserStatus::getCash(), diamonds + 3);
    EXPECT_EQ(TutorialManager::getBasicTutorialNum(), 11);
}

// Who was let in pays, also when the answer got lost, and comes back for nothing.
TEST_F(GameTest, ALostAnswerOfTheTournamentCostsNothing) {
    start({.drawing = false});
    giveDragon(3, 20);
    ASSERT_TRUE(player::setDiamonds(5));
    Screens::open("ColosseumScene");
    server::reply("colosseum/tournament.php", server::Reply{.lost = true, .once = true});
    tap("language/bt_tournament");
    tap("OK");
    see("The connection was lost");
    EXPECT_EQ(UserStatus::getCash(), 5);
    tap("OK");
    for (bool isFirst : {true, false}) {
        tap("language/bt_tournament");
        if (isFirst) tap("OK");
        see("colosseum/box_mine");
        EXPECT_EQ(UserStatus::getCash(), 4);
        back();
        see("language/bt_solo");
    }
}

}  // namespace
