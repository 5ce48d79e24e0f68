#include "Classes/Manager/Scrambled.h"
#include "tests/Intro/player.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/LoadingLayer.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/ItemCode.h"
#include "server/server.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

const char* const uploads = "upload_data_v4.php";

class Save : public SignInTest {
protected:
    void SetUp() override {
        startGame();
        play(7, "Mina");
        move("first");
    }
    std::vector<std::string> counts() {
        std::vector<std::string> all;
        for (auto& request : server::requests(uploads)) all.push_back(request["saveCnt"]);
        return all;
    }
    std::function<void()> note(const std::string& line) {
        return [this, line] { log.push_back(line); };
    }

    std::vector<std::string> log;
};

TEST_F(Save, OneUploadRunsAtATimeAndTheNextServesAllThatWait) {
    server::reply(uploads, {.body = R"({"r":1})", .delay = 1});
    LoginManager::save(note("first"));
    LoginManager::save(note("second"));
    LoginManager::save(note("third"), {.loading = false});
    advance(0.5);
    move("later");
    EXPECT_THAT(counts(), ElementsAre("1"));

    advance(0.7);
    EXPECT_THAT(log, ElementsAre("first"));
    EXPECT_EQ(moves(), 1) << "what came later was not sent yet";
    EXPECT_THAT(counts(), ElementsAre("1", "2"));
    advance(1.2);
    EXPECT_THAT(log, ElementsAre("first", "second", "third"));
    EXPECT_EQ(moves(), 0);
    EXPECT_EQ(DBManager::getSaveCnt(), 2);
}

TEST_F(Save, WhatTheServerRefusesStaysHereAndIsToldToThePlayer) {
    struct {
        const char* reply;
        bool quiet;
        std::string says;
    } cases[] = {
        {R"({"r":-1,"saveDate":"5 May"})", false, text("logoutSaveWarning", "5 May")},
        {R"({"r":-1,"saveDate":"6 May"})", true, text("logoutSaveWarning", "6 May")},
        {R"({"r":0})", false, text("dataSaveFailed")},
        {"<html>", false, text("dataSaveFailed")},
        {R"({"r":-3})", true, text("dataSaveFailed")},
    };
    EXPECT_FALSE(LoginManager::isUploadRefused());
    for (auto& [reply, quiet, says] : cases) {
        SCOPED_TRACE(reply);
        play(7, "Mina");
        move("first");
        server::reply(uploads, reply);
        LoginManager::save(note("taken"), {.failed = note("failed"), .loading = !quiet});
        LoginManager::save(note("taken"));  // would be refused as well
        see(says);
        EXPECT_EQ(DBManager::getSaveCnt(), 0);
        EXPECT_EQ(moves(), 1);
        EXPECT_TRUE(LoginManager::isUploadRefused());
        bool signsOut = says != text("dataSaveFailed");
        tap(text(signsOut ? "logout" : "ok"));
        EXPECT_EQ(LoginManager::isUploadRefused(), !signsOut) << "the next player's is another state";
        Director::get().replace(Scene::of(Layer::create()));
        advance(0.5);
    }
    EXPECT_THAT(log, ElementsAre());
    EXPECT_EQ(counts().size(), std::size(cases));
}

TEST_F(Save, WhatGetsLostIsSentAgainByTheNext) {
    server::reply(uploads, {.cut = true, .once = true});
    LoginManager::save(note("taken"), {.failed = note("failed")});
    LoginManager::save({}, {.failed = note("failed too")});
    see(text("networkError"));
    EXPECT_THAT(log, ElementsAre("failed", "failed too"));
    EXPECT_EQ(moves(), 1);

    server::reply(uploads, R"({"r":1})");
    LoginManager::save(note("taken"));
    advance(0.2);
    EXPECT_THAT(counts(), ElementsAre("1", "1"));
    EXPECT_EQ(log.back(), "taken");

    server::reply(uploads, {.cut = true, .once = true});
    LoginManager::save();
    see(text("dataSaveFailed"));  // and not to try again what was done
}

// The server has it, and the player goes on.
TEST_F(Save, WhatWasTakenWithoutAWordIsTakenAgain) {
    for (const char* later : {"second", "third"}) {
        server::reply(uploads, {.lost = true, .once = true});
        LoginManager::save(note("taken"));
        see(text("networkError"));
        tap("OK");
        move(later);
        LoginManager::save(note(later));
        waitFor([&] { return moves() == 0; });
    }
    EXPECT_THAT(log, ElementsAre("second", "third"));
    EXPECT_THAT(counts(), ElementsAre("1", "1", "2", "2"));
    EXPECT_FALSE(LoginManager::isUploadRefused());
}

