#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/LoginManager.h"
#include "engine/files/settings.h"
#include "engine/java/java.h"
#include "tests/support/full_table.h"
#include "tests/support/game.h"

namespace {

class Purchases : public GameTest {
protected:
    void SetUp() override {
        start({.market = "POLAND"});
        giveDragon(3);
        diamonds = UserStatus::getCash();
    }
    int gained() const { return UserStatus::getCash() - diamonds; }
    void pay(const char* how) {
        ASSERT_TRUE(waitFor([] { return !phone::openPurchase().empty(); }));
        GameManager::getInstance()->polEvent = 0;  // the app may have begun anew
        phone::answerPurchase(how);
        settle();
    }

    int diamonds = 0;
};

TEST_F(Purchases, BringDiamondsOnceAndNothingWhenTheyFail) {
    GameManager::getInstance()->polMultipliers = {5, 10, 20, 50, 100, 150};
    server::reply("cashEvent.php", R"({"event":1,"event2":1})");
    int gold = UserStatus::getMoney(), balls = Item::getItemInfo(ItemNo::eventBall);
    Screens::push("Cash");
    settle();
    auto buy = [&](const char* how) {
        GameManager::getInstance()->polEvent = 1;
        tap("shop/cash_6");
        tap(text("ok"));
        pay(how);
    };
    buy("cancelled");
    tap(text("ok"));
    buy("failed");
    tap(text("ok"));
    EXPECT_EQ(gained(), 0);

    server::reply("cashEventDone.php", R"({"rs":0})");
    buy("paid");
    see(text("gemPurchased2", 600));
    see("1,500");
    EXPECT_EQ(gained(), 1500) << "doubled, with the bonus";
    EXPECT_GE(UserStatus::getMoney(), gold + 100000);
    EXPECT_EQ(Item::getItemInfo(ItemNo::eventBall), balls + 300);
    tap(text("ok"));
    tap(text("ok"));
    settle();
    EXPECT_EQ(server::requests("cashEventDone.php").size(), 1u);

    server::reply("cashEventDone.php", R"({"rs":1})");
    buy("paid");
    EXPECT_EQ(gained(), 3000) << "doubled until the server says that it's over";
    tap(text("ok"));
    tap(text("ok"));
    settle();
    GameManager::getInstance()->polEvent = 1;
    tap("shop/cash_6");
    tap(text("ok"));
    ASSERT_TRUE(waitFor([] { return !phone::openPurchase().empty(); }));
    server::reply("upload_data_v4.php", server::Reply{.cut = true});
    pay("paid");
    EXPECT_EQ(gained(), 3750);
    see(text("gemPurchased", 600));
    gone(text("networkError"));
}

TEST_F(Purchases, StayOpenUntilAllOfAPackageIsStored) {
    size_t dragons = Dragon::getMyDragons().size();
    {
        FullTable cards("TB_MYCARD");
        ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = Purchase::Package}));
        pay("paid");
        EXPECT_EQ(Dragon::getMyDragons().size(), dragons);
    }
    InAppPurchase::settle();
    InAppPurchase::settle();
    EXPECT_EQ(Dragon::getMyDragons().size(), dragons + 1);
    EXPECT_EQ(ScenarioManager::getScenarioPackage(), 1);
}

TEST_F(Purchases, BelongToWhoAskedForThem) {
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2}));
    int payer = GameManager::getInstance()->getUserNo();
    GameManager::getInstance()->setUserNo(payer + 1);
    pay("paid");
    EXPECT_EQ(gained(), 0) << "somebody else plays now";
    GameManager::getInstance()->setUserNo(payer);
    InAppPurchase::settle();
    InAppPurchase::settle();
    EXPECT_EQ(gained(), 70);
}

TEST_F(Purchases, GiftsGoToTheFriendWhenTheServerHasThem) {
    server::reply("social/givecash.php", server::Reply{.cut = true});
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 0, .friendNo = 7}));
    pay("paid");
    see(text("giftPaidLater"));
    tap(text("ok"));
    server::replyAsUsual("social/givecash.php");
    for (int i = 0; i < 2; ++i) {
        InAppPurchase::settle();
        Exchange::settle();
        settle();
    }
    see("10");
    EXPECT_EQ(gained(), 0);
    auto sent = server::requests("social/givecash.php");
    ASSERT_EQ(sent.size(), 2u) << "lost once, and then no more";
    EXPECT_EQ(sent[0]["key"], sent[1]["key"]);
}

