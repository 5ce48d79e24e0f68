#pragma once

#include <array>

// What fights bring during events: a gauge that pays for a draw when it is full, and maple leaves for the
// twelve rewards of the maple event.
class GiftPoint {
public:
    static constexpr int full = 100, rewards = 12;
    static constexpr int mapleLeaf = 422;  // the item that is counted and not carried

    static int getGiftPoint();
    static void updateGiftPoint(int points);  // a full gauge takes no more
    [[nodiscard]] static bool spend();        // a full gauge, if it is one

    static int getMapleCount();
    static void updateMapleCount(int leaves);
    static std::array<bool, rewards> getMapleCheck();          // which rewards the player has
    [[nodiscard]] static bool payReward(int slot, int price);  // from 1; the leaves and the mark, or neither
    static bool isAllClear();
};
