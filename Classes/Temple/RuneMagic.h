#pragma once

#include "Classes/Manager/Scrambled.h"

#include <optional>

// Rune stones give an accessory a bonus, which grows with each grade. How much is drawn by chance; until the
// player takes the result, it can be drawn anew for diamonds, also after the app has ended.
class RuneMagic {
public:
    static constexpr int highestGrade = 5;
    struct Range {
        double least, most;
    };
    static int stonesFor(int accessory);  // by its tag
    static int goldFor(int accessory);
    static Range rangeFor(int accessory);

    // Both pay. Nothing, and nothing has changed, when that fails.
    static std::optional<RuneMagic> draw(int accessory, int stone);
    [[nodiscard]] bool drawAgain();
    static std::optional<RuneMagic> unfinished();

    // The server doesn't know of the last draw: everything is as it was before.
    [[nodiscard]] bool undo();
    [[nodiscard]] bool take();

    int getAccessory() const { return tag; }
    int retryPrice() const { return 2 * retries + 3; }  // diamonds
    Range retryRange() const;

private:
    RuneMagic(int accessory, int stone, double before, int retries);
    [[nodiscard]] bool store(int grade);
    [[nodiscard]] bool open() const;

    int tag, stone;
    ScrambledFloat previous;  // what it is drawn from
    Scrambled retries;
    struct {
        double value;
        int grade;
        bool isRetry;
    } last{};
};