TEST_F(Save, ScreenStaysBusyWhileSomebodyWaits) {
    auto isBusy = [] { return Director::get().running()->child(LoadingLayer::tag) != nullptr; };
    server::reply(uploads, {.body = R"({"r":1})", .delay = 1});
    LoginManager::save([] { LoginManager::save([] { LoginManager::save({}, {.loading = false}); }); });
    for (bool busy : {true, true, false}) {
        advance(0.6);
        EXPECT_EQ(isBusy(), busy) << counts().size();
        advance(0.5);
    }
    EXPECT_EQ(counts().size(), 3U);
}

TEST_F(Save, AClosedWindowHearsNothing) {
    server::reply(uploads, {.body = R"({"r":1})", .delay = 1});
    Popup* window = Popup::create();
    window->show(windowHost());
    afterSave(window, note("bought"));
    window->hide();
    advance(2);
    EXPECT_EQ(DBManager::getSaveCnt(), 1);
    EXPECT_THAT(log, ElementsAre());
}

TEST_F(Save, ALateAnswerDoesNotReachTheNextPlayer) {
    server::reply(uploads, {.body = R"({"r":1})", .delay = 1});
    LoginManager::save(note("taken"));
    advance(0.5);
    LoginManager::logout(false);
    Director::get().replace(Scene::of(Layer::create()));  // the title would upload, too
    play(8, "Bo");
    move("of Bo");
    advance(2);
    EXPECT_EQ(DBManager::getSaveCnt(), 0);
    EXPECT_EQ(moves(), 1);
    EXPECT_THAT(log, ElementsAre());
}

TEST_F(Save, ServerEndsTheSession) {
    settings::set("loginCount", 5);
    settings::set("PUSH", "key");
    settings::set("keys", 1);
    server::reply("data_set_v2.php", {.cut = true});
    server::reply(uploads, R"({"r":-2,"msg":"See you %s"})");
    LoginManager::save(note("taken"));
    see("See you %s");
    EXPECT_EQ(userInFile(), 0);
    EXPECT_EQ(GameManager::getInstance()->getUserNo(), 0);
    EXPECT_FALSE(settings::has("loginCount"));
    EXPECT_EQ(settings::get("PUSH", ""), "key");
    EXPECT_TRUE(NetworkManager::knowsKeys()) << "it is the same server";

    LoginManager::save({}, {.failed = note("nobody plays")});
    advance(1);
    EXPECT_EQ(counts().size(), 1U) << "an empty state must never take the place of the server's";
    EXPECT_THAT(log, ElementsAre("nobody plays"));
}

// Whatever becomes of the answers: an egg is either a code or in the bag, and the next save is taken.
TEST_F(Save, EggBecomesACodeOrStays) {
    const char *count = "save_count.php", *make = "trade/item_to_code.php";
    const struct {
        const char *path, *body;
        bool cut, lost;
        bool made;
        std::string says;
    } cases[] = {
        {make, nullptr, false, false, true, "The code for"},
        {count, nullptr, true, false, false, text("networkError")},
        {count, nullptr, false, true, false, text("networkError")},
        {count, R"({"r":0})", false, false, false, text("networkError2")},
        {make, nullptr, true, false, true, text("paidLater")},
        {make, nullptr, false, true, true, text("paidLater")},
        {make, R"({"r":-3,"msg":"Not this one"})", false, false, false, "Not this one"},
    };
    constexpr int egg = 3;
    ASSERT_TRUE(Item::updateUserItem(ItemType::Egg, egg, 1, "test"));
    ASSERT_TRUE(UserStatus::updateCash(10, "test"));
    std::string scrambled = encodeXOR(egg);
    for (auto& [path, body, cut, lost, made, says] : cases) {
        SCOPED_TRACE(std::string(path) + (body ? body : cut ? " isn't reached" : lost ? " is lost" : ""));
        if (body) server::reply(path, {.body = body, .once = true});
        else if (cut || lost) server::reply(path, {.cut = cut, .lost = lost, .once = true});
        LoginManager::save();
        requestItemToCode(scrambled, note("made"));
        LoginManager::save();
        see(says);
        settle();
        Exchange::settle();
        settle();
        if (made) see("The code for");
        EXPECT_EQ(Item::getMyItemEggCnt(egg), !made);
        EXPECT_EQ(UserStatus::getCash(), made ? 0 : 10);
        move("later");
        LoginManager::save();
        EXPECT_TRUE(waitFor([&] { return moves() == 0; }));
        EXPECT_FALSE(LoginManager::isUploadRefused());
        if (made) {
            ASSERT_TRUE(Item::updateUserItem(ItemType::Egg, egg, 1, "test"));
            ASSERT_TRUE(UserStatus::updateCash(10, "test"));
        }
        Director::get().replace(Scene::of(Layer::create()));
        advance(0.1);
    }
    EXPECT_THAT(log, ElementsAre("made"));
}

}  // namespace
