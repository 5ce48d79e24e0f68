#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Event/Event3th.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/files/settings.h"
#include "tests/support/game.h"

namespace {

class Anniversary : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
        ASSERT_TRUE(player::setDiamonds(100) && player::setGold(0));
        settings::set("threeYearEvent", true);
    }
    static constexpr auto path = "event/threeYearEvent.php";
};

TEST_F(Anniversary, BringsWhatTheServerDraws) {
    constexpr int box = 302;
    struct {
        const char* reply;
        bool isPaid;
        int diamonds, gold, boxes, package;
        bool goesOn;  // the event
    } const spins[] = {
        {"{}", true, 100, 0, 0, 0, true},
        {R"({"result":3,"item":{"itemNo":6}})", true, 100, 0, 0, 0, true},
        {R"({"result":1,"item":{"itemNo":-1}})", false, 100, 0, 0, 0, false},
        {R"({"result":2,"gold":500,"item":{"itemNo":6}})", true, 123, 500, 0, 0, false},
        {R"({"result":1,"gold":500,"item":{"itemNo":8}})", false, 123, 1000, 1, 0, false},
        {R"({"result":2,"item":{"itemNo":3}})", true, 113, 1000, 1, 2, false},
    };
    for (auto& [reply, isPaid, diamonds, gold, boxes, package, goesOn] : spins) {
        SCOPED_TRACE(reply);
        server::reply(path, reply);
        anniversary::spin.begin(windowHost(), anniversary::offer(isPaid), [](auto&) {});
        settle();
        EXPECT_EQ(UserStatus::getCash(), diamonds);
        EXPECT_EQ(UserStatus::getMoney(), gold);
        EXPECT_EQ(Item::getItemInfo(box), boxes);
        EXPECT_EQ(ScenarioManager::getScenarioPackage(), package);
        EXPECT_EQ(settings::get("threeYearEvent", false), goesOn);
    }
}

TEST_F(Anniversary, WhatHasToBeWrittenDownStaysUntilItIs) {
    server::reply(path, R"({"result":1,"gold":33333,"item":{"itemNo":12},"msg":"Your code is HOOD"})");
    Screens::openWindow("Event3thPopup");
    tap("slot/btn_go");
    see("33,333");
    tap("OK");
    for (const char* choice : {"Cancel", "OK"}) {
        see("Your code is HOOD");
        tap("OK");
        see("Did you write it all down");
        tap(choice);
    }
    gone("Your code is HOOD");
    see("slot/btn_bg");
}

}  // namespace
