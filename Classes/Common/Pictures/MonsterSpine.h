#pragma once

#include "engine/draw/skeleton.h"
#include "engine/draw/sprite.h"

#include <string>

class Monster;

// A monster's moving picture.
class MonsterSpine : public Skeleton {
public:
    static constexpr int firstNo = 99;  // the monsters before it have no bones, but plain pictures

    static MonsterSpine* of(const Monster& monster, float scale = 1);  // it waits
    static MonsterSpine* createWithFile(std::string_view skeleton, std::string_view atlas, float scale) {
        return make<MonsterSpine>(skeleton, atlas, scale);
    }
    bool init(std::string_view skeleton, std::string_view atlas, float scale);
    MonsterSpine* copy() const;  // which stands still
    void animateAttack();        // for a second; then it waits again

private:
    std::string skeletonFile, atlasFile;
};

Sprite* plainMonster(const Monster& monster);  // which doesn't move
Node* monsterPicture(const Monster& monster);  // which moves, if it has bones
