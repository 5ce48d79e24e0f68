#include "Classes/Dungeon/RoomDraw.h"

#include "engine/base/random.h"

#include <cmath>
#include <numeric>
#include <span>

namespace roomdraw {

using Room = DungeonUnderCastleManager::Room;

static constexpr int gold = 1, egg = 1000;

static int roll(int sides) { return randomInt(0, sides - 1); }
static int anyOf(std::span<const int> list) {
    return list[static_cast<size_t>(roll(static_cast<int>(list.size())))];
}

int eggWeight(int kind, int level) {
    return static_cast<int>(std::abs((10.0 * (5 - kind) - (6.0 - 3 * kind) * level / 8 - 4) / kind - 1));
}

static int drawEgg(int level) {
    const int eggs[] = {101, 102, 100, 103, roll(2) ? 104 : 184};
    std::array<int, 5> weights{};
    for (int kind = 1; kind <= 5; ++kind) weights[static_cast<size_t>(kind - 1)] = eggWeight(kind, level);
    int drawn = roll(std::accumulate(weights.begin(), weights.end(), 0));
    size_t kind = 0;
    while (drawn >= weights[kind]) drawn -= weights[kind++];
    return egg + eggs[kind];
}

// Gems, of three sizes, and now and then something else.
static int drawTreasure() {
    static constexpr int small[3][3] = {{34, 37, 46}, {35, 38, 47}, {36, 39, 48}};
    static constexpr int large[3][5] = {{60, 66, 70, 74, 78}, {61, 67, 71, 75, 79}, {62, 68, 72, 76, 80}};
    constexpr int rarest = 93;
    int kind = roll(100), luck = roll(1000);
    int size = luck < 650 ? 0 : luck < 925 ? 1 : 2;
    if (kind >= 98) return rarest;
    return kind < 73 ? anyOf(small[size]) : anyOf(large[size]);
}

DungeonUnderCastleManager::Floor draw(int stage, int potions) {
    constexpr int mostPotions = 5;
    DungeonUnderCastleManager::Floor floor;
    for (size_t i = floor.size(); i-- > 0;) {
        Room& room = floor[i];
        int level = stage + static_cast<int>(i) + 1;
        room.kind = stage > 0 && roll(100) < 30 ? Room::Boss : Room::Plain;
        if (level % 8 == 0 && roll(100) < level + 4) {
            room.reward = drawEgg(level);
        } else if (room.kind == Room::Boss) {
            room.reward = drawTreasure();
        } else {
            int luck = roll(10);
            room.reward = luck < 3 ? ticket : luck < 5 && potions < mostPotions ? potion : gold;
            if (room.reward == potion) ++potions;
        }
    }
    return floor;
}

}  // namespace roomdraw
