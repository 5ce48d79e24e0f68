#include "Classes/Model/Player/UserStatus.h"

#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "engine/base/clock.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

namespace {

class Status : public testing::Test {
protected:
    void SetUp() override {
        files::setWritable(folder.path);
        Clock::set(1'000'000);
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(1, "Mina"));
    }
    std::string log() { return *DBManager::getUserLog2(); }

    TestFolder folder;
    Reason reason{"test"};
};

TEST_F(Status, GoldIsNeverOverdrawnAndEveryChangeIsLogged) {
    EXPECT_FALSE(UserStatus::updateMoney(-1));
    EXPECT_EQ(log(), R"({"LOGS2":[]})");
    GameManager::getInstance()->goldAndExpMultiplier = 2;
    EXPECT_TRUE(UserStatus::updateMoney(50));
    EXPECT_TRUE(UserStatus::updateMoney(-30));
    EXPECT_TRUE(UserStatus::updateCash(-5, "egg"));
    EXPECT_EQ(UserStatus::getMoney(), 70);
    EXPECT_EQ(UserStatus::getCash(), -5);
    std::string rows = log();
    for (const char* row : {R"(["GOLD",0,100,"GET","100","test",)", R"(["GOLD",0,-30,"USE","70","test",)",
                            R"(["DIA",0,-5,"USE","-5","egg",)"})
        EXPECT_NE(rows.find(row), std::string::npos) << row << rows;
}

TEST_F(Status, ReasonHoldsAsLongAsItLives) {
    std::function<void()> later;
    auto first = std::make_unique<Reason>("first");
    {
        Reason second("second");
        later = Reason::keep([] { EXPECT_EQ(Reason::now(), "second"); });
        first.reset();
        EXPECT_EQ(Reason::now(), "second");
    }
    EXPECT_EQ(Reason::now(), "test");
    later();
}

TEST_F(Status, UnreadableBalanceStaysWhatItIs) {
    ASSERT_TRUE(UserStatus::updateMoney(50));
    ASSERT_TRUE(db::script("ALTER TABLE TB_USER RENAME TO TB_AWAY"));
    EXPECT_FALSE(UserStatus::updateMoney(10));
    EXPECT_FALSE(UserStatus::updateCash(10, "gift"));
    ASSERT_TRUE(db::script("ALTER TABLE TB_AWAY RENAME TO TB_USER; DROP TABLE TB_USE_LOG2"));
    EXPECT_FALSE(UserStatus::updateMoney(10)) << "no change without its log row";
    EXPECT_EQ(UserStatus::getMoney(), 50);
}

TEST_F(Status, RankPointsLogWhatWasThereBefore) {
    EXPECT_TRUE(UserStatus::updateTotalRankPoint(1000));
    EXPECT_TRUE(UserStatus::increaseTotalRankPoint(500));
    EXPECT_EQ(UserStatus::getPoint(), 1500);
    EXPECT_NE(log().find(R"(["RP",0,500,"GET","1000","test",)"), std::string::npos);
}

TEST_F(Status, EnergyComesBackWithTime) {
    struct {
        int health, waited;
        const char *left, *points;
    } cases[] = {
        {7, 400, "2'20''", "9"}, {9, 900, "3'00''", "10"}, {13, 5, "3'00''", "10"},
        {5, 180, "0'00''", "5"}, {5, 181, "2'59''", "6"},  {5, -500, "3'00''", "5"},
    };
    for (auto& [health, waited, left, points] : cases) {
        UserStatus status;
        UserStatus::getInstance();
        ASSERT_TRUE(DBManager::setMyHealth(health - UserStatus::getHealth()));
        settings::set("HealthTime", static_cast<int>(Clock::seconds()) - waited);
        auto shown = status.healthTimer();
        EXPECT_EQ(shown.points, points) << health << " after " << waited;
        if (health < 9) EXPECT_EQ(shown.left, left) << health << " after " << waited;
    }
}

TEST_F(Status, EnergyComesBackAfterTheClockWasInAnotherDecade) {
    constexpr double in2040 = 2209000000;
    double now = Clock::now();
    UserStatus status;
    ASSERT_TRUE(DBManager::setMyHealth(5 - UserStatus::getHealth()));
    for (double time : {in2040, now}) {
        Clock::set(time);
        status.healthTimer();
        ASSERT_TRUE(DBManager::setMyHealth(5 - UserStatus::getHealth()));
        Clock::set(time + 400);
        EXPECT_EQ(status.healthTimer().points, "7") << time;
    }
}

TEST_F(Status, SpiritSlotsBeginWithTwelve) {
    if (db::columns("TB_SKY_RETAIN").empty())
        ASSERT_TRUE(db::script("CREATE TABLE TB_SKY_RETAIN (avail_inven integer NOT NULL DEFAULT 0)"));
    EXPECT_EQ(UserStatus::getInvenCount(), 12);
    EXPECT_FALSE(UserStatus::updateInvenCount(-13));
    EXPECT_TRUE(UserStatus::updateInvenCount(4));
    EXPECT_EQ(UserStatus::getInvenCount(), 16);
}

TEST_F(Status, DailyHealingIsDueOnceADay) {
    ASSERT_TRUE(db::exec("test", "UPDATE TB_USER SET FIRST_STUN = ?", Util::today()));
    EXPECT_FALSE(UserStatus::isStunChange());
    Clock::set(Clock::now() + 86400);
    EXPECT_TRUE(UserStatus::isStunChange());
}

}  // namespace
