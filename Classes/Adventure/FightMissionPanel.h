#pragma once

#include "Classes/Adventure/FightMission.h"
#include "engine/draw/label.h"

class Sprite;

// Shows the two missions of a fight, and which of them are done.
class FightMissionPanel : public Node {
public:
    static FightMissionPanel* create(FightMission* mission) { return make<FightMissionPanel>(mission); }
    bool init(FightMission* mission);
    void update();

private:
    Ref<FightMission> mission;
    std::array<Ref<Label>, 2> texts;
    std::array<Ref<Sprite>, 2> marks;
};
