#include "Classes/Dungeon/RoomDraw.h"

#include "Classes/Manager/Random.h"

#include <array>
#include <cmath>

namespace roomdraw {

using Room = DungeonUnderCastleManager::Room;

static constexpr int gold = 1, egg = 1000;

int eggWeight(int kind, int level) {
    return static_cast<int>(std::abs((10.0 * (5 - kind) - (6.0 - 3 * kind) * level / 8 - 4) / kind - 1));
}

static int drawEgg(int level) {
    struct Clutch {
        int dragon, weight;
    };
    const std::array clutches{Clutch{101, eggWeight(1, level)}, Clutch{102, eggWeight(2, level)},
                              Clutch{100, eggWeight(3, level)}, Clutch{103, eggWeight(4, level)},
                              Clutch{roll(2) ? 104 : 184, eggWeight(5, level)}};
    return egg + drawWeighted(clutches).dragon;
}

// Gems, of three sizes, and now and then something else.
static int drawTreasure() {
    static constexpr std::array<int, 3> small[] = {{34, 37, 46}, {35, 38, 47}, {36, 39, 48}};
    static constexpr std::array<int, 5> large[] = {
        {60, 66, 70, 74, 78}, {61, 67, 71, 75, 79}, {62, 68, 72, 76, 80}};
    constexpr int rarest = 93;
    int kind = roll(100), luck = roll(1000);
    int size = luck < 650 ? 0 : luck < 925 ? 1 : 2;
    if (kind >= 98) return rarest;
    return kind < 73 ? pick(small[size]) : pick(large[size]);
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
