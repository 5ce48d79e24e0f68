#include "Classes/Colosseum/WarColosseumScene.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/War/WarPlacing.h"
#include "tests/support/game.h"

namespace {

class WarMap : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        becomeExperienced();
        ASSERT_TRUE(WarManager::updateMyWarStatus(7, true));
        WarManager::getInstance()->initVars(Reply::parse(
            R"({"war_no":7,"war_side":1,"war_status":1,"war_started":1,"light_users":3,"dark_users":4})"));
        open();
    }
    static void open() { Screens::open("WarWorldmap", {}); }
};

// The old map still moves while it fades.
TEST_F(WarMap, IsLeftByLoggingOut) {
    see("war/bt_war_bag");
    LoginManager::logout(false);
    advance(5);
    see("intro/intro_text");
}

// As somebody else has signed in on this phone meanwhile.
TEST_F(WarMap, BringsWhatWasPaidBefore) {
    see("war/bt_war_bag");
    int diamonds = UserStatus::getCash(), payer = GameManager::getInstance()->getUserNo();
    ASSERT_TRUE(InAppPurchase::buyCashItem({.kind = 2}));
    GameManager::getInstance()->setUserNo(payer + 1);
    InAppPurchase::completed(70);
    advance(1);
    GameManager::getInstance()->setUserNo(payer);
    open();
    EXPECT_TRUE(waitFor([=] { return UserStatus::getCash() == diamonds + 70; }));
}

// The trap is used up at once, and set up once, with the record that is true then.
TEST_F(WarMap, TheServerHearsLaterOfWhatIsSetUp) {
    constexpr auto path = "war/update_user_war_progress.php";
    ASSERT_TRUE(player::have(258, 1));
    see("war/bt_war_bag");
    auto map = dynamic_cast<HubMap*>(Director::get().running()->firstChild());
    server::reply(path, {.lost = true, .once = true});
    placeWarItem(map, *Item::getItemByNo(258), 2, true);
    EXPECT_TRUE(Item::getUserItem(ItemType::War).empty());
    EXPECT_EQ(WarManager::getInstance()->traps[1], 258);
    tap("OK");
    see("intro/intro_text");

    ASSERT_TRUE(WarManager::updateWarMoney(77));
    open();
    ASSERT_TRUE(waitFor([=] { return server::requests(path).size() == 2; }));
    see("item/medium/258");
    auto asked = server::requests(path);
    EXPECT_EQ(asked[0]["key"], asked[1]["key"]);
    EXPECT_EQ(Reply::parse(asked[1]["user_data"])["USER"][1].asInteger(), 77);
    EXPECT_TRUE(waitFor([] { return server::requests("war/update_bomb_trap.php").size() == 1; }));
}

// The server hears of it when it can.
TEST_F(WarMap, WhatIsReportedHoldsNobodyUp) {
    for (auto path : {"war/update_user_war_progress.php", "war/update_war_kills.php"})
        server::reply(path, {.delay = 10});
    auto explore = [this](const char* event) {
        server::reply("war/get_war_event.php", event);
        Screens::open({"WarAdventure", 26});
        for (double pause : {2, 1}) {
            advance(pause);
            tap({400, 240});
        }
    };
    explore(R"({"event":4,"bombNo":256})");
    see("A bomb!");
    tap("OK");
    advance(20);
    explore(R"({"event":5,"trapNo":258})");
    see("Snap!");
    tap("OK");
    advance(20);
    see("war/bt_war_bag");

    Ref<Dragon> mine = Dragon::getVisibleDragon();
    bool hasLeft = false;
    Layer* on = Layer::create();
    Director::get().replace(Scene::of(on));
    on->add(WarColosseumResultLayer::create(WarDuelEnd({.field = 1, .gold = 50}, false, mine, mine),
                                            [&] { hasLeft = true; }));
    advance(2);
    tap({400, 240});
    EXPECT_TRUE(hasLeft);
}

}  // namespace
