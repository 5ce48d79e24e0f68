#include "Classes/Adventure/Adventure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/UserStatus.h"
#include "desktop/look.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

class Fights : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }
    void open(FieldType field, int step) {
        Screens::open({"Adventure", field}, {});
        advance(0.1);
        fight = dynamic_cast<Adventure*>(Director::get().running()->firstChild());
        ASSERT_TRUE(fight);
        fight->setFightStep(step);
    }
    // One tap ends what is being written, the next goes on.
    void goOn() {
        tap(Point{400, 60});
        tap(Point{400, 60});
        settle();
        EXPECT_THAT(look::outside(), testing::IsEmpty());
        EXPECT_THAT(look::overlaps(), testing::IsEmpty());
    }
    bool isOver() { return Director::get().running()->firstChild() != fight; }

    Ref<Adventure> fight;
};

TEST_F(Fights, ANewDragonWinsItsFirstFightAndComesHome) {
    open(FieldType::Forest, Adventure::MeetMonster);
    int gold = UserStatus::getMoney(), exp = Dragon::getVisibleDragon()->getDragonExp();
    goOn();
    goOn();
    see(text("monsterFightComment"));
    tap("language/bt_fight");
    for (int i = 0; i < 20 && !isOver(); ++i) goOn();
    EXPECT_TRUE(isOver());
    EXPECT_GT(UserStatus::getMoney(), gold);
    EXPECT_GT(Dragon::getVisibleDragon()->getDragonExp(), exp);
    EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), 0);
}

}  // namespace