// The server may never say anything about the first.
TEST_F(Purchases, ReachAFriendAlsoBehindAGiftThatIsNeverAnswered) {
    const char* path = "social/givecash.php";
    for (int friendNo : {7, 8}) {
        server::reply(path, {.status = 500, .once = true});
        ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2, .friendNo = friendNo}));
        pay("paid");
    }
    for (int visit = 0; visit < 2; ++visit) {
        server::reply(path, {.status = visit ? 200 : 500, .once = true});
        Exchange::settle();
        settle();
    }
    EXPECT_EQ(server::requests(path).at(3)["friendNo"], "8");
}

// An answer that breaks off shows that the server has heard.
TEST_F(Purchases, AreSentOnceAlsoWhereOnlyHalfAnAnswerComes) {
    settings::set("keys", 0);
    constexpr auto half = "HTTP/1.1 200 OK\r\nContent-Length: 20\r\n\r\n{";
    server::reply("social/givecash.php", server::Reply{.body = half, .raw = true});
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2, .friendNo = 7}));
    pay("paid");
    InAppPurchase::settle();
    Exchange::settle();
    settle();
    EXPECT_EQ(server::requests("social/givecash.php").size(), 1u);
}

// The server's copy of the state says itself whether it has them: one from before the purchase gets them
// again.
TEST_F(Purchases, AreThereInWhateverStateIsPlayedOn) {
    auto before = DBManager::getUserDataJson();
    server::reply("upload_data_v4.php", server::Reply{.cut = true});
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2}));
    pay("paid");
    EXPECT_EQ(gained(), 70);
    auto after = DBManager::getUserDataJson();
    int user = GameManager::getInstance()->getUserNo();
    for (const auto& state : {before, after, before}) {
        ASSERT_TRUE(DBManager::setUserData(*state, user, "Mina"));
        InAppPurchase::settle();
        settle();
        EXPECT_EQ(gained(), 70);
    }
    server::replyAsUsual("upload_data_v4.php");
    for (int i = 0; i < 2; ++i) {
        InAppPurchase::settle();
        settle();
    }
    EXPECT_EQ(gained(), 70);
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_PURCHASES", -1), 0);
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_RECEIPTS", -1), 0);
}

// Who plays on elsewhere loses what this device hasn't saved, but nothing that was paid for.
TEST_F(Purchases, OutliveAStateFromAnotherDevice) {
    for (int knowsKeys : {1, 0}) {
        SCOPED_TRACE(knowsKeys);
        settings::set("keys", knowsKeys);
        diamonds = UserStatus::getCash();
        auto elsewhere = DBManager::getUserDataJson();
        int saves = DBManager::getSaveCnt();
        server::reply("upload_data_v4.php", server::Reply{.cut = true});
        server::reply("social/givecash.php", server::Reply{.status = 500});
        for (int friendNo : {7, 0}) {
            ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2, .friendNo = friendNo}));
            pay("paid");
        }
        size_t sent = server::requests("social/givecash.php").size();
        ASSERT_TRUE(DBManager::setUserData(*elsewhere, GameManager::getInstance()->getUserNo(), "Mina"));
        DBManager::setSaveCnt(saves);
        EXPECT_EQ(gained(), 0);
        server::replyAsUsual("upload_data_v4.php");
        server::replyAsUsual("social/givecash.php");
        for (int i = 0; i < 3; ++i) {
            InAppPurchase::settle();
            settle();
        }
        EXPECT_EQ(gained(), 70);
        auto gifts = server::requests("social/givecash.php");
        ASSERT_EQ(gifts.size(), sent + 1);
        EXPECT_EQ(gifts[sent]["key"], gifts[sent - 1]["key"]);
        EXPECT_EQ(gifts[sent].has("key"), knowsKeys == 1);
        EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_PURCHASES", -1), 0);
    }
}

// Such a server gives back states without receipts, and sends diamonds to a friend as often as it is asked.
TEST_F(Purchases, ArriveOnceAlsoWhereTheServerKnowsNoRepeats) {
    settings::set("keys", 0);
    server::reply("social/givecash.php", server::Reply{.status = 500, .once = true});
    server::reply("social/givecash.php", server::Reply{.lost = true});
    server::reply("upload_data_v4.php", server::Reply{.lost = true});
    for (int friendNo : {7, 0}) {
        ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2, .friendNo = friendNo}));
        pay("paid");
    }
    EXPECT_EQ(gained(), 70);
    auto taken = DBManager::getUserDataJson();
    ASSERT_TRUE(UserStatus::updateMoney(10));
    LoginManager::save({}, inBackground);
    settle();
    ASSERT_TRUE(DBManager::setUserData(*taken, GameManager::getInstance()->getUserNo(), "Mina"));
    for (int i = 0; i < 2; ++i) {
        InAppPurchase::settle();
        settle();
    }
    EXPECT_EQ(gained(), 70);
    EXPECT_EQ(server::requests("social/givecash.php").size(), 2u) << "the second has left, heard or not";
}

