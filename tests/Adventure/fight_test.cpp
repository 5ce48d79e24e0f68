#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Player/UserStatus.h"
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
    static Scene* createScene() { return Scene::of(make<GivenFight>(FieldType::Forest)); }
    std::vector<Blow> blows;

protected:
    void getFightSequence() override {
        Blow next = blows.front();
        blows.erase(blows.begin());
        present(next);
    }
};

TEST_F(Fights, GivenBlowsAreShownLikeComputedOnes) {
    Director::get().replace(GivenFight::createScene());
    advance(0.1);
    auto given = dynamic_cast<GivenFight*>(Director::get().running()->firstChild());
    fight = given;
    using enum Blow::Kind;
    given->blows = {{.by = Blow::ByMonster, .kind = Critical, .damage = 71, .dragonHp = 44, .monsterHp = 30},
                    {.by = Blow::ByMonster, .guard = Blow::Dodged, .dragonHp = 44, .monsterHp = 30},
                    {.by = Blow::ByDragon, .kind = Double, .damage = 29, .dragonHp = 44, .monsterHp = 1},
                    {.by = Blow::ByDragon, .kind = Triple, .damage = 95, .dragonHp = 44, .monsterHp = 0}};
    fight->setFightStep(Adventure::MeetMonster);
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
