#include "tests/Intro/player.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Intro/LoginChoice.h"
#include "Classes/Intro/MerovanLoginPopup.h"
#include "Classes/Intro/SnsLoginManager.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "server/server.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

class Login : public SignInTest {
protected:
    void open(const char* window) {
        Screens::createWindow(window)->show(windowHost());
        advance(0.5);
    }
    // Fields are found by what stands in them while they are empty.
    void fill(std::initializer_list<std::pair<std::string, std::string>> fields) {
        for (auto& [field, typed] : fields) {
            tap(field);
            type(typed + "\n");
        }
    }
    void closeMessage(const std::string& message) {
        see(message);
        tap("OK");
        gone(message);
    }
    server::Request asked(const std::string& path) {
        EXPECT_TRUE(waitFor([&] { return !server::requests(path).empty(); })) << path;
        auto all = server::requests(path);
        return all.empty() ? server::Request() : all.back();
    }
    int userNo() { return GameManager::getInstance()->getUserNo(); }
};

// --- the account service ----------------------------------------------------------------------------------

TEST_F(Login, NewPlayerComesBackToTheSameGameOnAnEmptyDevice) {
    startGame();
    open("MerovanLoginPopup");
    tap("Sign up");
    fill({{text("parvolenID"), "mina1"},
          {text("parvolenEmail"), "mina@example.com"},
          {"PASSWORD", "drag&n +1%41"},
          {"RE-TYPE PASSWORD", "drag&n +1%41"}});
    tap("OK");
    see("NICKNAME");
    gone(text("loginMessage"));  // the account is made
    fill({{"NICKNAME", "Mina & Co"}});
    tap("OK");
    waitFor([&] { return userNo() > 0; });
    EXPECT_EQ(GameManager::getInstance()->getUserNick(), "Mina & Co");
    int mina = userNo();

    ASSERT_TRUE(db::exec("test", "UPDATE TB_USER SET HEALTH = 4"));
    LoginManager::save();
    LoginManager::save();
    waitFor([] { return DBManager::getSaveCnt() == 2; });
    LoginManager::logout(true);
    waitFor([&] { return userNo() == 0; });
    EXPECT_EQ(userInFile(), 0);

    Director::get().replace(Scene::of(Layer::create()));
    open("MerovanLoginPopup");
    see("mina1");  // as it was typed the last time
    fill({{text("loginMent10"), "wrong"}});
    tap(text("login"));
    closeMessage(text("loginError1"));
    tap("•••••");
    type("\b\b\b\b\bdrag&n +1%41\n");
    tap(text("login"));
    waitFor([&] { return userNo() > 0; });
    EXPECT_EQ(userNo(), mina);
    EXPECT_EQ(userInFile(), mina);
    EXPECT_EQ(DBManager::getMyHealth(), 4);
    EXPECT_EQ(DBManager::getSaveCnt(), 4) << "the sign-in took a number of its own";
    EXPECT_EQ(settings::get("accountLinked", 0), 1);
}

TEST_F(Login, SignUpSaysWhatIsWrongAndSendsNothing) {
    startGame();
    struct {
        const char *id, *email, *password, *again, *says;
    } cases[] = {
        {"", "a@b", "a23456789012345678901", "", "enterID"},
        {"a@bc", "a@b", "a2345", "a2345", "signupError1"},
        {"a@bc", "a@b", "a23456789012345678901", "", "signupError1"},
        {"a@bc", "", "a23456", "a23456", "enterIdWarning"},
        {"abcd", "ab", "a23456", "a23456", "enterEmail"},
        {"abcd", "a@b", "a23456", "a23457", "passNotMatch"},
        {"abc", "a@b", "a23456", "a23456", "signupError8"},
        {"abcd", "a@b", "a2!456", "a2!456", "signupError8"},
    };
    for (auto& [id, email, password, again, says] : cases) {
        SCOPED_TRACE(says);
        open("MerovanSignupPopup");
        for (auto& [field, typed] : {std::pair(1, id), {2, email}, {3, password}, {4, again}}) {
            tapTag(field);
            type(typed + std::string("\n"));
        }
        tap("OK");
        see(text(says));
        Director::get().replace(Scene::of(Layer::create()));
    }
    EXPECT_TRUE(server::requests("member/join/register.hb").empty());
}