// Nor does it matter who has played on this device since.
TEST_F(Purchases, ArriveOnceAlsoWhereSomebodyElsePlaysInBetween) {
    settings::set("keys", 0);
    int user = GameManager::getInstance()->getUserNo();
    server::reply("upload_data_v4.php", server::Reply{.lost = true, .once = true});
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2}));
    pay("paid");
    auto taken = DBManager::getUserDataJson();
    server::reply("upload_data_v4.php", R"({"r":1})");
    for (auto [no, state] : {std::pair(user + 1, std::string()), {user, *taken}}) {
        ASSERT_TRUE(DBManager::setUserData(state, no, "Mina"));
        GameManager::getInstance()->setUserNo(no);
        LoginManager::save({}, inBackground);
        InAppPurchase::settle();
        settle();
    }
    EXPECT_EQ(gained(), 70);
}

// Or a state from another device would get them again at the next sign-in.
TEST_F(Purchases, AreOverForADeviceWhosePlayerHasLoggedOut) {
    settings::set("keys", 0);
    server::reply("upload_data_v4.php", server::Reply{.cut = true, .once = true});
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2}));
    pay("paid");
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_PURCHASES", -1), 1);
    LoginManager::logout(true);
    ASSERT_TRUE(waitFor([] { return GameManager::getInstance()->getUserNo() == 0; }));
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_PURCHASES", -1), 0);
}

// The transaction is asked for until the payment service answers, and brings its diamonds once.
TEST_F(GameTest, APaymentThroughMyCardOutlastsALostAnswer) {
    start({.market = "TAIWAN"});
    giveDragon(3);
    constexpr auto page = "web/mycard/mycard_complete.php";
    int diamonds = UserStatus::getCash(), balls = Item::getItemInfo(ItemNo::eventBall);
    auto pay = [&](int pack, int friendNo, bool isEvent) {
        ASSERT_TRUE(InAppPurchase::buyTaiwanCashItem(pack, friendNo, isEvent));
        ASSERT_TRUE(waitFor([] { return !phone::openPurchase().empty(); }));
        phone::answerPurchase("paid");
        settle();
    };
    server::reply(page, server::Reply{.cut = true});
    pay(10, 0, true);
    EXPECT_EQ(UserStatus::getCash(), diamonds);
    see(text("paymentChecked"));
    server::reply(page, R"({"ResultCode":1,"amount":12345})");
    InAppPurchase::settle();
    settle();
    EXPECT_EQ(UserStatus::getCash(), diamonds) << "nothing has that price";
    server::replyAsUsual(page);
    size_t asked = server::requests(page).size();
    for (int i = 0; i < 3; ++i) InAppPurchase::settle();
    settle();
    EXPECT_EQ(server::requests(page).size(), asked + 1);
    EXPECT_EQ(UserStatus::getCash(), diamonds + 3600);
    EXPECT_EQ(Item::getItemInfo(ItemNo::eventBall), balls + 1500);

    // Its player has gone on elsewhere, and the service says yes only once.
    auto elsewhere = DBManager::getUserDataJson();
    server::reply("upload_data_v4.php", server::Reply{.cut = true, .once = true});
    pay(0, 0, false);
    ASSERT_TRUE(DBManager::setUserData(*elsewhere, GameManager::getInstance()->getUserNo(), "Mina"));
    server::reply(page, R"({"ResultCode":0})");
    InAppPurchase::settle();
    settle();
    EXPECT_EQ(UserStatus::getCash(), diamonds + 3625);
    server::replyAsUsual(page);

    pay(0, 7, false);
    EXPECT_EQ(UserStatus::getCash(), diamonds + 3625);
    auto sent = server::requests("social/givecash_mycard.php");
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0]["cashCode"], "25");
    InAppPurchase::completed(server::requests(page).back()["CP_TxID"]);  // the app reports it again
    settle();
    EXPECT_EQ(server::requests("social/givecash_mycard.php").size(), 1u);
}

