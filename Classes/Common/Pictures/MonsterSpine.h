#pragma once

#include "engine/draw/skeleton.h"

// A monster's moving picture.
class MonsterSpine : public Skeleton {
public:
    static MonsterSpine* createWithFile(std::string_view skeleton, std::string_view atlas, float scale) {
        return make<MonsterSpine>(skeleton, atlas, scale);
    }
    void animateAttack();  // for a second; then it waits again
};