// --- the sign-in reply ------------------------------------------------------------------------------------

TEST_F(Login, GameThatCannotBeRestoredLeavesThePlayerOutside) {
    startGame();
    const char* replies[] = {
        R"({"result":1,"NO":"7","Nick":"Mina","UserData":"{\"VERSION\":3,\"BO","save_cnt":5})",
        R"({"result":1,"NO":"7","Nick":"Mina","UserData":"{\"VERSION\":3}","save_cnt":5})",
        R"({"result":1,"NO":"7","Nick":"Mina","save_cnt":5})",
        R"({"result":1,"Nick":"Mina","UserData":""})",
    };
    for (const char* reply : replies) {
        SCOPED_TRACE(reply);
        LoginManager::onCompleteLogin(Reply::parse(reply));
        closeMessage(text("restoreFailed"));
        EXPECT_EQ(userNo(), 0);
        EXPECT_EQ(userInFile(), 0) << "the next start would upload it";
        LoginManager::save();
    }
    advance(0.2);
    EXPECT_TRUE(server::requests("upload_data_v4.php").empty());
}

TEST_F(Login, RefusalsAndBansAreToldAndSignNobodyIn) {
    startGame();
    for (const char* reply :
         {R"({"result":0,"msg":"No 100%s"})", R"({"result":1,"banned":1,"msg":"No 100%s"})"})
        for (auto complete : {LoginManager::onCompleteLogin, LoginManager::onCompleteSignup}) {
            complete(Reply::parse(reply));
            closeMessage("No 100%s");
            EXPECT_EQ(userNo(), 0);
        }
}