// The service may say yes only once, and to nobody.
TEST_F(GameTest, APaymentThroughMyCardWaitsForAPayerWhoHasLeft) {
    start({.market = "TAIWAN"});
    giveDragon(3);
    constexpr auto page = "web/mycard/mycard_complete.php";
    int diamonds = UserStatus::getCash(), payer = GameManager::getInstance()->getUserNo();
    server::reply(page, {.body = R"({"ResultCode":1,"amount":50})", .delay = 2, .once = true});
    server::reply(page, R"({"ResultCode":0})");
    ASSERT_TRUE(InAppPurchase::buyTaiwanCashItem(0, 0, false));
    ASSERT_TRUE(waitFor([] { return !phone::openPurchase().empty(); }));
    phone::answerPurchase("paid");
    advance(1);
    GameManager::getInstance()->setUserNo(payer + 1);
    advance(3);
    EXPECT_EQ(UserStatus::getCash(), diamonds);
    GameManager::getInstance()->setUserNo(payer);
    InAppPurchase::settle();
    settle();
    EXPECT_EQ(UserStatus::getCash(), diamonds + 25);
}

// The service may also hang. The player goes on meanwhile.
TEST_F(GameTest, APaymentThroughMyCardHoldsUpNothingElse) {
    start({.market = "TAIWAN"});
    giveDragon(3);
    constexpr auto page = "web/mycard/mycard_complete.php";
    server::reply(page, {.body = R"({"ResultCode":1,"amount":50})", .delay = 20});
    ASSERT_TRUE(db::exec("test", "INSERT INTO TB_PAYMENTS (USER_NO, TX) VALUES (?, 'late')",
                         GameManager::getInstance()->getUserNo()));
    int diamonds = UserStatus::getCash();
    for (int i = 0; i < 3; ++i) InAppPurchase::settle();
    ASSERT_TRUE(waitFor([=] { return server::requests(page).size() == 1; }));
    bool isAnswered = false;
    NetworkManager::getInstance()->loadJson("cashEvent.php", {}, [&](const Reply&) { isAnswered = true; });
    advance(2);
    EXPECT_TRUE(isAnswered);
    EXPECT_EQ(UserStatus::getCash(), diamonds);
    advance(20);
    EXPECT_EQ(UserStatus::getCash(), diamonds + 25);
    EXPECT_EQ(server::requests(page).size(), 1u);
}

// An app before this one wrote down what was on its way to a friend without naming the purchase.
TEST_F(Purchases, AreNotClosedByAnOlderGift) {
    ASSERT_TRUE(db::exec("test", "INSERT INTO TB_EXCHANGES (KEY, NAME, FORM, PRICE, REASON) VALUES"
                                 " ('a', 'diamonds for a friend', '{\"cashCode\":\"10\"}', '|', ''),"
                                 " ('b', 'mycard gift', '{\"cashCode\":\"25\"}', '|', '')"));
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2, .friendNo = 7}));
    ASSERT_TRUE(db::exec("test", "INSERT INTO TB_PAYMENTS (USER_NO, FRIEND_NO) VALUES (1, 7)"));
    Exchange::settle();
    settle();
    EXPECT_EQ(server::requests("social/givecash.php").size(), 1u);
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_PURCHASES", -1), 1);
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_PAYMENTS WHERE NOT IS_DONE", -1), 1);
}

TEST_F(Purchases, ArriveAlsoWhereNobodyKnowsWhoAsked) {
    InAppPurchase::completed(2);
    settle();
    EXPECT_EQ(ScenarioManager::getScenarioPackage(), 2);
    EXPECT_EQ(gained(), 0);
}

TEST_F(Purchases, OpenTheCastleInTheSky) {
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = Purchase::SkyCastle}));
    InAppPurchase::completed(1);
    settle();
    EXPECT_EQ(ScenarioManager::getScenarioParameter(), 2);
    Screens::open("Worldmap");
    settle();
    EXPECT_EQ(ScenarioManager::getSkyCastleScenarioStatus(), 1);
    EXPECT_EQ(gained(), 0);
}

TEST_F(Purchases, WaitForRoomOnTheDevice) {
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2}));
    ASSERT_TRUE(db::script("PRAGMA query_only = 1"));
    java::call(java::activity, "CashUpdate", 5);  // for a video
    pay("paid");
    EXPECT_EQ(gained(), 0);
    ASSERT_TRUE(db::script("PRAGMA query_only = 0"));
    InAppPurchase::settle();
    settle();
    EXPECT_EQ(gained(), 75);
}

TEST_F(GameTest, APaymentThroughMyCardWaitsForRoomOnTheDevice) {
    start({.market = "TAIWAN"});
    giveDragon(3);
    int diamonds = UserStatus::getCash();
    ASSERT_TRUE(InAppPurchase::buyTaiwanCashItem(10, 0, false));
    ASSERT_TRUE(waitFor([] { return !phone::openPurchase().empty(); }));
    {
        FullTable receipts("TB_RECEIPTS");
        phone::answerPurchase("paid");
        settle();
    }
    InAppPurchase::settle();
    settle();
    EXPECT_EQ(UserStatus::getCash(), diamonds + 2100);
}

}  // namespace
