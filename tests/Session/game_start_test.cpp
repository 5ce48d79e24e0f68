#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/Title.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/GameStart.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/clock.h"
#include "engine/files/settings.h"
#include "engine/java/java.h"
#include "tests/support/game.h"

namespace {

class GameStart : public RulesTest {
protected:
    void SetUp() override {
        startJava({.market = "TAIWAN", .versionCode = 300});
        GameManager::onInit = startGame;
        ASSERT_TRUE(DBManager::getInstance());
    }
    static int count(db::Sql sql) { return db::value("test", sql, -1); }
};

TEST_F(GameStart, SeedsAnEmptyFileForItsEdition) {
    EXPECT_EQ(GameManager::getInstance()->getUserNo(), 0);
    EXPECT_EQ(GameManager::getInstance()->getUserNick(), "");
    EXPECT_EQ(Title::getMyTitleCount(true), 48);
    EXPECT_EQ(EggPiece::getPieceList().size(), 6u);
    EXPECT_EQ(Honor::getMyHonors().size(), 25u);
    EXPECT_EQ(count("SELECT count(*) FROM TB_QUESTS"), 55) << "one mission is not for Taiwan";
}

// Again after each logout.
TEST_F(GameStart, KnowsThePlayerAndMendsTheFile) {
    ASSERT_TRUE(DBManager::setUserNoAndUserID(7, "Mina"));
    GameManager::getInstance();
    ASSERT_TRUE(db::script("UPDATE TB_QUESTS SET Q_CURRENT = 1, Q_CLEAR = 1 WHERE Q_NO = 2; "
                           "INSERT INTO TB_ETCS (ITEM_NO, ITEM_CNT) VALUES (390, 4), (16, 2), (17, -3)"));
    GameManager::removeGameManager();
    EXPECT_EQ(GameManager::getInstance()->getUserNo(), 7);
    EXPECT_EQ(GameManager::getInstance()->getUserNick(), "Mina");
    EXPECT_EQ(count("SELECT count(*) FROM TB_ETCS"), 2);
    EXPECT_EQ(count("SELECT Q_CLEAR FROM TB_QUESTS WHERE Q_NO = 2"), 0);
    EXPECT_EQ(count("SELECT Q_CURRENT FROM TB_QUESTS WHERE Q_NO = 2"), 1) << "what was reached stays";
}

TEST_F(GameStart, StampsTheFileAndKeepsANewerVersion) {
    EXPECT_FALSE(GameManager::writeUpdTime()) << "there was no row yet";
    EXPECT_EQ(count("SELECT GAME_VERSION FROM TB_SYSTEM_INFO"), 300);
    for (auto [stored, kept] : {std::pair(200, 300), std::pair(400, 400)}) {
        Clock::advance(60);
        ASSERT_TRUE(db::exec("test", "UPDATE TB_SYSTEM_INFO SET GAME_VERSION = ?", stored));
        EXPECT_TRUE(GameManager::writeUpdTime());
        EXPECT_EQ(count("SELECT GAME_VERSION FROM TB_SYSTEM_INFO"), kept);
        EXPECT_EQ(count("SELECT DB_MOD_TIME FROM TB_SYSTEM_INFO"), Clock::seconds());
    }
}

class JavaEvents : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        ASSERT_TRUE(DBManager::getInstance());
    }
};

TEST_F(JavaEvents, AVideosDiamondsAreCreditedAndThenTold) {
    ASSERT_TRUE(DBManager::setUserNoAndUserID(7, "Mina"));
    ASSERT_TRUE(UserStatus::updateCash(100, "test"));
    java::call(java::activity, "CashUpdate", 50);
    java::call(java::activity, "ChartBoostRewardPopup", 50);
    EXPECT_EQ(UserStatus::getCash(), 100) << "not before the next frame";
    see(text("diamondRewardMessage", 50, 100, 150));
    EXPECT_EQ(UserStatus::getCash(), 150);
    EXPECT_NE(DBManager::getUserLog2()->find("\"chart boost\""), std::string::npos);
}

TEST_F(JavaEvents, AClosedNoticeStaysAwayForTheDay) {
    GameManager& game = *GameManager::getInstance();
    game.setNoticeUrl("http://notice/?a=1");
    for (bool notAgainToday : {true, true, false}) {
        EventManager::showFullscreenWebviewNotic(game.noticeUrl, false);
        EXPECT_EQ(phone::webPage(), game.noticeUrl);
        phone::closeWebPage(notAgainToday);
        EXPECT_EQ(phone::webPage(), "");
        advance(0.1);
        EXPECT_EQ(game.noticeUrl,
                  std::string("http://notice/?a=1&version=512&today=") + (notAgainToday ? "0" : "1"));
        EXPECT_EQ(settings::get("bannerDateNotic", 0) != 0, notAgainToday);
    }
    EventManager::showFullscreenWebviewPromo("http://promotion");
    phone::closeWebPage(true);
    EventManager::showFullscreenWebviewNotic("http://terms", true);
    phone::closeWebPage(true);
    advance(0.1);
    EXPECT_NE(settings::get("bannerDatePromo", 0), 0);
    EXPECT_EQ(settings::get("bannerDateNotic", 0), 0) << "terms are no notice";

    auto isAskedFor = [&] {
        game.setNoticeUrl("http://notice/?a=1");
        return game.noticeUrl.ends_with("today=1");
    };
    EventManager::showFullscreenWebviewNotic(game.noticeUrl, false);
    phone::closeWebPage(true);
    advance(0.1);
    EXPECT_FALSE(isAskedFor());
    Clock::set(Clock::now() + 31 * 24 * 3600);
    EXPECT_TRUE(isAskedFor()) << "on the same day of the next month";
}

}  // namespace
