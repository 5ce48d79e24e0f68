#pragma once

#include "engine/base/object.h"

#include <cstdint>
#include <string>

// One player in a ranking of the arena, the capsule war or the realm war.
class ColosseumRankerInfo : public Object {
public:
    static ColosseumRankerInfo* create() { return make<ColosseumRankerInfo>(); }
    bool init() { return true; }

    std::string name;
    int32_t point = 0, monthlyPoint = 0;
    int32_t rank = 0;
    int32_t wins = 0, losses = 0;
    int32_t tagWins = 0, tagLosses = 0;
    int32_t further = 0;  // the player's own, in the realm war
};
