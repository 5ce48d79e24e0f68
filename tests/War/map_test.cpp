#include "Classes/Common/Screens.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/LoginManager.h"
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
        Screens::open("WarWorldmap", {});
        see("war/bt_war_bag");
    }
};

// The old map still moves while it fades.
TEST_F(WarMap, IsLeftByLoggingOut) {
    LoginManager::logout(false);
    advance(5);
    see("intro/intro_text");
}

}  // namespace
