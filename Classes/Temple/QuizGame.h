#pragma once

#include "Classes/Manager/Scrambled.h"

#include <array>

// The temple's quiz: what it costs, and what answers are worth.
class QuizGame {
public:
    static constexpr int price = 20000, itemPrice = 10000;  // gold
    enum Item { Star = 1, Scroll, Shield, Lantern };        // by their numbers; each counts for one game
    using Held = std::array<bool, 5>;

    static bool enter();  // pays
    static bool buy(int item);
    static Held heldItems();
    static void use(const Held& items);

    static constexpr int highest = 4;  // the fever that lasts until a wrong answer
    void begin(const Held& items);
    void answer(bool isRight);
    bool passSecond();  // false: there is no fever, or no longer

    int getLevel() const { return level; }
    int getGauge() const { return gauge; }  // towards the next level, of 100
    int getScore() const { return score; }

private:
    void cool();

    int level = 0, gauge = 0, factor = 0;
    std::array<int, 3> seconds{};  // that the fevers below the highest still last
    bool hasFever = false, hasShield = false;
    Scrambled combo, score;
};