TEST_F(Login, ReplyBringsRaidsAndTheSaveCount) {
    startGame();
    settings::set("RAID_NOTICE", true);
    LoginManager::onCompleteLogin(Reply::parse(
        R"({"result":1,"NO":"7","Nick":"Mina","UserData":"","save_cnt":12,"raid":0,"raid_notice":"soon",)"
        R"("raid_url":"http://x/","pushStatus":1})"));
    EXPECT_EQ(DBManager::getSaveCnt(), 12);
    EXPECT_FALSE(settings::get("RAID_NOTICE", true));
    EXPECT_EQ(settings::get("RAID_URL", ""), "http://x/");
    EXPECT_EQ(GameManager::getInstance()->raidNotice, "soon");
    EXPECT_TRUE(GameManager::getInstance()->pushOn);
    EXPECT_EQ(settings::get("loginCount", 0), 1);
}

// --- accounts elsewhere -----------------------------------------------------------------------------------

TEST_F(Login, FacebookPlayerGetsANicknameAndIsKnownFromThenOn) {
    startGame({.pushKey = "push&key"});
    SnsLoginManager::login(Partner::Facebook);
    fill({{"NICKNAME", "Mina"}});
    tap("OK");
    waitFor([&] { return userNo() > 0; });
    int mina = userNo();
    auto first = asked("member/login/logging_process_etc.hb"), signup = asked("account/signup_new.php");
    EXPECT_EQ(first["type"] + first["gi"] + first["push"], "FW1push&key");
    EXPECT_EQ(first["auth"].size(), 32U);
    EXPECT_EQ(signup["FBID"], first["user"]);
    EXPECT_EQ(signup["enc"].size(), 40U);
    EXPECT_EQ(signup["an"], asked("account/login_new.php")["an"]);

    LoginManager::logout(false);
    SnsLoginManager::login(Partner::Facebook);
    waitFor([&] { return userNo() > 0; });
    EXPECT_EQ(userNo(), mina);
}

TEST_F(Login, NewPlayerHasTheNumberThatTheGamesServerTells) {
    startGame();
    server::reply("account/login_new.php", R"({"result":2,"an":4711})");
    SnsLoginManager::login(Partner::Facebook);
    fill({{"NICKNAME", "Mina"}});
    tap("OK");
    EXPECT_EQ(asked("account/signup_new.php")["an"], "4711");
}

TEST_F(Login, PartnersSignInWhereTheirEditionKeepsItsPlayers) {
    struct {
        const char* market;
        Partner partner;
        const char *path, *id;
    } cases[] = {{"INDONESIA", Partner::Pellwick, "account/login_pk.php", "PKID"},
                 {"POLAND", Partner::Tovrastel, "account/login_pol.php", "TOVRASID"},
                 {"TAIWAN", Partner::GooglePlus, "account/login_chn.php", "oldUser"},
                 {"AMAZON", Partner::Amazon, "member/login/logging_process_etc.hb", "user"}};
    // The market is read once for each process, so that each case needs its own.
    for (auto& [market, partner, path, id] : cases) {
        EXPECT_EXIT(
            {
                startGame({.market = market});
                if (partner == Partner::GooglePlus) SnsLoginManager::login(partner);
                else showLoginPopup("parvolen", windowHost());
                auto request = asked(path);
                _exit(request.has(id) && !request[id].empty() ? 0 : 1);
            },
            testing::ExitedWithCode(0), "")
            << market;
    }
}

TEST_F(Login, RunningGameIsTiedToAnAccount) {
    startGame();
    play(7, "Mina");
    struct {
        const char* reply;
        std::string says;
    } cases[] = {
        {"{}", text("loginMent8")},
        {R"({"result":0,"msg":"Ask us"})", "Ask us"},
        {R"({"result":2,"id":"bo"})", text("loginMent9", "bo")},
        {R"({"result":2,"id":""})", text("loginMent13")},
        {R"({"result":1})", text("loginMent5")},
    };
    open("MerovanLoginPopup");
    for (auto& [reply, says] : cases) {
        see(text("loginMent11"));
        EXPECT_EQ(settings::get("accountLinked", 0), 0);
        server::reply("account/link.php", reply);
        tap("intro/bt_facebook2");
        closeMessage(says);
    }
    gone(text("loginMent11"));
    EXPECT_EQ(settings::get("accountLinked", 0), 1);
    open("MerovanLoginPopup");
    tap("intro/bt_exit");
    gone(text("loginMent11"));
    EXPECT_TRUE(asked("account/link.php").has("FBID"));
    EXPECT_EQ(userNo(), 7);
}

TEST_F(Login, SignUpIsClosedForChineseDevicesOutsideTheirEditions) {
    startGame({.language = "zh-TW"});
    open("MerovanLoginPopup");
    tap(text("signUp"));
    see(text("signupBlockMsg"));
    Director::get().replace(Scene::of(Layer::create()));
    SnsLoginManager::login(Partner::Facebook);
    see(text("signupBlockMsg"));
    EXPECT_FALSE(isSeen("NICKNAME"));
}

// --- the publisher's accounts -----------------------------------------------------------------------------

TEST_F(Login, PublisherAsksForTheNicknameUntilItFits) {
    startGame({.market = "TAIWAN"});
    open("MerovanSignupPopup");
    int field = 0;
    for (const char* typed : {"mina1\n", "mina@example.com\n", "drag&n1\n", "drag&n1\n"}) {
        tapTag(++field);
        type(typed);
    }
    tap(text("ok"));
    fill({{"NICKNAME", "Mina Mina Mina Mina"}});
    tap(text("ok"));
    see(text("nickNameTooLong"));
    back();
    server::reply("account/signup_chn.php",
                  {.body = R"({"result":2,"id":"mina1","pw":"drag&n1"})", .once = true});
    tap("Mina Mina Mina Mina");
    type("\b\b\b\b\b\b\b\b\b\b\b\b\b\b\n");
    tap(text("ok"));
    fill({{"NICKNAME", "Mina"}});
    gone("Mina Mina");
    tap(text("ok"));
    waitFor([&] { return userNo() > 0; });
    auto last = asked("account/signup_chn.php");
    EXPECT_EQ(last["pw"] + last["nick"], "drag&n1Mina");
    EXPECT_EQ(server::requests("account/signup_chn.php").at(0)["enc"].size(), 40U);
}

}  // namespace
