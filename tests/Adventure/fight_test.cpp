#include "Classes/Adventure/FieldAdventure.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/War/WarAdventure.h"
#include "desktop/look.h"
#include "engine/base/text.h"
#include "tests/Adventure/player.h"

#include <gmock/gmock.h>

namespace {

class Fights : public Adventurer {
protected:
    // One tap ends what is being written, the next goes on.
    void goOn() {
        tap(Point{400, 60});
        tap(Point{400, 60});
        settle();
        EXPECT_THAT(look::outside(), testing::IsEmpty());
        EXPECT_THAT(look::overlaps(), testing::IsEmpty());
    }
    bool isOver() { return Director::get().running()->firstChild() != fight; }
    void playToTheEnd() {
        for (int i = 0; i < 20 && !isOver(); ++i) {
            goOn();
            if (isSeen(text("congrats"))) tap("OK");
        }
        EXPECT_TRUE(isOver());
    }
};

TEST_F(Fights, ANewDragonWinsItsFirstFightAndReachesTheNextLevel) {
    Dragon::updateExp(Exp::getLevelExp(1) - 1);
    explore(FieldType::Forest);
    int gold = UserStatus::getMoney();
    goOn();
    goOn();
    see(text("monsterFightComment"));
    tap("language/bt_fight");
    playToTheEnd();
    EXPECT_GT(UserStatus::getMoney(), gold);
    EXPECT_EQ(Dragon::getVisibleDragon()->getLevel(), 2);
    EXPECT_GT(Dragon::getVisibleDragon()->getDragonExp(), 0);
}

TEST_F(Fights, AMonsterThatIsTooStrongStunsTheDragon) {
    explore(FieldType::Rainbow);
    goOn();
    goOn();
    tap("language/bt_fight");
    while (!isOver() && Dragon::getVisibleDragon()->getStun() == 0) goOn();
    EXPECT_FALSE(isOver());
    playToTheEnd();
}

TEST_F(Fights, AtSingleSpeedEachBlowWaitsForATap) {
    explore(FieldType::Rainbow);
    goOn();
    goOn();
    tap("language/bt_fight");
    tap("adventure/x2_on");
    settle();
    std::string before = look::describe();
    advance(5);
    EXPECT_EQ(look::describe(), before);
    tap(Point{400, 60});
    settle();
    EXPECT_NE(look::describe(), before);
}

std::vector<Blow> blows;  // as a server would tell them

template<class Fight> class GivenFight : public Fight {
public:
    bool ofBoss = false;

protected:
    void onMet() override {
        Fight::onMet();
        this->isBoss = ofBoss;
    }
    void getFightSequence() override {
        Blow next = blows.front();
        blows.erase(blows.begin());
        this->present(next);
    }
};

class GivenFights : public Fights {
protected:
    template<class Fight = FieldAdventure>
    void meet(FieldType field, std::vector<Blow> told, bool ofBoss = false) {
        auto given = make<GivenFight<Fight>>(field);
        given->ofBoss = ofBoss;
        given->then([given] { given->showMonster(); });
        blows = std::move(told);
        fight = given;
        Director::get().replace(Scene::of(given));
        advance(0.1);
    }
};

TEST_F(GivenFights, AreShownLikeComputedOnes) {
    using enum Blow::Kind;
    meet(FieldType::Forest,
         {{.by = Blow::ByMonster, .kind = Critical, .damage = 71, .dragonHp = 44, .monsterHp = 30},
          {.by = Blow::ByMonster, .guard = Blow::Dodged, .dragonHp = 44, .monsterHp = 30},
          {.by = Blow::ByDragon, .kind = Double, .damage = 29, .dragonHp = 44, .monsterHp = 1},
          {.by = Blow::ByDragon, .kind = Triple, .damage = 95, .dragonHp = 44, .monsterHp = 0}});
    goOn();
    goOn();
    tap("language/bt_fight");
    advance(0.2);
    see("44/");
    see("71");
    settle();
    EXPECT_TRUE(blows.empty());
    playToTheEnd();
    EXPECT_GT(Dragon::getVisibleDragon()->getDragonExp(), 0);
}

// While the tutorial goes on over the fight, only the window of the honor stays away.
TEST_F(GivenFights, CriticalVictoriesOverBossesAlwaysCount) {
    constexpr int criticalVictories = 17;
    for (int step : {5, TutorialManager::finished}) {
        ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(step));
        ASSERT_TRUE(db::exec("test", "UPDATE TB_HONOR SET HONOR_LEVEL = 0, HONOR_CNT = HONOR_GOAL1 - 1"));
        int told = 0;
        screenHooks.honorReached = [&](int) { ++told; };
        meet(FieldType::Forest, {{.kind = Blow::Critical, .damage = 9, .dragonHp = 9, .monsterHp = 0}}, true);
        goOn();
        goOn();
        tap("language/bt_fight");
        settle();
        EXPECT_EQ(Honor::loadAchievementLevel(criticalVictories), 1) << step;
        EXPECT_EQ(told, step != 5);
    }
}

TEST_F(GivenFights, InjuriesOfTheWarHealByItsClock) {
    WarManager::getInstance()->setServerTime(1500000000);
    meet<WarAdventure>(FieldType::WarForest,
                       {{.by = Blow::ByMonster, .damage = 9, .dragonHp = 0, .monsterHp = 9}});
    for (int i = 0; i < 5; ++i) goOn();
    EXPECT_NEAR(db::value("test", "SELECT D_CURE_TIME FROM TB_MYDRAGONS", 0), 1500000000 + 1805, 30);
}

// Fights are where no window of the guild is open.
TEST_F(GivenFights, AGuildsBlessingKeepsADragonOnItsFeet) {
    for (auto [level, stunned] : {std::pair{0, 1}, {34, 0}}) {
        ASSERT_TRUE(Guild::setBufData(Reply::parse(format(R"([{"bNo":4,"bLv":%d}])", level))));
        Guild::deleteInstance();
        meet(FieldType::Forest, {{.by = Blow::ByMonster, .damage = 9, .dragonHp = 0, .monsterHp = 9}});
        goOn();
        goOn();
        tap("language/bt_fight");
        settle();
        goOn();
        EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), stunned) << level;
        Dragon::getVisibleDragon()->updateDStun(0);
    }
}

TEST_F(Fights, NobodySpeaksOfEggsWhereThereAreNone) {
    ASSERT_TRUE(db::exec("test", "DELETE FROM TB_RANDOM WHERE RAND_KEY = 'ADV' AND VAL <> '4'"));
    explore(FieldType::UnderDungeon, Anything);
    goOn();
    see(text("nothing"));
}

TEST_F(Fights, RunningAwayLeadsHomeUnharmed) {
    for (bool isByKey : {false, true}) {
        explore(FieldType::Rainbow);
        goOn();
        goOn();
        advance(3);
        if (isByKey) back();
        else tap("language/bt_exit");
        playToTheEnd();
        EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), 0);
    }
}

}  // namespace
