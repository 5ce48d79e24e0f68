#include "tests/Intro/player.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "server/server.h"

namespace {

class Sms : public SignInTest {
protected:
    void ask(const std::string& phoneNumber) {
        startGame({.phoneNumber = phoneNumber});
        Screens::createWindow("SMSAgreePopup")->show(windowHost());
    }
    std::string told(const std::string& path, const std::string& field) {
        waitFor([&] { return !server::requests(path).empty(); });
        auto all = server::requests(path);
        return all.empty() ? "nothing" : all.back()[field];
    }
};

TEST_F(Sms, TheDevicesOwnNumberIsTaken) {
    ask("+48600100200");
    tap(text("agree2"));
    see(text("smsAgreeConfirmTitle"));
    gone(text("smsAgreeTitle"));
    EXPECT_EQ(told("member/collect/tel.hb", "tel"), "+48600100200");
    EXPECT_EQ(told("account/users_phone.php", "phoneNum"), "+48600100200");
}

TEST_F(Sms, PlayerIsAskedForTheNumberThatTheDeviceDoesNotKnow) {
    ask("");
    tap(text("agree2"));
    see(text("smsRegisterComment"));
    tap("OK");
    gone(text("smsRegisterComment"));
    see(text("smsAgreeTitle"));

    tap(text("agree2"));
    tapTag(1);
    type("600100\n");
    server::reply("member/collect/tel.hb", {.body = R"({"rs":4})", .once = true});
    tap("OK");
    see(text("networkError4"));
    tap("OK");
    gone(text("networkError4"));
    tap("OK");
    see(text("smsAgreeConfirmTitle"));
    gone(text("smsAgreeTitle"));
    EXPECT_FALSE(isSeen(text("smsRegisterComment")));
    EXPECT_EQ(told("account/users_phone.php", "phoneNum"), "600100");
}

TEST_F(Sms, WhoDeclinesIsNotAskedForAnything) {
    ask("+48600100200");
    tap(text("notAgree"));
    gone(text("smsAgreeTitle"));
    EXPECT_EQ(told("account/users_phone.php", "check"), "0");
    EXPECT_EQ(told("account/users_phone.php", "phoneNum"), "");
    EXPECT_TRUE(server::requests("member/collect/tel.hb").empty());
}

}  // namespace
