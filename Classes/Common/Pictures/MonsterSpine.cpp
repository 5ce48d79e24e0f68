#include "Classes/Common/Pictures/MonsterSpine.h"

void MonsterSpine::animateAttack() {
    play(0, "attack", true);
    queue(0, "wait", true, 1);
}
