#pragma once

#include "Classes/Manager/Reply.h"

// The experience that a dragon must gather at each level to reach the next.
class Exp {
public:
    static int getLevelExp(int level);  // 0 beyond the last level
    [[nodiscard]] static bool updateExpDataSet(const Reply& rows);
};
