#include "engine/draw/kerning.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// One lookup: first some pairs of letters, then pairs of classes.
std::vector<uint8_t> smallTable() {
    constexpr int words[] = {
        1,
        0,
        0,
        10,
        24,  // where the features and the lookups are
        1,
        'k' << 8 | 'e',
        'r' << 8 | 'n',
        8,  // one feature
        0,
        1,
        0,  // that uses lookup 0
        1,
        4,  // the list of lookups
        2,
        0,
        2,
        10,
        38,  // a lookup with two subtables
        1,
        22,
        4,
        0,
        1,
        12,  // letter 10 ...
        2,
        20,
        -50,
        30,
        7,  // ... before 20 and 30
        1,
        1,
        10,  //
        2,
        24,
        4,
        0,
        34,
        44,
        2,
        2,
        0,
        -5,
        0,
        -30,  // letters 10 to 12 by class
        2,
        1,
        10,
        12,
        0,  //
        2,
        1,
        11,
        12,
        1,  // 11 and 12 are of class 1 as the left one
        1,
        20,
        2,
        1,
        1,  // 20 and 21 as the right one
    };
    std::vector<uint8_t> table;
    for (int word : words)
        table.insert(table.end(), {static_cast<uint8_t>(word >> 8), static_cast<uint8_t>(word)});
    return table;
}

TEST(KerningTest, KnowsPairsOfLettersAndOfClasses) {
    Kerning kerning(smallTable());
    struct Case {
        int left, right, space;
    } cases[] = {{10, 20, -50}, {10, 30, 7}, {10, 21, -5}, {10, 22, 0}, {11, 20, -30},
                 {12, 21, -30}, {12, 30, 0}, {13, 20, 0},  {9, 20, 0},  {0, 0, 0}};
    for (auto [left, right, space] : cases)
        EXPECT_EQ(kerning.between(left, right), space) << left << " " << right;
    EXPECT_EQ(Kerning().between(10, 20), 0);
}

TEST(KerningTest, SurvivesADamagedTable) {
    std::mt19937 random(7);
    for (int i = 0; i < 20000; ++i) {
        std::vector<uint8_t> table = smallTable();
        if (i % 2) table.resize(random() % table.size());
        for (size_t k = 0; k < 3 && !table.empty(); ++k)
            table[random() % table.size()] = static_cast<uint8_t>(random());
        Kerning kerning(table);
        for (int left = 9; left < 14; ++left) kerning.between(left, 20);
    }
}

}  // namespace
