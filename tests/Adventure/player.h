#pragma once

#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "tests/support/game.h"

// A player with the sample world and a dragon that has just hatched.
class Adventurer : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }

    // Opens a field. The first tap meets a monster, or whatever chance has there.
    enum What { AMonster, Anything };
    void explore(FieldType field, What what = AMonster) {
        Screens::open({"FieldAdventure", field}, {});
        advance(0.1);
        fight = dynamic_cast<Adventure*>(Director::get().running()->firstChild());
        ASSERT_TRUE(fight);
        if (what == AMonster) fight->then([this] { fight->showMonster(); });
    }

    // The dragon as it is after so many levels of ordinary growth.
    static Dragon* grown(int level) {
        Dragon* dragon = Dragon::getVisibleDragon();
        while (dragon->getLevel() < level) {
            Dragon::Stats next{dragonNewHp(*dragon), dragonNewAtt(*dragon), dragonNewDef(*dragon)};
            dragon->setHp(next.hp), dragon->setAtt(next.att), dragon->setDef(next.def);
            dragon->setLevel(dragon->getLevel() + 1);
        }
        dragon->setInitialHp(dragon->getHp());
        return dragon;
    }

    Ref<Adventure> fight;
};
