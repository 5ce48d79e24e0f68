#include "Classes/Raid/Giants.h"

#include <algorithm>
#include <iterator>

const GiantLook& GiantLook::of(int monster) {
    static constexpr GiantLook looks[] = {
        {69, 119, 6, "raid/icon_raid7", 0.4f, -10, 10},  {70, 119, 3, "raid/icon_raid7", 0.4f, -10, 10},
        {71, 119, 2, "raid/icon_raid7", 0.4f, -10, 10},  {72, 119, 6, "raid/icon_raid7", 0.4f, -10, 10},
        {73, 119, 2, "raid/icon_raid7", 0.4f, -10, 10},  {79, 79, 5, "raid/icon_raid1", 0.29f, -6, -10},
        {114, 114, 6, "raid/icon_raid2", 0.35f, 0, -20}, {115, 115, 3, "raid/icon_raid3", 0.35f, 0, -10},
        {116, 116, 5, "raid/icon_raid4", 0.38f, 0, 10},  {117, 117, 1, "raid/icon_raid5", 0.38f, -40, 0},
        {118, 118, 6, "raid/icon_raid6", 0.35f, 0, 0},   {163, 163, 6, "raid/icon_raid9", 0.25f, 0, 0},
        {164, 164, 6, "raid/icon_raid9", 0.25f, 0, 0},   {119, 119, 2, "raid/icon_raid7", 0.4f, -10, 10},
    };
    auto look = std::ranges::find(looks, monster, &GiantLook::monster);
    return look == std::end(looks) ? std::end(looks)[-1] : *look;
}
