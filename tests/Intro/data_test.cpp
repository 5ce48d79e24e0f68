#include "tests/Intro/player.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Event/Event3th.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "server/server.h"

namespace {

class Data : public SignInTest {
protected:
    void SetUp() override {
        startGame();
        play(7, "Mina");
        ASSERT_TRUE(UserStatus::updateCash(100, "test"));
        settings::set("threeYearEvent", true);
    }
    void choose(Node* window, const std::string& reply) {
        server::reply("event/threeYearEvent.php", {.body = reply, .delay = 0.5});
        event3th("A&B", 10, whileAlive(window, [this](const Reply&) { ++answers; }),
                 whileAlive(window, [this] { ++failures; }));
    }
    int answers = 0, failures = 0;
};

TEST_F(Data, AnniversaryPrizeIsGrantedAlsoWhenItsWindowIsGone) {
    Popup* window = Popup::create();
    window->show(windowHost());
    choose(window, R"({"result":2,"gold":500,"item":{"itemNo":6}})");
    window->hide();
    advance(1);
    EXPECT_EQ(answers + failures, 0);
    EXPECT_EQ(UserStatus::getCash(), 123);
    EXPECT_EQ(UserStatus::getMoney(), 500);
    EXPECT_FALSE(settings::get("threeYearEvent", true));
    EXPECT_EQ(server::requests("event/threeYearEvent.php").at(0)["check"], "A&B");
    EXPECT_EQ(server::requests("upload_data_v4.php").size(), 1U);
}

TEST_F(Data, WithoutAPrizeNothingChanges) {
    for (const char* reply : {R"({"result":3,"item":{"itemNo":6}})", "{"})
        choose(windowHost(), reply), advance(1);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(UserStatus::getCash(), 100);
    EXPECT_TRUE(settings::get("threeYearEvent", false));

    choose(windowHost(), R"({"result":1,"item":{"itemNo":-1}})");
    advance(1);
    EXPECT_EQ(UserStatus::getCash(), 100);
    EXPECT_FALSE(settings::get("threeYearEvent", true));
}

TEST_F(Data, StoryPackageIsAPrizeToo) {
    choose(windowHost(), R"({"result":1,"item":{"itemNo":3}})");
    advance(1);
    EXPECT_EQ(ScenarioManager::getScenarioPackage(), 2);
}

// --- news by SMS ------------------------------------------------------------------------------------------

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
