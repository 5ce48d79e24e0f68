#pragma once

#include "Classes/Adventure/FightMission.h"
#include "engine/draw/label.h"

class Sprite;

// Shows the missions of a fight, and which of them are done.
class FightMissionPanel : public Node {
public:
    static FightMissionPanel* create() { return make<FightMissionPanel>(); }
    bool init();
    void count(const Blow& blow);
    const FightMission& getMission() const { return mission; }

private:
    void update();

    FightMission mission;
    std::array<Ref<Label>, 2> texts;
    std::array<Ref<Sprite>, 2> marks;
};
