#pragma once

#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Model/Fight/FightHooks.h"
#include "tests/support/game.h"

// A player with the sample world and a dragon that has just hatched.
class Adventurer : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }

    // Opens a field; the first tap does this step.
    void explore(FieldType field, Adventure::Step step) {
        Screens::open({"Adventure", field}, {});
        advance(0.1);
        fight = dynamic_cast<Adventure*>(Director::get().running()->firstChild());
        ASSERT_TRUE(fight);
        fight->setFightStep(step);
    }

    // The dragon as it is after so many levels of ordinary growth.
    static Dragon* grown(int level) {
        Dragon* dragon = Dragon::getVisibleDragon();
        while (dragon->getLevel() < level) {
            Dragon::Stats next{dragon->dragonNewHp(), dragon->dragonNewAtt(), dragon->dragonNewDef()};
            dragon->setHp(next.hp), dragon->setAtt(next.att), dragon->setDef(next.def);
            dragon->setLevel(dragon->getLevel() + 1);
        }
        dragon->setInitialHp(dragon->getHp());
        return dragon;
    }

    Ref<Adventure> fight;
};
