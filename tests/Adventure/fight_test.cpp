#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "desktop/look.h"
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
    explore(FieldType::Forest, Adventure::MeetMonster);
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
    explore(FieldType::Rainbow, Adventure::MeetMonster);
    goOn();
    goOn();
    tap("language/bt_fight");
    while (!isOver() && Dragon::getVisibleDragon()->getStun() == 0) goOn();
    EXPECT_FALSE(isOver());
    playToTheEnd();
}

TEST_F(Fights, AtSingleSpeedEachBlowWaitsForATap) {
    explore(FieldType::Rainbow, Adventure::MeetMonster);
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

// As a server would tell it.
class GivenFight : public Adventure {
public:
    static Scene* createScene(FieldType field) { return Scene::of(make<GivenFight>(field)); }
    void becomeBoss() { isBoss = true; }
    std::vector<Blow> blows;

protected:
    void getFightSequence() override {
        Blow next = blows.front();
        blows.erase(blows.begin());
        present(next);
    }
};

class GivenFights : public Fights {
protected:
    void meet(FieldType field, std::vector<Blow> blows) {
        Director::get().replace(GivenFight::createScene(field));
        advance(0.1);
        given = dynamic_cast<GivenFight*>(Director::get().running()->firstChild());
        fight = given.get();
        given->blows = std::move(blows);
        fight->setFightStep(Adventure::MeetMonster);
    }
    Ref<GivenFight> given;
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
    EXPECT_TRUE(given->blows.empty());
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
        meet(FieldType::Forest, {{.kind = Blow::Critical, .damage = 9, .dragonHp = 9, .monsterHp = 0}});
        goOn();
        given->becomeBoss();
        goOn();
        tap("language/bt_fight");
        settle();
        EXPECT_EQ(Honor::loadAchievementLevel(criticalVictories), 1) << step;
        EXPECT_EQ(told, step != 5);
    }
}

TEST_F(GivenFights, InjuriesOfTheWarHealByItsClock) {
    WarManager::getInstance()->setServerTime(1500000000);
    meet(FieldType::WarForest, {{.by = Blow::ByMonster, .damage = 9, .dragonHp = 0, .monsterHp = 9}});
    for (int i = 0; i < 5; ++i) goOn();
    EXPECT_NEAR(db::value("test", "SELECT D_CURE_TIME FROM TB_MYDRAGONS", 0), 1500000000 + 1805, 30);
}

TEST_F(Fights, NobodySpeaksOfEggsWhereThereAreNone) {
    ASSERT_TRUE(db::exec("test", "DELETE FROM TB_RANDOM WHERE RAND_KEY = 'ADV' AND VAL <> '4'"));
    explore(FieldType::UnderDungeon, Adventure::Explore);
    goOn();
    see(text("nothing"));
}

TEST_F(Fights, RunningAwayLeadsHomeUnharmed) {
    explore(FieldType::Rainbow, Adventure::MeetMonster);
    goOn();
    goOn();
    advance(3);
    tap("language/bt_exit");
    playToTheEnd();
    EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), 0);
}

}  // namespace
