#include "Classes/Common/Pictures/MonsterSpine.h"

#include "Classes/Model/World/Monster.h"

// The tower's guards share pictures, but each has bones of its own.
static std::string bonesOf(const Monster& monster) {
    int no = monster.getNo();
    bool isGuard = no == 137 || no == 138 || (no >= 146 && no <= 158);
    return isGuard ? std::to_string(no) : monster.getPhotoUrl();
}

MonsterSpine* MonsterSpine::of(const Monster& monster, float scale) {
    MonsterSpine* figure = createWithFile("monster/" + bonesOf(monster) + ".json",
                                          "monster/" + monster.getPhotoUrl() + ".atlas", scale);
    if (figure) figure->play(0, "wait", true);
    return figure;
}

bool MonsterSpine::init(std::string_view skeleton, std::string_view atlas, float scale) {
    skeletonFile = skeleton;
    atlasFile = atlas;
    return Skeleton::init(skeleton, atlas, scale);
}

MonsterSpine* MonsterSpine::copy() const { return createWithFile(skeletonFile, atlasFile, 1); }

void MonsterSpine::animateAttack() {
    play(0, "attack", true);
    queue(0, "wait", true, 1);
}

Sprite* plainMonster(const Monster& monster) {
    return Sprite::frame("monster/" + monster.getPhotoUrl() + "/1");
}

Node* monsterPicture(const Monster& monster) {
    if (monster.getNo() < MonsterSpine::firstNo) return plainMonster(monster);
    return MonsterSpine::of(monster);
}
