#include "tests/Intro/player.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "server/server.h"

namespace {

class Research : public SignInTest {
protected:
    void SetUp() override {
        startGame();
        play(1001, "Mina");
        ASSERT_TRUE(UserStatus::updateCash(100, "test"));
        Screens::openWindow("ResearchPopup");
    }
    void refuse(const char* why) {
        tap("OK");
        see(text(why));
        tap("OK");
        gone(text(why));
    }
    void fill(const char* placeholder, const std::string& typed) {
        tap(text(placeholder));
        type(typed + "\n");
    }

    static constexpr const char* path = "event/questionnaire.php";
};

TEST_F(Research, PaysForThreeAnswers) {
    refuse("researchQ1Warning");
    tap("YES");
    tap("NO");
    refuse("researchQ2Warning");
    fill("researchQ2PlaceHolder", "Hill & Dale");
    refuse("researchQ3Warning");
    EXPECT_TRUE(server::requests(path).empty());
    fill("researchQ3PlaceHolder", "12");

    server::reply(path, {.body = R"({"rs":0})", .once = true});
    server::reply(path, R"({"rs":1,"dia":30})");
    tap("OK");
    ASSERT_TRUE(waitFor([&] { return !server::requests(path).empty(); }));
    see(text("networkError4"));
    tap("OK");
    see(text("researchQ1"));  // it wasn't taken
    EXPECT_EQ(UserStatus::getCash(), 100);

    tap("OK");
    see(text("diamondRewardMessage", 30, 100, 130));
    gone(text("researchQ1"));
    EXPECT_EQ(UserStatus::getCash(), 130);
    auto answers = server::requests(path).back();
    EXPECT_EQ(answers["schoolChild"], "0");
    EXPECT_EQ(answers["schoolName"], "Hill & Dale");
    EXPECT_EQ(answers["age"], "12");
}

TEST_F(Research, PaysOnceAfterALostAnswer) {
    tap("YES");
    fill("researchQ2PlaceHolder", "Hill");
    fill("researchQ3PlaceHolder", "12");
    server::reply(path, {.lost = true, .once = true});
    tap("OK");
    see(text("networkError"));
    tap("OK");
    gone(text("networkError"));
    EXPECT_EQ(UserStatus::getCash(), 100);
    tap("OK");
    see(text("diamondRewardMessage", 5, 100, 105));
    auto asked = server::requests(path);
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(asked[0]["key"], asked[1]["key"]);
}

TEST_F(Research, NobodyHasToAnswer) {
    tap("intro/bt_exit");
    gone(text("researchQ1"));
}

}  // namespace
