#pragma once

#include "engine/base/object.h"

#include <cstdint>
#include <string>

// One player in the ranking of the sky maze.
class Maze : public Object {
public:
    static Maze* create() { return make<Maze>(); }
    bool init() { return true; }

    std::string nickname;
    int32_t points = 0;
    int32_t wave = 0;  // reached
    int32_t rank = 0;
    int32_t rankPoints = 0;
};
