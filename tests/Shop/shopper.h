#pragma once

#include "Classes/Manager/Database.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Shop/Trade.h"
#include "tests/support/game.h"

// A player with a dragon of fire who knows the sample world's goods, and has what a test gives.
class Shopper : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }

    Reason reason{"test"};

    static void have(int gold, int diamonds = 0) {
        ASSERT_TRUE(player::setGold(gold) && player::setDiamonds(diamonds));
    }
    static void have(const std::vector<std::pair<int, int>>& items) {
        for (auto [no, count] : items) ASSERT_TRUE(player::have(no, count));
    }

    static std::vector<int> numbers(const Item::List& items) {
        std::vector<int> all;
        for (const Item* item : items) all.push_back(item->getNo());
        return all;
    }

    enum { Food, Gems, Accessories, Eggs, Diamonds };  // departments
    static std::vector<int> offered(int department) {
        return numbers(goods::offered(departments[department]));
    }
};
