#pragma once

#include "engine/base/object.h"

#include <cstdint>

// The breeding that is running: which two dragons, and since when.
class Breed : public Object {
public:
    static Breed* create() { return make<Breed>(); }
    bool init() { return true; }

    int32_t firstTag = 0, secondTag = 0;
    int64_t time = 0;  // of its start, in seconds
    int32_t special = 0;
};

[[nodiscard]] bool updateDragonBreed(int firstTag, int secondTag, int64_t time, int special);
Breed* getDragonBreed();  // null when none is running
bool deleteDragonBreed();
