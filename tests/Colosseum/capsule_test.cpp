#include "Classes/Colosseum/CapsuleWar.h"
#include "Classes/Common/Screens.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/support/sample_world.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre, testing::IsEmpty;

using CapsuleWar = SampleWorld;

constexpr int ticket = 391;

TEST_F(CapsuleWar, WhoHasATicketPaysForTheBannersOnly) {
    ASSERT_TRUE(player::own(3, 20));
    ASSERT_TRUE(player::setDiamonds(6));
    const capsulewar::Buffs banners{0, 396, 0, 0, 399}, none;
    int price = Item::getItemByNo(396)->getPrice() + Item::getItemByNo(399)->getPrice();
    EXPECT_EQ(capsulewar::costOf(none), 3);
    EXPECT_EQ(capsulewar::costOf(banners), 3 + price);

    ASSERT_TRUE(capsulewar::setOwing(true));
    EXPECT_FALSE(capsulewar::pay(4, banners)) << "it costs " << 3 + price;
    EXPECT_TRUE(capsulewar::isOwing());
    EXPECT_EQ(UserStatus::getCash(), 6);

    ASSERT_TRUE(player::have(ticket));
    ASSERT_TRUE(capsulewar::pay(4, banners));
    EXPECT_FALSE(capsulewar::isOwing());
    EXPECT_EQ(UserStatus::getCash(), 6 - price);
    EXPECT_EQ(Item::getItemInfo(ticket), 0);

    ASSERT_TRUE(capsulewar::setOwing(true));
    EXPECT_TRUE(capsulewar::pay(4, banners));
    EXPECT_FALSE(capsulewar::isOwing()) << "the server still had the room that was paid for";
    EXPECT_EQ(UserStatus::getCash(), 6 - price);

    for (int room : {5, 4, 4}) ASSERT_TRUE(capsulewar::callOff(room));
    EXPECT_EQ(UserStatus::getCash(), 6);
    EXPECT_EQ(Item::getItemInfo(ticket), 1);
}

TEST_F(CapsuleWar, EachRoomGivesItsPrizesOnce) {
    int gold = UserStatus::getMoney(), diamonds = UserStatus::getCash();
    for (int room : {4, 4, 5}) {
        Reward prize{Reward::Item, 15};
        EXPECT_EQ(capsulewar::settle(room, 4500, room == 4, prize), prize.isGiven);
    }
    EXPECT_EQ(Item::getItemInfo(15), 2);
    EXPECT_EQ(UserStatus::getMoney(), gold + 2 * 90000);
    EXPECT_EQ(UserStatus::getCash(), diamonds + 5);
    EXPECT_TRUE(capsulewar::hasPrizes(5));

    Reward unknown{Reward::Item, 98765};
    EXPECT_FALSE(capsulewar::settle(6, 4500, true, unknown));
    EXPECT_EQ(UserStatus::getMoney(), gold + 2 * 90000) << "all of it or nothing";
}

TEST_F(CapsuleWar, AFighterMeetsTheNextOnceTheLastIsOut) {
    capsulewar::Order order(capsulewar::readDuels(Reply::parse(R"([
        {"side":"L","leftNo":0,"rightNo":0,"hp":5,"dmg":9},{"side":"R","leftNo":0,"rightNo":0,"dmg":9},{"side":"P"},
        {"side":"L","leftNo":1,"rightNo":1},{"side":"P"},{"side":"P"},
        {"side":"L","leftNo":10,"rightNo":1},{"side":"P"},
        {"side":"L","leftNo":1,"rightNo":0},{"side":"P"},
        {"side":"L","leftNo":2,"rightNo":0},{"side":"P"},
        {"side":"L","leftNo":3,"rightNo":3},{"side":"E"}])")));
    auto begin = [&] {
        std::vector<std::pair<int, int>> pairs;
        for (auto& duel : order.begin()) pairs.emplace_back(duel.front().red, duel.front().blue);
        return pairs;
    };
    using Pair = std::pair<int, int>;
    EXPECT_THAT(begin(), ElementsAre(Pair(0, 0), Pair(1, 1), Pair(3, 3)));
    order.end(0, 0);
    EXPECT_THAT(begin(), IsEmpty()) << "1 is busy, and 0 waits for it";
    order.end(1, 1);
    EXPECT_THAT(begin(), ElementsAre(Pair(1, 0)));
    order.end(1, 0);
    EXPECT_THAT(begin(), ElementsAre(Pair(2, 0)));
    order.end(3, 3);
    EXPECT_FALSE(order.isOver());
    order.end(2, 0);
    EXPECT_TRUE(order.isOver());
}

// Whatever goes wrong, the player pays once, and always finds the way back.
TEST_F(GameTest, TheCapsuleWarIsPaidOnceTheServerHasLetThePlayerIn) {
    start({.drawing = false});
    giveDragon(3, 40, 1);
    ASSERT_TRUE(player::setDiamonds(10));
    constexpr auto wait = "colosseum/multiple_fight_wait.php";
    auto enter = [&] {
        Screens::open("CapsuleWarLobbyScene");
        tap("language/bt_cap_fight");
        tap("OK");
    };
    for (const char* odd : {"", "{}"}) {
        server::reply(wait, server::Reply{.body = odd, .cut = !*odd, .once = true});
        enter();
        see(*odd ? "answer got lost" : "The connection was lost");
        tap("OK");
        see("language/bt_cap_fight");
        EXPECT_EQ(UserStatus::getCash(), 10);
    }

    server::reply(wait, server::Reply{.body = R"({"status":"DONE","rs":-1})", .once = true});
    enter();
    see("couldn't take place");
    EXPECT_EQ(UserStatus::getCash(), 10);

    server::reply(wait, server::Reply{.lost = true, .once = true});
    enter();
    see("The connection was lost");
    tap("OK");
    for (int i = 0; i < 2; ++i) {
        Screens::open("CapsuleWarScene");
        see("Gathering");
        advance(2);
        EXPECT_EQ(UserStatus::getCash(), 7);
        tap("common/exit_3");
    }
    Screens::open("CapsuleWarScene");
    advance(2);
    server::reply(wait, R"({"status":"DONE","rs":-1})");
    advance(4);
    see("couldn't take place");
    EXPECT_EQ(UserStatus::getCash(), 10);
}

}  // namespace
